/*
 * Keeps the level-up rewards of a list, which must hold no nulls, and opens nothing when none
 * remain.
 */
#include "popups/lobby/account_level_up.h"

#include "ui/popups/popup_battle_rank_up.h"

namespace Korvane {

Task<> CelebrateLevelUpAsync(int levelBefore, int level, std::vector<Reward> rewards) {
  std::erase_if(rewards, std::not_fn(IsForLevelUp));
  if (rewards.empty()) co_return;
  co_await PopupBattleRankUp::CelebrateAsync(levelBefore, level, std::move(rewards));
}

}  // namespace Korvane
