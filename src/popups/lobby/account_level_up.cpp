#include "popups/lobby/account_level_up.h"

#include "common/navigation/open_popup.h"
#include "core/analytics/analytics.h"
#include "ui/popups/popup_battle_rank_up.h"

namespace Korvane {

Task<> CelebrateLevelUpAsync(int levelBefore, int level, std::vector<Reward> rewards) {
  std::erase_if(rewards, std::not_fn(IsForLevelUp));
  if (rewards.empty()) co_return;
  Analytics::FirebaseEventLogger.LevelUp(levelBefore, level);
  Analytics::AdjustEventLogger.LevelUp(levelBefore, level);
  Analytics::ThinkingDataEventLogger.LevelUp(levelBefore, level);
  co_await OpenPopupAsync<PopupBattleRankUp>(level, rewards);
}

}  // namespace Korvane
