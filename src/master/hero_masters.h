#pragma once

#include "framework/data/assets/master_base.h"
#include "master/enums.h"

namespace Korvane {

// Stage of one hero, that is one rarity and grade of it, with its stats, skills and assets.
struct RevenantMaster : MasterBase<int, RevenantMaster> {
  FIELDS((int, id), (int, GroupKey), (NullableString, Rarity), (int, Grade), (int, Index),
         (NullableString, WeaponType), (NullableString, Name), (NullableString, ElementType),
         (NullableString, NameKey), (NullableString, DescKey), (NullableString, BasicInfoCVKey),
         (int, MaxLevel), (NullableString, Icon), (NullableString, Illust), (NullableString, Prefab),
         (NullableString, MoveType), (NullableString, TagSkill), (int, HpMin), (int, HpMax), (int, AttackMin),
         (int, AttackMax), (int, AttackSpeedMin /*%*/), (int, AttackSpeedMax /*%*/), (int, CriticalMin /*‰*/),
         (int, CriticalMax /*‰*/), (int, CriticalDamageMin /*‰*/), (int, CriticalDamageMax /*‰*/),
         (int, DefMin), (int, DefMax), (int, CriticalDamageReduceMin), (int, CriticalDamageReduceMax),
         (int, HitMin /*‰*/), (int, HitMax /*‰*/), (int, EvasionMeleeMin /*‰*/), (int, EvasionMeleeMax /*‰*/),
         (int, EvasionMissileMin /*‰*/), (int, EvasionMissileMax /*‰*/), (int, BossDamageMin /*‰*/),
         (int, BossDamageMax /*‰*/), (int, ElementDamageMin /*‰*/), (int, ElementDamageMax /*‰*/),
         (int, ElementDamageReduceMin), (int, ElementDamageReduceMax), (float, TagCooltimeMin /*s*/),
         (float, TagCooltimeMax /*s*/), (int, MoveSpeedMin /*0.01*/), (int, MoveSpeedMax /*0.01*/),
         (int, DefaultMoveSpeedForAnimation /*0.01*/), (float, StartTagCooltimeMin /*s*/),
         (float, StartTagCooltimeMax /*s*/), (NullableString, StartHeroSkill1),
         (NullableString, StartHeroSkill2), (NullableString, StartHeroSkill3),
         (NullableString, StartHeroSkill4), (NullableString, StartHeroSkill5),
         (NullableString, StartHeroSkill6), (int, AbilityGroupKey), (NullableString, DefaultType),
         (int, DefaultSkinId), (int, PieceId), (NullableString, StoryBG), (int, ListOrder), (int, BuyType),
         (int, BuyValue), (int, ChargeCoolTime), (int, parrying))

