/*
 * Credits the rewards of a reply, sorts them for the result popup and derives the change in level
 * and experience.
 */
#include "api/battle/battle_report.h"

#include "data/rewards/reward_extension.h"

namespace Api::Battle {

PaidRewards::PaidRewards(const std::vector<RewardPacket>& packets, CauseType cause, AccountPtr account) {
  // Read before the loop below credits anything; without a user model both stay 0.
  if (auto before = UserDataUseCase().GetModel()) {
    _levelBefore = before->Level;
    _expBefore = before->Exp;
  }
  // In the server's order: each reward tells the total after it.
  for (auto& reward : Common::UseCase::ProcessIncomingItems(packets, account)) {
    if (reward->CauseType == CauseType::AccountLevelup) LevelUps.push_back(reward);
    if (reward->CauseType == cause) Shown.push_back(reward);
  }
}

// From level 4 with 90 experience, a reward of 30 that ends at level 5 with 20 gives PrevExp 90,
// Exp 20, ExpAdd 30 and LevelUpCount 1.
void PaidRewards::TellExperience(ClearRoom::Reward& result) const {
  result.Level = _levelBefore;
  result.PrevExp = result.Exp = _expBefore;
  for (auto& reward : Shown) {
    auto exp = RewardExtension::Get<RewardExp>(reward);
    if (!exp || exp->Data->ExpType != ExpType::AccountExp) continue;
    result.Level = exp->Data->NowLevel;
    result.Exp = exp->Data->NowExp;
    result.ExpAdd += exp->Data->Value;
  }
  result.LevelUpCount = result.Level - _levelBefore;
}

}  // namespace Api::Battle
