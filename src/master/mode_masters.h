#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// The settings of one tower world in one tower season.
struct DurirudeMaster : MasterBase<int, DurirudeMaster> {
  FIELDS((int, Id), (int, World), (int, Season), (NullableString, RecommandCharacter),
         (int, CharacterBonus /*‰*/), (NullableString, RecommandWeapon), (int, WeaponBonus /*‰*/),
         (int, BehitReducePoint /*‰*/), (int, TowerLevelUp_1), (int, TowerLevelUpProb_1),
         (int, TowerLevelUp_2), (int, TowerLevelUpProb_2), (int, TowerLevelReduce_1),
         (int, TowerLevelReduceProb_1), (int, TowerLevelReduce_2), (int, TowerLevelReduceProb_2),
         (int, RewardGroup))
};

// Reward tier of a tower season ranking.
struct DurirudeRankingRewardMaster : MasterBase<int, DurirudeRankingRewardMaster> {
  FIELDS((int, Id), (NullableString, RankingType), (NullableString, RankingRewardType), (int, RankingValue),
         (int, RankingReward))
};

// The star rewards of one group of main floors.
struct GloomriftClearRewardMaster : MasterBase<int, GloomriftClearRewardMaster> {
  FIELDS((int, Id), (NullableString, ClearReward), (int, Difficulty), (int, Floor))
};

// Which skill group a soul level-up offers in one world at one soul level.
struct GloomriftSkillGroupSoulLevelMaster : MasterBase<int, GloomriftSkillGroupSoulLevelMaster> {
  FIELDS((int, Id), (int, World), (int, SoulLevel), (int, SkillGroupID), (NullableString, SkillGroupKey))
};

// Level of one invasion skill family.
struct InvasionSkillMaster : MasterBase<int, InvasionSkillMaster> {
  FIELDS((int, id), (int, Group), (int, Lv), (NullableString, HeroSkillId),
         (NullableString, InvasionSkillIcon), (NullableString, GroupOverlapType), (int, Count))
};

// Family a skill group may offer.
struct InvasionSkillDropRuleMaster : MasterBase<int, InvasionSkillDropRuleMaster> {
  FIELDS((int, Id), (NullableString, SkillType), (int, SkillGroupID), (NullableString, SkillGroupKey),
         (int, InvasionGroupKey), (int, rate))
};

// Soul level of invasion runs.
struct InvasionSoulLevelMaster : MasterBase<int, InvasionSoulLevelMaster> {
  FIELDS((int, Level), (int, GainExp))
};

}  // namespace Korvane
