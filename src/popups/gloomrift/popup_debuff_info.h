/*
 * Declares a popup for a world's penalties and the slot that shows one of them. ShowAsync hands
 * each slot its picture and two text keys, and its task ends when the popup closes.
 */
#pragma once

#include "ui/kit/popup_kit.h"

namespace Korvane {

class PopupDebuffInfoSlot final : public Component {
  COMPONENT(PopupDebuffInfoSlot, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Label>, _desc))
 public:
  void Initialize(const std::string& debuffIcon, const std::string& debuffNameKey,
                  const std::string& debuffDescKey);
};

// The penalties that a world lays on the heroes.
class PopupDebuffInfo final : public PopupBase {
  COMPONENT(PopupDebuffInfo, PopupBase)
  SETTINGS((std::vector<Ptr<PopupDebuffInfoSlot>>, _debuffInfoSlots, 3))
 public:
  Task<> ShowAsync(Row<WorldMaster> world);
};

}  // namespace Korvane
