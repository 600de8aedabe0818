#pragma once

#include "engine/anim/tween_animation.h"
#include "framework/presentation/popup/popup_base.h"

namespace Tarsel {

// One line of text that appears, stays for a moment and goes.
class ToastMessage : public PopupBase {
  COMPONENT(ToastMessage, PopupBase)
  SETTINGS((Ptr<Label>, _content), (Ptr<TweenAnimation>, _tween))  // its end is the toast's
 public:
  PopupLayer LayerRoot() const override { return PopupLayer::System; }
  std::string_view ReplacesKind() const override { return "ToastMessage"; }
  // Ends when the toast has gone.
  Task<> ShowAsync(std::string message);
};

}  // namespace Tarsel
