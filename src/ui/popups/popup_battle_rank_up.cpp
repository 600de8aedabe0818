#include "ui/popups/popup_battle_rank_up.h"

#include "common/navigation/open_popup.h"

namespace Korvane {

REGISTER_COMPONENT(PopupBattleRankUp);

namespace {

Task<> TellAbout(Reward reward) {
  auto popup = co_await CreatePopupAsync<IPopupItemInfo>();
  co_await popup->ShowAsync(reward);
}

}  // namespace

Task<> PopupBattleRankUp::ShowAsync(int level, std::vector<Reward> rankRewards) {
  SetBackKeyLock(true);
  UIExtension::Text(_rank.Get(), level);
  PlaySoundEffect("SE_UI_Explore_LevelUp");
  for (size_t i = 0; i < _rewardItems.size(); ++i) {
    auto& icon = _rewardItems[i];
    icon->Host().SetActive(i < rankRewards.size());
    if (i >= rankRewards.size()) continue;
    icon->Initialize(rankRewards[i]);
    icon->OnClick().Subscribe([reward = rankRewards[i]] { TellAbout(reward).Forget(); }).AddTo(*this);
  }
  Show(true);
  co_await WaitInputAsync();
  co_await HideAsync();
}

}  // namespace Korvane
