#pragma once

#include "data/equipment/data_item.h"
#include "engine/anim/tween_animation.h"
#include "engine/ui/image.h"
#include "framework/data/util/text_format.h"
#include "framework/presentation/popup/popup_base.h"

namespace Korvane {

// A toast with an item's picture. It stands beside a toast of text, but replaces one of its own kind.
class ItemToastMessage : public PopupBase {
  COMPONENT(ItemToastMessage, PopupBase)
  SETTINGS((Ptr<Label>, _content), (Ptr<Image>, _icon),
           (Ptr<TweenAnimation>, _tween))  // its end is the toast's
 public:
  PopupLayer LayerRoot() const override { return PopupLayer::System; }
  std::string_view ReplacesKind() const override { return "ItemToastMessage"; }
  // Ends when the toast has gone.
  Task<> ShowAsync(Shared<DataItem> item, std::string message);
  // With the number of the items.
  Task<> ShowAsync(Shared<DataItem> item);
};

void ShowToastMessage(Shared<DataItem> item, std::string key, TextArguments param = {});

}  // namespace Korvane
