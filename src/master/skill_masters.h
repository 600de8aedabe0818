/*
 * Declares the rows for hero skills, tag skills, stat bonuses and timed effects. Three of the
 * tables are keyed by std::string although their rows also have an int id, so a lookup by key
 * needs the text and not the number. Stat bonuses are keyed by int, because several rows can share
 * the SkillId of one group.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Hero skill or relic.
struct HeroSkillMaster : MasterBase<std::string, HeroSkillMaster> {
  // Param4 and Param5 stand near the end, apart from Param1 to Param3, so look for all five before
  // adding or reading a parameter. Name and NameKey are separate columns, as are Desc and DescKey:
  // one holds text, the other a key.
  FIELDS((int, id), (int, GroupID), (NullableString, HeroSkillId), (int, Grade), (NullableString, Icon),
         (NullableString, Name), (NullableString, NameKey), (NullableString, SkillType),
         (NullableString, SkillId), (int, Param1), (int, Param2), (int, Param3),
         (NullableString, StatusSkill), (NullableString, SkillId2), (NullableString, PenaltyKey),
         (int, MaxLevel), (int, LimitActiveCount), (NullableString, LimitWeaponTypes), (NullableString, Desc),
         (NullableString, DescKey), (NullableString, FlavorText), (NullableString, FlavorTextKey),
         (NullableString, DescKey2), (NullableString, InterfaceDialogueGroupKey),
         (NullableString, AttachEffect), (NullableString, AttachPosition), (int, Param4), (int, Param5),
         (NullableString, BuildGroup))
};

struct HeroTagSkillMaster : MasterBase<std::string, HeroTagSkillMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, Icon), (NullableString, Name),
         (NullableString, NameKey), (NullableString, DescKey), (NullableString, SkillType),
         (NullableString, MissileScript), (NullableString, TimeEffect), (NullableString, ParamString),
         (int, Param1), (int, Param2), (int, Param3), (int, Param4), (int, Param5))
};

// Stat bonus row of a status-skill group.
struct StatusSkillMaster : MasterBase<int, StatusSkillMaster> {
  // SkillId names the group here and not the single row.
  FIELDS((int, id), (NullableString, SkillId), (NullableString, SkillType), (NullableString, Apply),
         (int, SkillValue), (int, SkillValue2))
};

// Timed effect that can be laid on a character.
struct TimeEffectMaster : MasterBase<std::string, TimeEffectMaster> {
  // Units differ from column to column. Prob and Param2 count in thousandths, so a Prob of 250 is
  // 25 percent, while Time and CoolDown are seconds with fractions. The growth per level follows
  // its base value: AddSkillValueByLevel is whole like SkillValue, AddTimeByLevel is a float like
  // Time.
  FIELDS((int, id), (NullableString, SkillId), (NullableString, SkillCategory), (NullableString, SkillType),
         (NullableString, SkillTypeParam), (NullableString, OverlapType), (int, StatckableMaxStack),
         (NullableString, AddSkillId), (NullableString, ExtensionMasterKey),
         (NullableString, ChainSkillCondition), (NullableString, ChainSkillId), (int, PassTagCharacter),
         (int, Prob /*‰*/), (int, ProbForBoss), (NullableString, Apply), (int, SkillValue),
         (float, Time /*s*/), (float, CoolDown /*s*/), (int, Param1), (int, Param2 /*‰*/),
         (int, AddSkillValueByLevel), (float, AddTimeByLevel), (NullableString, CreateEffect),
         (NullableString, DestroyEffect), (NullableString, CustomEffect), (NullableString, AttachEffect),
         (NullableString, AttachPosition), (NullableString, AttachScreenEffect),
         (NullableString, OutlineEffect), (NullableString, Icon), (NullableString, IconType))
};

}  // namespace Korvane
