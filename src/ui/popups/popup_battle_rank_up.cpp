/*
 * Reports a new account level to three analytics loggers, then shows it with its rewards in a
 * popup.
 */
#include "ui/popups/popup_battle_rank_up.h"

#include "core/analytics/analytics.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupBattleRankUp);

// The reports go out before the popup is awaited, so they don't depend on when the player closes
// it. The task ends with the popup.
Task<> PopupBattleRankUp::CelebrateAsync(int levelBefore, int level, std::vector<Reward> rankRewards) {
  Analytics::FirebaseEventLogger.LevelUp(levelBefore, level);
  Analytics::AdjustEventLogger.LevelUp(levelBefore, level);
  Analytics::ThinkingDataEventLogger.LevelUp(levelBefore, level);
  co_await OpenPopupAsync<PopupBattleRankUp>(level, std::move(rankRewards));
}

Task<> PopupBattleRankUp::ShowAsync(int level, std::vector<Reward> rankRewards) {
  Ui::Text(_rank, level);
  PlaySoundEffect("SE_UI_Explore_LevelUp");
  Ui::FillSlots(_rewardItems, rankRewards, [](ItemIconView& icon, const Reward& reward) {
    Ui::ShowReward(reward, icon, nullptr, nullptr);
  });
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
