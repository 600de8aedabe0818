#pragma once

#include "ui/kit/popup_kit.h"

namespace Korvane {

// Tells that a side mode has opened.
class PopupBattleContentsOpen final : public PopupBase {
  COMPONENT(PopupBattleContentsOpen, PopupBase)
  SETTINGS((Ptr<Label>, _desc), (Ptr<Image>, _picture))
 public:
  static bool Announces(E_WorldType worldType);
  Task<> ShowAsync(E_WorldType worldType);
};

}  // namespace Korvane
