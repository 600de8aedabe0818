#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "ui/icons/character_card_view.h"
#include "ui/icons/item_icon_view.h"
#include "userdata/items/upgrade_table.h"

namespace Korvane {

// What it costs to raise a hero of that group from one level to another.
UpgradeTable HeroLevelCost(int heroGroup, int fromLevel, int toLevel);

// Takes a hero back to the first level, and returns what the levels have cost.
class PopupRevenantReset final : public PopupBase {
  COMPONENT(PopupRevenantReset, PopupBase)
  SETTINGS((Ptr<CharacterCardView>, _character), (Ptr<Label>, _currentLevel), (Ptr<ItemIconView>, _itemBase),
           (Ptr<Button>, _resetButton))
 public:
  // True when it was done.
  Task<bool> ShowAsync(Shared<UserCharacterModel> characterModel);

 private:
  Task<> ResetAsync(Shared<UserCharacterModel> hero);
};

}  // namespace Korvane