  // Throws FormatError where the column names no rarity.
  Korvane::Rarity ERarity() const;
  // The first row of that group and grade, or null.
  static Row<RevenantMaster> GetByGroupKey(int groupKey, int grade) {
    return First<&RevenantMaster::GroupKey, &RevenantMaster::Grade>(groupKey, grade);
  }
};

// Ability of a hero stage.
struct RevenantAbilityMaster : MasterBase<int, RevenantAbilityMaster> {
  FIELDS((int, id), (NullableString, AbilityType), (int, AbilityGroupKey), (NullableString, Name),
         (NullableString, NameKey), (NullableString, ApplyType), (NullableString, Icon),
         (NullableString, SkillType), (NullableString, SkillId), (NullableString, Desc),
         (NullableString, DescKey), (NullableString, ReferenceBattlePowerType), (float, BattlePowerValue),
         (float, BattlePowerCalcuValue))
};

// An evolution (combine) recipe of one hero stage.
struct RevenantEvolutionMaster : MasterBase<int, RevenantEvolutionMaster> {
  FIELDS((int, id), (int, RevenantId), (int, MaterialGroup), (int, MaterialCount), (int, EvolutionId))
};

// Material slot of an evolution recipe.
struct RevenantEvoultionMaterialMaster : MasterBase<int, RevenantEvoultionMaterialMaster> {
  FIELDS((int, id), (int, MaterialGroup), (int, RevenantId), (NullableString, ElementType),
         (NullableString, Rarity), (int, Grade))
};

// What is given back for a hero consumed by evolution, by its level.
struct RevenantEvoultionRefundMaster : MasterBase<int, RevenantEvoultionRefundMaster> {
  FIELDS((int, Id), (int, Level), (NullableString, RewardType), (NullableString, Param1), (int, Param2))
};

// Cost item of one level-up of one hero.
struct RevenantLevelTableMaster : MasterBase<int, RevenantLevelTableMaster> {
  FIELDS((int, Id), (int, GroupKey), (int, Level), (NullableString, RewardType), (NullableString, Param1),
         (int, Param2))
};

// The cost of raising one hero from one grade to the next (liberation).
struct RevenantLiberationMaster : MasterBase<int, RevenantLiberationMaster> {
  FIELDS((int, Id), (int, GroupKey), (int, Grade), (NullableString, RewardType), (NullableString, Param1),
         (int, Param2))
};

// Damage rates of a hero's normal and charge attacks for one kind of weapon animation.
struct HeroAttackRateMaster : MasterBase<int, HeroAttackRateMaster> {
  FIELDS((int, id), (int, GroupKey), (NullableString, Name), (NullableString, AnimationType),
         (float, NormalAttack01Rate), (float, NormalAttack02Rate), (float, NormalAttack03Rate),
         (float, ChargeAttackRate))
};

// Hero of a fixed hero-trial party.
struct BattleExperienceRevenantMaster : MasterBase<int, BattleExperienceRevenantMaster> {
  FIELDS((int, Id), (int, GroupKey), (int, Revenant), (int, Level), (int, Weapon))
};

struct UserLevelTableMaster : MasterBase<int, UserLevelTableMaster> {
  FIELDS((int, Level), (int, GainExp), (NullableString, OpenContent), (int, RewardGroup))
};

// The base battle power of one kind, rarity and grade of hero or equipment.
struct BattlePowerMaster : MasterBase<int, BattlePowerMaster> {
  FIELDS((int, id), (NullableString, Type), (NullableString, Rarity), (int, Grade), (int, BattlePowerMin),
         (int, BattlePowerMax))
};

// The profile texts of one hero.
struct RevenantProfileMaster : MasterBase<int, RevenantProfileMaster> {
  FIELDS((int, id), (int, GroupKey), (NullableString, Name), (NullableString, NameKey),
         (NullableString, BasicInfoCVKey), (NullableString, ElementType), (NullableString, WeaponType),
         (NullableString, AgeDescKey), (NullableString, BirthDescKey), (NullableString, KindDescKey),
         (NullableString, HometownKey), (NullableString, PersonalityKey))
};

// Story episode of one hero.
struct RevenantStoryMaster : MasterBase<int, RevenantStoryMaster> {
  FIELDS((int, Id), (int, CharKey), (int, Order), (NullableString, StoryName), (int, OpenStoryId),
         (NullableString, OpenType), (int, OpenValue), (NullableString, DialogueIntro),
         (NullableString, Battle), (NullableString, DialogueOut), (int, Reward))
};

// Run of the recurring hero event, built around one hero.
struct RevenantRegularEventMaster : MasterBase<int, RevenantRegularEventMaster> {
  FIELDS((int, Id), (int, RevenantID), (int, EventStoryID), (int, MissionGroupID), (int, ItemID),
         (int, WorldID), (int, BattleExperienceRevenantTeam), (NullableString, BattleExperienceDesc),
         (int, BattleExperienceReward), (NullableString, Video), (int, EventRevenantGachaEventID),
         (int, EventRevenantCombineEventID))
};

// Skin (look) of one hero.
struct HeroSkinMaster : MasterBase<int, HeroSkinMaster> {
  FIELDS((int, id), (int, HeroGroupKey), (NullableString, Name), (NullableString, NameKey),
         (NullableString, DescKey), (NullableString, Icon), (NullableString, Illust),
         (NullableString, Prefab), (NullableString, Spine), (NullableString, SpineSkin),
         (NullableString, LobbySceneDialogue), (NullableString, ResultSceneDialogue),
         (NullableString, SummonSceneDialogue), (NullableString, StorySceneDialogue))
};

// The hero a memory-piece item belongs to.
struct MemoryPieceMaster : MasterBase<int, MemoryPieceMaster> {
  FIELDS((int, Itemid), (int, Revenantid))
};

// Pet, a small companion that fights beside a hero.
struct PetMaster : MasterBase<int, PetMaster> {
  FIELDS((int, id), (int, GroupKey), (int, Grade), (NullableString, Prefab), (float, Scale),
         (NullableString, AI), (NullableString, MoveType), (NullableString, MissileScriptId),
         (int, AttackMin), (int, AttackMax), (int, AttackSpeedMin /*%*/), (int, AttackSpeedMax /*%*/),
         (float, AttackCooltime /*s*/), (int, CriticalMin /*‰*/), (int, CriticalMax /*‰*/),
         (int, CriticalDamageMin /*‰*/), (int, CriticalDamageMax /*‰*/), (int, MoveSpeedMin /*0.01*/),
         (int, MoveSpeedMax /*0.01*/), (int, DefaultMoveSpeedForAnimation /*0.01*/),
         (int, BodyAttackRate /*‰*/), (int, BodyAttackIntervalTime /*ms*/), (int, HitMin /*‰*/),
         (int, HitMax /*‰*/), (int, BossDamageMin /*‰*/), (int, BossDamageMax /*‰*/),
         (int, ElementDamageMin /*‰*/), (int, ElementDamageMax /*‰*/))
};

}  // namespace Korvane
