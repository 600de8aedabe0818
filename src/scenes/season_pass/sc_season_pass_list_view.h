#pragma once

#include "ui/kit/popup_kit.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Korvane {

ENUM(PassRewardState, Locked, Claimable, Claimed);

// One reward of one level.
struct SeasonPassRewardData {
  int Level = 0;
  bool IsPaidReward = false;
  bool IsRepeatReward = false;
  PassRewardState State{};
  int RewardGroup = 0;  // 0 where the level has none
};

// One level as its row shows it. The last stands for the reward that repeats: it is reached with the level
// before it, and has no free reward.
struct SeasonPassViewData {
  static std::vector<SeasonPassViewData> Of(const UserSeasonPassInfoModel& info,
                                            const std::vector<UserSeasonPassUseCase::ModelPtr>& levels);

  int Level = 0;
  bool IsOpened = false;
  bool ShowUnlockButton = false;
  SeasonPassRewardData Free, Paid;
  int RepeatRewardCount = 0;  // repeat rewards that wait to be claimed
  float RepeatProgress = 0;   // towards the next repeat reward, from 0 to 1
};

// What opening one more level costs.
struct SeasonPassUnlockData {
  static SeasonPassUnlockData FromConfig();

  GoodsType Currency{};
  int UnlockCost = 0;
};

class ScSeasonPassListViewItem final : public Component {
  COMPONENT(ScSeasonPassListViewItem, Component)
  SETTINGS((Ptr<Label>, _levelText), (Ptr<UIBuyButton>, _unlockButton), (Ptr<UITypeSetting>, _normalGetCheck),
           (Ptr<UITypeSetting>, _paidGetCheck),  // by PassRewardState
           (Ptr<RewardIconView>, _normalReward), (Ptr<RewardIconView>, _paidReward),
           (Ptr<UITypeSetting>, _openSlider),  // not reached, and reached
           (Ptr<UITypeSetting>, _kind),        // a level, and the reward that repeats
           (Ptr<Label>, _paidAccumText), (Ptr<Slider>, _paidRepeatSlider),
           (Ptr<UIButton>, _paidRewardInfoButton))
 public:
  void UpdateData(const SeasonPassViewData& data);
};

class ScSeasonPassListView final : public Component {
  COMPONENT(ScSeasonPassListView, Component)
  SETTINGS((Ptr<ScrollList>, _list))
 public:
  Subject<SeasonPassRewardData> OnClickReward, OnClickRewardInfo;
  Subject<> OnClickPaidOpen;

  // With `reposition` it scrolls to the player's level.
  void Initialize(const UserSeasonPassInfoModel& info,
                  const std::vector<UserSeasonPassUseCase::ModelPtr>& models, bool reposition);

 private:
  void FillRow(ScSeasonPassListViewItem& row, const SeasonPassViewData& data);
};

}  // namespace Korvane
