#include "api/battle/battle_report.h"

#include "data/rewards/reward_extension.h"

namespace Api::Battle {

PaidRewards::PaidRewards(std::vector<RewardPacket> packets, CauseType cause, AccountPtr account) {
  auto levelUps = std::ranges::stable_partition(
      packets, [](auto& packet) { return packet.CauseType != CauseType::AccountLevelup; });
  Shown = Common::UseCase::ProcessIncomingItems({packets.begin(), levelUps.begin()}, account);
  std::erase_if(Shown, [&](auto& reward) { return reward->CauseType != cause; });
  LevelUps = Common::UseCase::ProcessIncomingItems({levelUps.begin(), levelUps.end()}, account);
}

void PaidRewards::TellExperience(ClearRoom::Reward& result, const UserDataModel* before) const {
  if (before) {
    result.Level = before->Level;
    result.PrevExp = result.Exp = before->Exp;
  }
  for (auto& reward : Shown) {
    auto exp = RewardExtension::Get<RewardExp>(reward);
    if (!exp || exp->Data->ExpType != ExpType::AccountExp) continue;
    result.Level = exp->Data->NowLevel;
    result.Exp = exp->Data->NowExp;
    result.ExpAdd += exp->Data->Value;
  }
  if (before) result.LevelUpCount = result.Level - before->Level;
}

}  // namespace Api::Battle
