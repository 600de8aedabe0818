#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Penalty of a penalty group.
struct StagePenaltyMaster : MasterBase<int, StagePenaltyMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, PenaltyType), (int, ProbWeight), (int, ParamMin),
         (int, ParamMax), (int, ApplyCount), (NullableString, ParamString), (NullableString, Desc),
         (NullableString, DescKey), (NullableString, PenaltyMessageKey), (NullableString, SenderNameKey))
};

// Bonus of a bonus group.
struct StageBonusMaster : MasterBase<int, StageBonusMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, BonusType), (int, ProbWeight), (int, ParamMin),
         (int, ParamMax), (int, ApplyCount), (NullableString, ParamString), (NullableString, Desc),
         (NullableString, DescKey), (NullableString, BonusMessageKey), (NullableString, SenderNameKey))
};

// Relic that an offer of a skill group may show.
struct BattleSkillDropRuleMaster : MasterBase<int, BattleSkillDropRuleMaster> {
  FIELDS((int, Id), (int, SkillGroupID), (NullableString, SkillGroupKey), (int, HeroSkill), (int, rate))
};

// The size of the offers of one skill group.
struct SelectSkillConditionMaster : MasterBase<int, SelectSkillConditionMaster> {
  FIELDS((int, SkillGroupID), (NullableString, SkillGroupKey), (int, Count), (int, SelectLimit))
};

// The skill group of a relic room.
struct SelectSkillRelicRoomMaster : MasterBase<int, SelectSkillRelicRoomMaster> {
  FIELDS((int, Id), (int, RoomId), (int, SkillGroupID), (NullableString, SkillGroupKey))
};

// The skill group of the relic selection of a tower or Zedizev room.
struct SelectSkillRoomClearMaster : MasterBase<int, SelectSkillRoomClearMaster> {
  FIELDS((int, Id), (int, RoomId), (int, SkillGroupId), (NullableString, SkillGroupKey))
};

// Step of the soul-level curve.
struct SoulLevelMaster : MasterBase<int, SoulLevelMaster> {
  FIELDS((int, Level), (int, GainExp))
};

// Drop rule of battle rooms.
struct BattleRoomDropRuleMaster : MasterBase<int, BattleRoomDropRuleMaster> {
  FIELDS((int, Id), (int, GroupKey), (NullableString, RewardType), (int, Param1), (int, Param2),
         (int, Param3), (int, Rate), (int, Remove))
};

}  // namespace Korvane
