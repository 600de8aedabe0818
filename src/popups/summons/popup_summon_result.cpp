/*
 * Stages the outcome of a summon in a row of slots. ShowAsync drops goods, fills the slots, sets
 * the animator going and waits for input before hiding.
 */
#include "popups/summons/popup_summon_result.h"

#include "popups/items/popup_item_info.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupSummonResultItem);
REGISTER_COMPONENT(PopupSummonResult);

Task<bool> PopupSummonResult::ShowAsync(std::vector<Reward> rewards) {
  SetDisableBackKey(true);
  OnTap(_skipBtn, this, [this] { _animator->SetTrigger("Skip"); });
  // This precedes the count below, so a hero together with goods is staged as a single result.
  std::erase_if(rewards, [](auto& reward) { return reward->Type == RewardType::Goods; });
  InitializePopup(rewards);
  Show(true);
  // The skip button lies over everything until the staging is over.
  _animator->SetBool("ResultType", rewards.size() < 2);
  _animator->SetTrigger("ResultGo");
  co_await WaitInputAsync();
  co_await HideAsync();
  co_return true;
}

void PopupSummonResult::InitializePopup(const std::vector<Reward>& placed) {
  Ui::FillSlots(_resultItems, placed, [](PopupSummonResultItem& slot, const Reward& reward) {
    // Heroes get no tap; the rest open their detail.
    slot.Initialize(reward, reward->Type == RewardType::Revenant ? RewardTap::Nothing : RewardTap::Detail);
  });
  Ui::Text(_oneItemName, placed.size() == 1 ? NameOfReward(placed[0]) : "");
}

}  // namespace Korvane
