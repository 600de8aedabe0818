#pragma once

#include "engine/ui/toggle.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// Asks by which measure a hero is to be equipped automatically.
class PopupEquipMountAlign final : public PopupBase {
  COMPONENT(PopupEquipMountAlign, PopupBase)
  SETTINGS((Ptr<Toggle>, _battlePowerToggle),  // off for rarity
           (Ptr<Object>, _battlePowerRedDot), (Ptr<Object>, _rarityRedDot), (Ptr<UIButton>, _apply))
 public:
  enum class Choice { None = -1, BattlePower, Rarity };

  // The flags mark the measures by which something would change.
  Task<Choice> ShowAsync(bool isBattlePower, bool isRarity);
};

}  // namespace Korvane
