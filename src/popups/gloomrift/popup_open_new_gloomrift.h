#pragma once

#include "battle/views/relic_cards.h"
#include "data/run/data_world_info.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// Tells what the first clear of a group's last world has opened: the next group, perhaps another mode, and new
// relics. It also announces a story that the next world's clear opens.
class PopupOpenNewGloomrift final : public PopupBase {
 public:
  struct OpenContent {
    FIELDS((Ptr<Object>, Root), (Ptr<Image>, Bg), (Ptr<Label>, Name))
  };
  COMPONENT(PopupOpenNewGloomrift, PopupBase)
  SETTINGS((std::vector<PopupOpenNewGloomrift::OpenContent>, _openContents),  // a mode, a story
           (Ptr<UITypeSetting>, _uiTypeSetting),                              // with one of them, with none
           (std::vector<Ptr<RelicIconViewItem>>, _relicIconViewItems, 4))
 public:
  Task<> ShowAsync(DataWorldInfo currentWorldInfo, DataWorldInfo nextWorldInfo);

 private:
  bool ShowContent(size_t index, bool isOpen, Icon picture, std::string_view nameKey);
  Task<> ShowRelicsAsync(std::vector<std::string> relics);
};

}  // namespace Korvane
