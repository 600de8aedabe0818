#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

struct DamageReduceMaster : MasterBase<int, DamageReduceMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, SkillType), (int, SkillValue /*‰*/))
};

// Damage bonus against monster types.
struct MonsterDamageBonusMaster : MasterBase<std::string, MonsterDamageBonusMaster> {
  FIELDS((int, id), (NullableString, SkillId), (int, Normal /*‰*/), (int, Champion /*‰*/), (int, Boss /*‰*/),
         (NullableString, MonsterType1), (NullableString, MonsterType2), (NullableString, MonsterType3),
         (NullableString, MonsterType4), (NullableString, MonsterType5))
};

// The damage of a map's traps and gimmicks.
struct GimmickDamageTableMaster : MasterBase<std::string, GimmickDamageTableMaster> {
  FIELDS((int, id), (NullableString, Key), (int, PercentDamage /*‰*/), (int, NormalDamage))
};

// Reason of a lost battle.
struct GameOverTextMaster : MasterBase<std::string, GameOverTextMaster> {
  FIELDS((int, id), (NullableString, Key), (int, Priority), (NullableString, Text), (NullableString, TextKey))
};

// Death-call event, a relic offered together with a penalty.
struct DeathCallMaster : MasterBase<int, DeathCallMaster> {
  FIELDS((int, Id), (NullableString, GroupKey), (NullableString, PenaltyId), (NullableString, NameKey),
         (NullableString, DescKey), (int, SkillGroupID), (NullableString, SkillGroupKey),
         (NullableString, EventScriptGroupKey))
};

// Relic-offer event of a special room.
struct PomeranianMaster : MasterBase<int, PomeranianMaster> {
  FIELDS((int, Id), (NullableString, GroupKey), (NullableString, NameKey), (NullableString, DescKey),
         (int, RelicChangeHp), (int, SkillGroupID), (NullableString, SkillGroupKey),
         (int, RelicChangeSkillGroupID), (NullableString, RelicChangeSkillGroupKey),
         (NullableString, EventScriptGroupKey))
};

// Variant of an event popup's texts.
struct StageEventScriptMaster : MasterBase<int, StageEventScriptMaster> {
  FIELDS((int, id), (NullableString, GroupKey), (NullableString, NpcNameKey), (NullableString, MainTextKey),
         (NullableString, YesKey), (NullableString, NoKey), (NullableString, RandomRelicNameKey),
         (NullableString, RandomRelicDescKey), (NullableString, ConceptTextGroup))
};

// The event that follows a boss room.
struct BossRoomAfterEventMaster : MasterBase<int, BossRoomAfterEventMaster> {
  FIELDS((int, id), (int, Roomid), (NullableString, ConditionType), (int, ConditionCount),
         (NullableString, BossEventType), (int, BossEventId))
};

// Event that a special room can hold.
struct SpecialRoomConfigMaster : MasterBase<int, SpecialRoomConfigMaster> {
  FIELDS((int, Id), (int, RoomId), (NullableString, SpecialType), (int, EventId), (int, Rate))
};

}  // namespace Korvane
