#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// The account has reached a new level: its rewards.
class PopupBattleRankUp : public PopupBase {
  COMPONENT(PopupBattleRankUp, PopupBase)
  SETTINGS((Ptr<Label>, _rank), (std::vector<Ptr<ItemIconView>>, _rewardItems, 5))
 public:
  // Reports the new level, and opens this.
  static Task<> CelebrateAsync(int levelBefore, int level, std::vector<Reward> rankRewards);
  // Ends when it has been closed. More rewards than there are places aren't shown.
  Task<> ShowAsync(int level, std::vector<Reward> rankRewards);
};

}  // namespace Korvane
