/*
 * Lets the player take items of the invasion event out of a small offer. InitializeAsync has to
 * come first, as it fills the popup from the room's data and a skill group; ShowAsync then ends
 * with the items that were taken. The offer is kept in _relics, while _selection keeps the chosen
 * cards.
 */
#pragma once

#include "battle/popups/relic_choice.h"
#include "battle/popups/relic_popups.h"
#include "battle/popups/relic_selection.h"

namespace Korvane {

// Offers soul skills of the invasion event, with the relics that they bring. The battle stands still
// meanwhile.
class PopupRelicShopInvasion final : public PopupBase, public IPopupRelicShopInvasion {
  COMPONENT(PopupRelicShopInvasion, PopupBase)
  SETTINGS((std::vector<Ptr<Animator>>, _cardAnimators, 3), (Ptr<Label>, _obtainLimitCount),
           (Ptr<UIButton>, _obtainButton), (std::vector<Ptr<RelicShopInvasionViewItem>>, _relicItems, 3),
           (Ptr<Object>, _rangeSwitchRoot), (Ptr<Toggle>, _rangeSwitch),
           (std::vector<Ptr<RelicIconViewItem>>, _soulSkillList, 5),  // that the player has
           (std::vector<Ptr<RelicIconViewItem>>, _weaponSkillList, 5))
 public:
  Task<> InitializeAsync(Shared<DataStageRoomInvasion> dataStage, int skillGroupId) override;
  Task<std::vector<DataRelicShopInvasionItem>> ShowAsync() override;

 private:
  // With three views and two relics this is 2, so an index below it is valid in both lists.
  size_t CardCount() const { return std::min(_relicItems.size(), _relics.size()); }
  void MakeOffer(const DataStageRoomInvasion& dataStage, int skillGroupId);
  Task<> ShowOwnedAsync();
  void Choose(RelicCardBase& card);
  Task<> RevealCardsAsync();

  std::vector<DataRelicShopInvasionItem> _relics;
  RelicSelection _selection;
  Completion<> _completionSource;
  RelicReaders _readers;
};

}  // namespace Korvane
