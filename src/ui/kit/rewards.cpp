/*
 * Puts a reward into one of three icon views by its type and opens the matching detail popup on a
 * tap. RewardIconView holds the three views and leaves the choice to Ui::ShowReward, which also
 * serves views without that component. Both Rewards overloads go through
 * RewardIconView::Initialize with its default tap, so their icons open details.
 */
#include "ui/kit/rewards.h"

#include "common/navigation/game_popups.h"
#include "common/presenter/taps.h"
#include "ui/kit/parts.h"
#include "userdata/heroes/hero_rewards.h"

namespace Korvane {

REGISTER_COMPONENT(RewardIconView);

IconViewBase* RewardIconView::Initialize(const Reward& reward, RewardTap tap) {
  _shown = Ui::ShowReward(reward, _itemIconView, _equipIconView, _characterCardView, tap);
  return _shown.Get();
}

IconViewBase* Ui::ShowReward(const Reward& reward, const Ptr<ItemIconView>& item,
                             const Ptr<EquipIconView>& equip, const Ptr<CharacterCardView>& hero,
                             RewardTap tap) {
  // Without a view for its kind a reward counts as neither hero nor equipment, which makes the
  // item's icon show it.
  bool isHero = reward && hero && reward->Type == RewardType::Revenant;
  bool isEquip = reward && equip && reward->Type == RewardType::Equipment;
  Show(hero, isHero);
  Show(equip, isEquip);
  Show(item, reward && !isHero && !isEquip);
  IconViewBase* icon = item.Get();
  if (isHero) icon = hero.Get();
  if (isEquip) icon = equip.Get();
  if (!reward || !icon) return nullptr;

  icon->Initialize(reward);
  if (isHero) hero->SetEnable(false);  // one that isn't held yet is no less of a reward
  // Level 1 goes unmentioned; from level 2 on the text stays.
  if (isEquip && equip->Data && equip->Data->Level() < 2) equip->HideLevelText();
  if (tap == RewardTap::Detail)
    OnTap(icon, icon, [reward] { return ShowDetailAsync(reward); });
  else
    IgnoreTaps(ButtonOf(icon));
  return icon;
}

void Ui::Rewards(const std::vector<Ptr<RewardIconView>>& slots, const std::vector<Reward>& rewards) {
  FillSlots(slots, rewards, [](RewardIconView& slot, const Reward& reward) { slot.Initialize(reward); });
}

void Ui::Rewards(const Ptr<RewardIconView>& original, const std::vector<Reward>& rewards) {
  FillCopies(original, rewards, [](RewardIconView& slot, const Reward& reward) { slot.Initialize(reward); });
}

// The reward is taken by value, as the coroutine outlives the caller's variable while the popup is
// open. It must not be null.
Task<> Ui::ShowDetailAsync(Reward reward) {
  if (reward->Type == RewardType::Revenant)
    co_await OpenPopupAsync<IPopupRevenantInfo>(RewardExtension::GetCharacterModel(reward));
  else if (reward->Type == RewardType::Equipment)
    co_await OpenPopupAsync<IPopupEquipDetail>(RewardExtension::GetDataEquip(reward));
  else
    co_await OpenPopupAsync<IPopupItemInfo>(reward);
}

Task<> Ui::ShowDetailAsync(DataItem item) { return OpenPopupAsync<IPopupItemInfo>(std::move(item)); }

Task<> Ui::ShowRewardsAsync(std::vector<Reward> rewards, std::string titleKey) {
  if (rewards.empty()) co_return;
  co_await OpenPopupAsync<IPopupItemGet>(std::move(rewards), std::vector<Shared<UserEquipModel>>(), false,
                                         std::move(titleKey));
}

}  // namespace Korvane
