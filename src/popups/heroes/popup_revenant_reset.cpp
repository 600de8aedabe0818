/*
 * Sums the level table's rows between two levels into one cost, shows it as what a reset gives
 * back, and tells the caller whether the reset went through. A tap on the button sends the
 * request, and a granted refund closes the popup as Confirmed, which ShowAsync turns into true.
 */
#include "popups/heroes/popup_revenant_reset.h"

#include "api/hero/hero_use_cases.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupRevenantReset);

UpgradeTable HeroLevelCost(int heroGroup, int fromLevel, int toLevel) {
  UpgradeTable costs;
  // The row of fromLevel counts and that of toLevel doesn't: from 1 to 4 adds the rows of levels
  // 1, 2 and 3. Equal levels add nothing.
  for (auto& row : RevenantLevelTableMaster::Where<&RevenantLevelTableMaster::GroupKey>(heroGroup))
    if (row->Level >= fromLevel && row->Level < toLevel) costs.Add(std::array{row});
  return costs;
}

Task<bool> PopupRevenantReset::ShowAsync(Shared<UserCharacterModel> characterModel) {
  _character->Initialize(characterModel);
  Ui::Text(_currentLevel, characterModel->Level);
  auto refund = HeroLevelCost(characterModel->HeroGroup(), 1, characterModel->Level);
  Ui::FillCopies(_itemBase, refund.NeedItems,
                 [](ItemIconView& icon, const DataItem& item) { icon.Initialize(item, item.Count); });
  OnTap(_resetButton, this, [this, characterModel] { return ResetAsync(characterModel); });
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<> PopupRevenantReset::ResetAsync(Shared<UserCharacterModel> hero) {
  auto refund = co_await Api::Hero::RevenantLevelReset::UseCase::ConnectAsync(hero);
  // Without a refund the popup stays open.
  if (!refund) co_return;
  co_await Ui::ShowRewardsAsync(*refund);
  Close(Confirmed);
}

}  // namespace Korvane
