#include "api/battle/battle_report.h"

#include "data/rewards/reward_extension.h"

namespace Api::Battle {

PaidRewards::PaidRewards(const std::vector<RewardPacket>& packets, CauseType cause, AccountPtr account) {
  // In the server's order: each reward tells the total after it.
  for (auto& reward : Common::UseCase::ProcessIncomingItems(packets, account)) {
    if (reward->CauseType == CauseType::AccountLevelup) LevelUps.push_back(reward);
    if (reward->CauseType == cause) Shown.push_back(reward);
  }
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
