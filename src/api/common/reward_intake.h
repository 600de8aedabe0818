#pragma once

#include "data/rewards/reward_base.h"
#include "userdata/account/user_data_model.h"
#include "userdata/account/user_recovery_model.h"

namespace Api {

using RewardList = std::vector<Korvane::Reward>;
using AccountPtr = std::shared_ptr<UserDataModel>;

namespace Common {

struct UseCase {
  // Credits what the server granted to the account, and returns it in that order, to be shown. The server
  // tells every total, so nothing is added up here. What can't be read is left out, with an error.
  //
  // `account` is the model to change, the header's where there is none; `recovery` is the one of tickets of
  // its type.
  static RewardList ProcessIncomingItems(const std::vector<RewardPacket>& rewards,
                                         AccountPtr account = nullptr,
                                         std::shared_ptr<UserRecoveryModel> recovery = nullptr);
};

}  // namespace Common
}  // namespace Api
