#pragma once

#include "engine/anim/tween_animation.h"
#include "framework/presentation/popup/popup_base.h"

namespace Tarsel {

// The message box: a title, a text and up to two buttons. Shown once.
class PopupSystem : public PopupBase {
  COMPONENT(PopupSystem, PopupBase)
  SETTINGS((Ptr<Label>, _desc), (Ptr<Button>, _yes), (Ptr<Button>, _no), (Ptr<Label>, _yesText),
           (Ptr<Label>, _noText))
 public:
  PopupLayer LayerRoot() const override { return PopupLayer::System; }

  // Closed only from outside or with the back key.
  Task<> ShowAsync(std::string title, std::string desc);
  // 1 for the button, -1 for any other way out.
  Task<int> ShowAsync(std::string title, std::string desc, std::string ok);
  // 1 for yes, -1 for no and any other way out.
  Task<int> ShowAsync(std::string title, std::string desc, std::string yes, std::string no);

 private:
  void SetTexts(const std::string& title, const std::string& desc);
};

// A notice that stays for a time and takes no input.
class PopupSystemNotice : public PopupBase {
  COMPONENT(PopupSystemNotice, PopupBase)
  SETTINGS((std::vector<Ptr<TweenAnimation>>, tweens))
 public:
  PopupLayer LayerRoot() const override { return PopupLayer::System; }
  Task<> ShowAsync(int time, std::string msg);
};

}  // namespace Tarsel
