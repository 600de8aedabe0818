#pragma once

#include "data/enums/common_enums.h"
#include "data/rewards/reward_model.h"
#include "master/reward_masters.h"

namespace Korvane {

// How a promised reward is shown. One that the tables don't know is empty.
struct DataReward {
  explicit DataReward(int rewardId);
  explicit DataReward(Row<RewardMaster> master);

  int RewardId() const { return Master ? Master->Id : 0; }
  int Count() const { return Master ? Master->Count() : 0; }
  // As lines of a list: what comes along with it, and itself.
  std::vector<RewardModel> GetLinkedRewards() const;
  std::vector<RewardModel> GetLinkedRewardSelf() const;

  Row<RewardMaster> Master;
  std::vector<Row<RewardMaster>> LinkedRewards;
  E_ItemType Type{};  // none for heroes and equipment
  std::string Name;
  std::string Desc;
  std::string Location;  // where it is obtained
  std::string Icon;
  std::string SpriteAtlas;

 private:
  template <class T>
  void ShowRow(const Row<T>& row, std::string atlas);
  template <class T>
  void Show(const T& target);
};

}  // namespace Korvane
