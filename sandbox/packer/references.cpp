/*
 * Checks that what the cells of the game's source tables say can be found: a row of another table,
 * a member of an enum or a text. A long list of rules says which columns lead where, and one
 * checker class walks the matching cells and adds a complaint where a name leads nowhere. The same
 * list is also read backwards, to find rows that no cell names. Beside the rules stand checks of
 * dates, of shop products and of values that belong to one owner. Wrong data ends up in the
 * caller's complaints, while a rule that names a missing table throws.
 */
#include "references.h"

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "data/enums/server_enums.h"
#include "engine/core/text.h"

namespace Korvane {
namespace {

// What the cells of a column may say.
struct Target {
  // With several tables a name needs to be in one of them. If `column` is given, it is looked for
  // in whichever of them is searched, so they should all have a column of that name.
  std::string_view table;   // or one of several: "A|B"
  std::string_view column;  // the table's keys where there is none
  // Where this is set, it decides alone: Leads() and Describe() ask for it first and look at
  // neither the table nor the column.
  const EnumInfo* names = nullptr;
  bool hasVariants = false;  // "A" leads to "A_1" or "A_Fire", too, and "A_Random" to all that begin so
};
// Without a column the name has to be a key of that table, whatever its key column is called, so
// most rules need no more than the table.
Target Row(std::string_view table, std::string_view column = "") { return {table, column}; }
// The null in the middle says that this is no enum. Leads() tries the exact name first and the
// variants after it, so a plain name still works in such a column.
Target Variants(std::string_view table, std::string_view column) { return {table, column, nullptr, true}; }
// Keeps a pointer to the enum's description instead of a copy, so what EnumInfoOf() returns has to
// live as long as the list of rules, which is until the program ends.
template <DescribedEnum E>
Target Name() {
  return {.names = &EnumInfoOf<E>()};
}
// Leads() knows a text column by this table's name, and for those it also accepts the keys in the
// caller's set of texts. A rule that spells out the same table gets the same treatment.
const Target Text = Row("LocalizeMaster");
// A reward is named by its group and not by a single row, so one row of RewardMaster with that
// GroupKey is enough.
const Target RewardSet = Row("RewardMaster", "GroupKey");

// One rule: the cells of these columns, in these tables, have to lead to that target. The members
// are views of the string literals in References(), so a rule must not be built from a string that
// goes away.
struct Reference {
  std::string_view tables;   // "A B", or "*" for every one with such a column
  std::string_view columns;  // "A B C1-3"; an empty cell names nothing, but is wrong in a column written "A!"
  Target target;
  // It takes one column and one "=". The cell there is compared as a whole with each choice, and
  // the column has to exist in the tables of the rule, else the check throws.
  std::string_view when = "";  // "Type=A|B": only in rows where that column says so
  // With 0 the whole cell is one name, so a ";" in it would be looked up as part of that name.
  char separator = 0;          // of several names in one cell
};

// Rules don't replace one another. Where two of them cover the same cell, both must hold: a
// SkillGroupID of InvasionRoomMaster has to be in SelectSkillConditionMaster and in
// InvasionSkillDropRuleMaster. Where the meaning depends on a type, each rule takes its own types
// by `when`. A type that no rule lists leaves that cell unchecked, so a new one usually needs a
// line here.
const std::vector<Reference>& References() {
  // Built at the first call and kept, as both directions of the check read it. Literals that run
  // over several lines need the space or "|" at their end. Without it two names become one, and in
  // a rule for "*" such a column is found in no table and is passed over without a word.
  static const std::vector<Reference> references = {
      {"*",
       "NameKey DescKey DescKey2 FlavorTextKey AgeDescKey BirthDescKey KindDescKey HometownKey "
       "PersonalityKey "
       "BasicInfoCVKey BannerNameKey BonusMessageKey BuyLimitDescKey DialogueKey DisplayBossDescKey "
       "DisplayMonsterDescKey EquipTypeKey EventDescKey EventNameKey MainTextKey MessageKey NoKey YesKey "
       "NoticeDescKey NpcNameKey PenaltyMessageKey PrivateDescKey ProductNameKey RandomRelicNameKey "
       "RandomRelicDescKey RewardDescKey SWEEP_CONDITION_TXT_KEY SenderNameKey SubDescKey SubNameKey TextKey "
       "TitleKey Title_Key Body_Key ChapterName EpisodeName StoryName MissionListText1-3",
       Text},
      {"*", "LocationKey IconNameKey WarningDebuffKey WarningDebuffDescKey", Text, "", ';'},
      {"*", "Rarity REQUIRE_RARITY_1-2 RewardGrade", Name<Korvane::Rarity>()},
      {"*", "RewardGroupKey", RewardSet},

      // Rewards and items
      {"RewardMaster", "RewardType!", Name<RewardType>()},
      {"RewardMaster", "AssetId!", Row("ItemMaster"), "RewardType=Exp|Goods|Item|AdmissionTicket"},
      {"RewardMaster", "AssetId!", Row("RevenantMaster"), "RewardType=Revenant"},
      {"RewardMaster", "AssetId!", Row("EquipMaster"), "RewardType=Equipment"},
      {"RewardMaster", "AssetId!", Row("CosmeticMaster"), "RewardType=Cosmetic"},
      {"RewardMaster", "param1!", Name<AdmissionTicketType>(), "RewardType=AdmissionTicket"},
      {"RewardMaster", "param1!", Name<E_ItemType>(), "RewardType=Exp|Goods"},
      {"CosmeticMaster", "Type!", Name<CosmeticType>()},
      {"ConsumableApplyMaster", "Id", Row("ItemMaster")},
      {"ConsumableApplyMaster", "ApplyType!", Name<ConsumeItemApplyType>()},
      {"ConsumableApplyMaster", "CheckInventoryType", Name<InventoryType>()},
      {"ConsumableApplyMaster", "ApplyValue!", RewardSet, "ApplyType=NormalReward|SelectReward"},
      {"ConsumableApplyMaster", "ApplyValue!", Row("ConsumeItemRandomRewardMaster", "GroupKey"),
       "ApplyType=RandomReward"},
      {"ConsumeItemRandomRewardMaster", "param1!", Row("EquipMaster"), "RewardType=Equipment"},
      {"ConsumeItemRandomRewardMaster", "param1!", Row("ItemMaster"), "RewardType=Item|Goods"},
      {"ConsumeItemRandomRewardMaster", "RewardType!", Name<RewardType>()},
      {"AccountInitialRewardMaster", "RewardType!", Name<RewardType>()},

      // Equipment
      {"EquipMaster", "Rarity!", Name<Korvane::Rarity>()},
      {"EquipMaster", "EquipType!", Name<E_EquipType>()},
      {"EquipMaster", "id", Row("EquipWeaponMaster"), "EquipType=Weapon"},
      {"EquipMaster", "id", Row("PetMaster"), "EquipType=Pet"},
      {"EquipMaster", "PrivateTarget", Row("RevenantMaster", "GroupKey")},
      {"EquipMaster", "LevelGroupKey!", Row("EquipLevelMaster", "GroupKey")},
      {"EquipMaster", "EquipSkillMain1-3", Row("EquipSkillMaster")},
      {"EquipWeaponMaster", "id", Row("EquipMaster")},
      {"EquipWeaponMaster", "EquipGroupKey!", Row("EquipMaster", "GroupKey")},
      {"EquipWeaponMaster", "WeaponType!", Name<E_WeaponType>()},
      {"EquipWeaponMaster", "AnimationType!", Name<E_WeaponAnimationType>()},
      {"EquipWeaponMaster", "BaseSkill1! BaseSkill2-3", Row("MissileScriptMaster", "Key")},
      {"EquipWeaponMaster", "ChargeSkillGroupKey", Row("EquipWeaponChargeMaster", "ChargeSkillGroupKey")},
      {"EquipWeaponChargeMaster", "MissileId", Row("MissileScriptMaster", "Key")},
      {"EquipWeaponChargeMaster", "TimeEfffect", Row("TimeEffectMaster")},
      {"EquipSkillMaster", "ApplyHero1-3", Row("RevenantMaster", "GroupKey")},
      {"EquipLevelResetCostMaster", "GoodsType!", Row("ItemMaster", "ItemType")},

      {"EquipLevelMaster RevenantLevelTableMaster", "Param1!", Row("ItemMaster", "ItemType"),
       "RewardType=Goods"},
      {"EquipLevelMaster RevenantLevelTableMaster", "Param1!", Row("ItemMaster"), "RewardType=Item"},

      // Abilities of heroes and equipment
      {"RevenantAbilityMaster EquipSkillMaster", "SkillType!", Name<E_AbilitySkillType>()},
      {"RevenantAbilityMaster EquipSkillMaster", "SkillId!", Row("StatusSkillMaster", "SkillId"),
       "SkillType=Status"},
      {"RevenantAbilityMaster EquipSkillMaster", "SkillId!", Row("HeroSkillMaster"), "SkillType=HeroSkill"},
      {"RevenantAbilityMaster EquipSkillMaster", "SkillId!", Row("MonsterDamageBonusMaster"),
       "SkillType=MonsterDamageBonus"},
      {"RevenantAbilityMaster EquipSkillMaster", "SkillId!", Row("DamageReduceMaster", "Key"),
       "SkillType=DamageReduce"},
      {"RevenantAbilityMaster EquipSkillMaster", "SkillId!", Row("HeroTagSkillMaster"),
       "SkillType=UpgradeTagSkill"},
      {"*", "ReferenceBattlePowerType", Name<E_BattlePowerType>()},
      {"RevenantAbilityMaster", "AbilityType!", Name<E_AbilityType>()},
      {"RevenantAbilityMaster", "ApplyType!", Name<E_AbilityApplyType>()},

      // Heroes
      {"RevenantMaster", "WeaponType!", Name<E_WeaponType>()},
      {"RevenantMaster", "ElementType!", Name<E_ElementType>()},
      {"RevenantMaster", "MoveType!", Name<E_MoveType>()},
      {"RevenantMaster", "TagSkill!", Row("HeroTagSkillMaster")},
      {"RevenantMaster", "StartHeroSkill1-6", Row("HeroSkillMaster")},
      {"RevenantMaster", "AbilityGroupKey", Row("RevenantAbilityMaster", "AbilityGroupKey")},
      {"RevenantMaster", "DefaultSkinId", Row("HeroSkinMaster")},
      {"RevenantMaster", "PieceId!", Row("ItemMaster")},
      {"RevenantEvolutionMaster", "RevenantId! EvolutionId!", Row("RevenantMaster")},
      {"RevenantEvolutionMaster", "MaterialGroup!", Row("RevenantEvoultionMaterialMaster", "MaterialGroup")},
      {"RevenantEvoultionMaterialMaster", "RevenantId", Row("RevenantMaster")},
      {"RevenantEvoultionMaterialMaster", "ElementType", Name<E_ElementType>()},
      {"RevenantLevelTableMaster", "GroupKey!", Row("RevenantMaster", "GroupKey")},
      {"RevenantLiberationMaster", "GroupKey!", Row("RevenantMaster", "GroupKey")},
      {"HeroAttackRateMaster", "GroupKey!", Row("RevenantMaster", "GroupKey")},
      {"HeroAttackRateMaster", "AnimationType!", Name<E_WeaponAnimationType>()},
      {"BattleExperienceRevenantMaster", "Revenant!", Row("RevenantMaster")},
      {"BattleExperienceRevenantMaster", "Weapon!", Row("EquipWeaponMaster")},
      {"UserLevelTableMaster", "RewardGroup", RewardSet},
      {"RevenantProfileMaster", "GroupKey!", Row("RevenantMaster", "GroupKey")},
      {"RevenantProfileMaster", "ElementType WeaponType", Text},
      {"RevenantStoryMaster", "CharKey!", Row("RevenantMaster", "GroupKey")},
      {"RevenantStoryMaster", "Reward", RewardSet},
      {"RevenantRegularEventMaster", "RevenantID!", Row("RevenantMaster", "GroupKey")},
      {"RevenantRegularEventMaster", "MissionGroupID!", Row("EventMissionMaster", "MissionGroupID")},
      {"RevenantRegularEventMaster", "ItemID!", Row("ItemMaster")},
      {"RevenantRegularEventMaster", "WorldID!", Row("WorldMaster")},
      {"RevenantRegularEventMaster", "BattleExperienceRevenantTeam!",
       Row("BattleExperienceRevenantMaster", "GroupKey")},
      {"HeroSkinMaster", "HeroGroupKey!", Row("RevenantMaster", "GroupKey")},
      {"HeroSkinMaster", "LobbySceneDialogue ResultSceneDialogue SummonSceneDialogue",
       Row("InterfaceDialogueMaster", "GroupKey"), "", ';'},
      {"MemoryPieceMaster", "Itemid", Row("ItemMaster")},
      {"MemoryPieceMaster", "Revenantid!", Row("RevenantMaster", "GroupKey")},
      {"PetMaster", "MoveType!", Name<E_MoveType>()},
      {"PetMaster", "MissileScriptId", Row("MissileScriptMaster", "Key")},

      // Missiles
      {"MissileMaster", "BulletType!", Name<E_MissileLogicType>()},
      {"MissileMaster", "SpawnPosition", Name<E_MissileSpawnPosition>()},
      {"MissileMaster", "ElementType!", Name<E_ElementType>()},
      {"MissileMaster", "DestroyMissileScript MoveMissileScript PenetrateMissileScript",
       Row("MissileScriptMaster", "Key")},
      {"MissileMaster", "MissileProperty1-2", Row("MissilePropertyMaster", "SkillId")},
      {"MissileScriptMaster", "MissileId!", Row("MissileMaster")},
      {"MissilePropertyMaster", "SkillType!", Name<E_MissileSkillType>()},
      {"MissilePropertyMaster", "TimeEffectId", Row("TimeEffectMaster")},
      {"MissilePropertyMaster", "MonsterDamageBonusId", Row("MonsterDamageBonusMaster")},
      {"MissilePropertyMaster", "AttachEffectPos", Name<E_MissileAttachPos>()},
      {"MissilePropertyMaster", "TargetId!", Row("MissileScriptMaster", "Key"),
       "SkillType=Explosion|ElementLightning|EnemyHitMissile"},
      {"MissilePropertyMaster", "TargetId!", Row("TimeEffectMaster"), "SkillType=ChargeAttackTimeEffect"},
      {"MissilePropertyMaster", "TargetId!", Row("PetMaster"), "SkillType=SummonPet"},

      // Skills
      {"HeroSkillMaster", "SkillType!", Name<E_HeroSkillType>()},
      {"HeroSkillMaster", "SkillId!", Row("MissilePropertyMaster", "SkillId"), "SkillType=Missile"},
      {"HeroSkillMaster", "SkillId!", Row("StatusSkillMaster", "SkillId"), "SkillType=Status"},
      {"HeroSkillMaster", "SkillId!", Row("DamageReduceMaster", "Key"), "SkillType=DamageReduce"},
      {"HeroSkillMaster", "SkillId!", Row("MonsterDamageBonusMaster"), "SkillType=MonsterDamageBonus"},
      {"HeroSkillMaster", "SkillId!", Row("PetMaster"), "SkillType=SummonPet"},
      {"HeroSkillMaster", "SkillId!", Row("TimeEffectMaster"),
       "SkillType=EnemyKillTimeEffect|EnemyHitTimeEffect|TagSkillTimeEffect|AttackProbTimeEffect|"
       "RoomEnterTimeEffect|RoomEnterTimeEffectEnemy|PlayerHitTimeEffect|PeriodicalTimeEffect|"
       "HpUnderInvincible|ChargeAnimationTimeEffect|NoDamageRoomEnterTimeEffectEnemy|"
       "NoDamageRoomEnterTimeEffectHero"},
      {"HeroSkillMaster", "SkillId!", Row("MissileScriptMaster", "Key"),
       "SkillType=EnemyHitMissile|TagSkillMissile|AttackProbMissile|ThornsMissile|ChangeMissile|"
       "ChargeMissile|PartnerAttackByTime|RepeatMissileRandomTarget"},
      // Without one they shoot what the hero's weapon does.
      {"HeroSkillMaster", "SkillId", Row("MissileScriptMaster", "Key"),
       "SkillType=EnemyHitMissileFromTarget|EnemyHitChainMissileFromTarget"},
      // By chance, element or level one of several.
      {"HeroSkillMaster", "SkillId!", Variants("MissileScriptMaster", "Key"),
       "SkillType=AttackCountMissile|AttackCountMissileByPartner|PeriodicalMissile|DistanceUnderMissile|"
       "DistanceUnderMissileByPartner|DistanceUnderExplosionByPartner|EnemyKillMissileFromTarget"},
      {"HeroSkillMaster", "SkillId!", Row("StatusSkillMaster", "SkillId"),
       "SkillType=MaxHpUpWithHeal|TagLockWithStatus"},
      {"HeroSkillMaster", "SkillId!", Row("DamageReduceMaster", "Key"),
       "SkillType=DamageReduceByPartnerDead|DamageReduceByPartnerHpUnder"},
      {"HeroSkillMaster", "SkillId!", Row("EquipWeaponMaster"), "SkillType=ChangeWeapon"},
      {"HeroSkillMaster", "SkillId!", Name<E_DamageType>(), "SkillType=IgnoreDamage", ';'},
      {"HeroSkillMaster", "SkillId2", Row("MissilePropertyMaster", "SkillId"), "SkillType=PetEnchantElement"},
      {"HeroSkillMaster", "SkillId2", Row("HeroSkillMaster"),
       "SkillType=EnhanceChargeMissile|PeriodicalMissile"},
      {"HeroSkillMaster", "SkillId2", Row("HeroSkillMaster|TimeEffectMaster"),
       "SkillType=Guardian|Guardian_2"},
      {"HeroSkillMaster", "StatusSkill", Row("StatusSkillMaster", "SkillId")},
      {"HeroSkillMaster", "PenaltyKey", Row("StagePenaltyMaster", "Key")},
      {"HeroSkillMaster", "LimitWeaponTypes", Name<E_WeaponType>(), "", ';'},
      {"HeroSkillMaster", "InterfaceDialogueGroupKey", Row("InterfaceDialogueMaster", "GroupKey")},
      {"*", "AttachPosition", Name<E_CharacterPosition>()},
      {"HeroTagSkillMaster", "SkillType!", Name<E_HeroTagSkillType>()},
      {"HeroTagSkillMaster", "MissileScript", Row("MissileScriptMaster", "Key"), "", ';'},
      {"HeroTagSkillMaster", "TimeEffect", Row("TimeEffectMaster")},
      {"HeroTagSkillMaster", "ParamString", Row("MissileScriptMaster", "Key"),
       "SkillType=Bard|Hornet|Merry|Weaver"},
      {"HeroTagSkillMaster", "ParamString!", Row("HeroSkillMaster"), "SkillType=Army"},
      {"HeroTagSkillMaster", "ParamString", Row("TimeEffectMaster"), "SkillType=Demonia"},
      {"HeroTagSkillMaster", "Param1!", Row("PetMaster"), "SkillType=SummonPet"},
      {"StatusSkillMaster", "SkillType!", Name<E_StatusSkillType>()},
      {"StatusSkillMaster", "Apply!", Name<E_TimeEffectStatusApplyType>()},
      {"TimeEffectMaster", "SkillCategory", Name<E_TimeEffectCategory>()},
      {"TimeEffectMaster", "SkillType!", Name<E_TimeEffect>()},
      {"TimeEffectMaster", "OverlapType!", Name<E_TimeEffectOverlapType>()},
      {"TimeEffectMaster", "Apply", Name<E_TimeEffectStatusApplyType>()},
      {"TimeEffectMaster", "AddSkillId ChainSkillId", Row("TimeEffectMaster")},
      {"TimeEffectMaster", "ChainSkillCondition", Name<E_TimeEffectChainSkillCondition>()},
      {"TimeEffectMaster", "ExtensionMasterKey!", Row("MissileScriptMaster", "Key"),
       "SkillType=DelayExplosion"},

      // Enemies
      {"EnemyMaster", "ElementType!", Name<E_ElementType>()},
      {"EnemyMaster", "MoveType!", Name<E_MoveType>()},
      {"EnemyMaster", "Grade!", Name<E_EnemyGrade>()},
      {"EnemyMaster", "MonType1-3", Name<E_MonsterType>()},
      {"EnemyMaster", "Attack1-20", Row("MissileScriptMaster", "Key")},
      {"*", "SpecialSkill1-3", Row("EnemySpecialSkillMaster")},
      {"EnemyMaster", "SummonKey1-3", Row("EnemySummonMaster")},
      {"EnemyReinforceMaster", "ColorType!", Name<E_ReinforceColor>()},
      {"EnemySpecialSkillMaster", "SkillType!", Name<E_EnemySpecialSkill>()},
      {"EnemySpecialSkillMaster", "TargetId!", Row("EnemyMaster"),
       "SkillType=DestroyClone|DestroyRandomClone|TimeClone|Balrog", ','},
      {"EnemySpecialSkillMaster", "TargetId!", Row("MissileScriptMaster", "Key"),
       "SkillType=DestroyMissile|DestroyExplosion|RepeatMissile|CounterAttack"},
      {"EnemySpecialSkillMaster", "TargetId2", Row("EnemyReinforceMaster", "Key"),
       "SkillType=DestroyClone|DestroyRandomClone", ','},
      {"EnemySpecialSkillMaster", "TargetId2", Row("TimeEffectMaster"), "SkillType=RotationAround"},
      {"*", "Monster1-20", Row("EnemyMaster")},

      // Rules and events of a battle
      {"DamageReduceMaster", "SkillType!", Name<E_DamageReduceType>()},
      {"MonsterDamageBonusMaster", "MonsterType1! MonsterType2-5", Name<E_MonsterType>()},
      {"DeathCallMaster", "PenaltyId!", Row("StagePenaltyMaster", "Key")},
      {"DeathCallMaster", "SkillGroupID!", Row("SelectSkillConditionMaster")},
      {"PomeranianMaster", "SkillGroupID! RelicChangeSkillGroupID", Row("SelectSkillConditionMaster")},
      {"*", "EventScriptGroupKey", Row("StageEventScriptMaster", "GroupKey")},
      {"StageEventScriptMaster", "ConceptTextGroup", Row("InterfaceDialogueMaster", "GroupKey")},
      {"BossRoomAfterEventMaster", "Roomid!", Row("StageMaster", "RoomId")},
      {"BossRoomAfterEventMaster", "BossEventId!", Row("DeathCallMaster")},
      {"SpecialRoomConfigMaster", "RoomId!", Row("StageMaster", "RoomId")},
      {"SpecialRoomConfigMaster", "SpecialType!", Name<E_StageEventType>()},
      {"SpecialRoomConfigMaster", "EventId!", Row("PomeranianMaster"), "SpecialType=Pome"},

      // Rooms
      {"*", "RoomType!", Name<E_RoomType>()},
      {"*", "ClearCondition!", Name<E_BattleClearConditionType>()},
      {"*", "StepType!", Name<E_StepType>()},
      {"*", "MessageGroupkey", Row("IngameMessageConfigMaster", "GroupKey")},
      {"*", "ReinforceId", Row("EnemyReinforceMaster", "Key")},
      {"*", "ExtraWaveKey", Row("BattleExtraWaveMaster", "Key")},
      {"*", "InfoMissionDes", Text},
      {"BattleExtraWaveMaster", "ConditionType!", Name<E_ExtraWaveConditionType>()},
      {"InvasionRoomMaster", "SkillGroupID!", Row("SelectSkillConditionMaster")},
      {"InvasionRoomMaster", "SkillGroupID!", Row("InvasionSkillDropRuleMaster", "SkillGroupID")},

      // Worlds
      {"WorldMaster", "WorldType!", Name<E_WorldType>()},
      {"WorldMaster", "OpenWorldId", Row("WorldMaster")},
      {"WorldMaster", "BackgroundKey!", Row("StageBattleBackgroundMaster")},
      {"WorldMaster", "BgmGroupKey", Row("BgmMaster", "BgmGroupKey")},
      {"WorldMaster", "NeedTicket", Name<AdmissionTicketType>()},
      {"WorldMaster", "FirstClearReward DisplayItemIds", RewardSet},
      {"WorldMaster", "AddRelic1-4", Row("HeroSkillMaster")},
      {"WorldMaster", "DisplayMonster DisplayBoss", Row("EnemyMaster"), "", ';'},
      {"WorldMaster", "ClearMissionGroup", Row("WorldClearMissionMaster", "MissionGroup")},
      {"WorldMaster", "RewardGroupId!", Row("GloomriftClearRewardMaster"), "WorldType=Gloomrift"},
      {"WorldMaster", "World", Row("StageMaster", "WorldId"),
       "WorldType=Gloomrift|Storehouse|Durirude|Zedizev|Tutorial|Invasion|BattleExperience"},
      {"WorldMaster", "World", Row("DurirudeMaster"), "WorldType=Durirude"},
      {"StageMaster", "WorldId!", Row("WorldMaster")},
      {"StageMaster", "WorldType!", Name<E_WorldType>()},
      {"StageMaster", "RoomId!", Row("GloomriftRoomMaster", "RoomId"),
       "WorldType=Gloomrift|BattleExperience"},
      {"StageMaster", "RoomId!", Row("StorehouseRoomMaster", "RoomId"), "WorldType=Storehouse"},
      {"StageMaster", "RoomId!", Row("DurirudeRoomMaster", "RoomId"), "WorldType=Durirude"},
      {"StageMaster", "RoomId!", Row("ZedizevRoomMaster", "RoomId"), "WorldType=Zedizev"},
      {"StageMaster", "RoomId!", Row("TutorialRoomMaster", "RoomId"), "WorldType=Tutorial"},
      {"StageMaster", "RoomId!", Row("InvasionRoomMaster", "RoomID"), "WorldType=Invasion"},
      {"StageMaster", "RoomId!", Row("SelectSkillRelicRoomMaster", "RoomId"), "RoomType=Relic|Tutorial"},
      {"StageMaster", "RoomId!", Row("SpecialRoomConfigMaster", "RoomId"), "RoomType=Special"},
      {"StageMaster", "GimmickDamageTable!", Row("GimmickDamageTableMaster"), "Sequence=1"},
      {"SweepMaster", "WorldID", Row("WorldMaster")},
      {"SweepMaster", "REQUIRE_ELEMENT_1-2", Name<E_ElementType>()},
      {"AdmissionTicketMaster", "TicketType!", Name<AdmissionTicketType>()},
      {"EventBattleContentsMaster", "WorldGroupId!", Row("WorldMaster", "GroupId")},
      {"EventBattleContentsMaster", "MissionGroupID!", Row("EventMissionMaster", "MissionGroupID")},

      // Modes
      {"DurirudeMaster", "World!", Row("WorldMaster")},
      {"DurirudeMaster", "RecommandCharacter", Row("RevenantMaster", "GroupKey"), "", ';'},
      {"DurirudeMaster", "RecommandWeapon", Name<E_WeaponType>(), "", ';'},
      {"DurirudeMaster", "RewardGroup", RewardSet},
      {"DurirudeRankingRewardMaster", "RankingType!", Name<E_RankingType>()},
      {"DurirudeRankingRewardMaster", "RankingRewardType!", Name<E_RankingRewardType>()},
      {"DurirudeRankingRewardMaster", "RankingReward!", RewardSet},
      {"GloomriftSkillGroupSoulLevelMaster", "World!", Row("WorldMaster")},
      {"GloomriftSkillGroupSoulLevelMaster", "SkillGroupID!", Row("SelectSkillConditionMaster")},
      {"GloomriftSkillGroupSoulLevelMaster", "SkillGroupID!",
       Row("BattleSkillDropRuleMaster", "SkillGroupID")},
      {"InvasionSkillMaster", "HeroSkillId!", Row("HeroSkillMaster")},
      {"InvasionSkillDropRuleMaster", "InvasionGroupKey!", Row("InvasionSkillMaster", "Group")},

      // The run
      {"StagePenaltyMaster", "PenaltyType!", Name<E_StagePenaltyType>()},
      {"StagePenaltyMaster", "ParamString!", Row("EnemyReinforceMaster", "Key"),
       "PenaltyType=ReinforceEnemy"},
      {"StageBonusMaster", "BonusType!", Name<E_StageBonusType>()},
      {"StageBonusMaster", "ParamString!", Row("DamageReduceMaster", "Key"), "BonusType=DamageReduce"},
      {"StageBonusMaster", "ParamString!", Row("HeroSkillMaster"), "BonusType=HeroSkill"},
      {"BattleSkillDropRuleMaster", "HeroSkill!", Row("HeroSkillMaster", "id")},
      {"BattleSkillDropRuleMaster", "SkillGroupID!", Row("SelectSkillConditionMaster")},
      {"SelectSkillRelicRoomMaster", "SkillGroupID!", Row("SelectSkillConditionMaster")},
      {"SelectSkillRelicRoomMaster", "SkillGroupID!", Row("BattleSkillDropRuleMaster", "SkillGroupID")},
      {"SelectSkillRoomClearMaster", "SkillGroupId!", Row("SelectSkillConditionMaster")},
      {"SelectSkillRoomClearMaster", "SkillGroupId!", Row("BattleSkillDropRuleMaster", "SkillGroupID")},

      // Stories, sounds
      {"MainStoryMaster", "OpenStoryId", Row("MainStoryMaster")},
      {"EventStoryMaster", "OpenStoryId", Row("EventStoryMaster")},
      {"MainStoryMaster EventStoryMaster", "OpenType!", Name<MainStoryOpenType>()},
      {"MainStoryMaster EventStoryMaster", "OpenValue", Row("WorldMaster"), "OpenType=WorldClear"},
      {"MainStoryMaster EventStoryMaster", "Reward", RewardSet},
      {"InterfaceDialogueMaster", "VoiceGroupKey", Row("CharacterVoiceMaster", "GroupKey")},
      {"TutorialMaster", "SceneName!", Name<E_Scene>()},
      {"TutorialMaster", "WorldClearCheck", Row("WorldMaster")},
      {"BgmMaster", "LinkGroupKey", Row("BgmMaster", "BgmGroupKey")},
      {"SoundEffectsMaster", "LinkedSe", Row("SoundEffectsMaster")},
      {"GuideTipMaster", "Guide_Locate!", Name<E_GuideType>()},

      // Summons and shops
      {"GachaMasterRev", "Type!", Name<GachaType>()},
      {"GachaMasterRev", "Category!", Name<InventoryType>()},
      {"GachaMasterRev", "RequiredItemID!", Row("ItemMaster")},
      {"GachaMasterRev", "ControlGroup1! ControlGroup2-3", Row("GachaControlMasterRev", "ControlGroupID")},
      {"GachaMasterRev", "GachaID", Row("ShopGachaInfoMaster")},
      {"GachaControlMasterRev", "RewardGroup!", Row("GachaRewardMasterRev", "GachaRewardGroup")},
      {"GachaRewardMasterRev", "RewardType!", Name<RewardType>()},
      {"GachaRewardMasterRev", "RewardID!", Row("RewardMaster", "AssetId"), "RewardType=Revenant"},
      {"GachaRewardMasterRev", "RewardID!", RewardSet, "RewardType=Equipment"},
      {"GachaRewardMasterRev", "RewardID!", Row("RevenantMaster"), "RewardType=Item"},
      {"GachaCorrectionMaster", "Category!", Name<InventoryType>()},
      {"GachaCorrectionMaster", "GachaType!", Name<GachaType>()},
      {"ShopProductInfoMaster ShopPopUpProductInfoMaster", "RewardGroupID!", RewardSet,
       "BannerType=Goods|Small|Medium|Large|Membership|Step|Exchange"},
      {"ShopProductInfoMaster", "RewardGroupID!", Row("AttendanceMaster", "AttendanceId"),
       "BannerType=Attendance"},
      {"ShopProductInfoMaster ShopPopUpProductInfoMaster", "GoodsType!", Name<GoodsType>()},
      {"ShopProductInfoMaster ShopPopUpProductInfoMaster", "id!", Row("ShopIAPInfoMaster", "ProductID"),
       "GoodsType=IAP"},
      {"ShopProductInfoMaster", "TapMenuID!", Row("ShopTapMenuMaster")},
      {"ShopTapMenuMaster", "MenuType!", Name<ShopMenuType>()},
      {"ShopTapMenuMaster", "TimeLimit!", Name<ShopTabTimeLimit>()},
      {"ShopIAPInfoMaster", "ProductID!", Row("ShopProductInfoMaster|ShopPopUpProductInfoMaster")},
      {"ShopProductBuffMaster", "ProductID!", Row("ShopProductInfoMaster")},
      {"ShopKarmaMaster", "TargetGroupKey!", RewardSet},
      {"SeasonPassMaster", "SeasonPassRewardType!", Name<SeasonPassRewardType>()},

      // Missions and events
      {"MissionMaster AchievementMaster EventMissionMaster", "RepeatType!", Name<E_MissionRepeatType>()},
      {"MissionMaster EventMissionMaster GuideMissionMaster", "MissionCompleteConditionId!",
       Row("MissionCompleteConditionMaster")},
      {"GuideMissionMaster AchievementMaster", "id", Row("MissionCompleteConditionMaster")},
      {"MissionClearStackRewardMaster", "Type!", Name<E_MissionRepeatType>()},
      {"AttendanceRewardMaster", "AttendanceId!", Row("AttendanceMaster", "AttendanceId")},
      {"AttendanceMaster", "type!", Name<AttendanceType>()},
      {"AttendanceMaster", "AttendanceId!", Row("AttendanceRewardMaster", "AttendanceId")},
      {"AdventureMaster", "ItemId", Row("ItemMaster")},
      {"AdventureMaster", "WorldID", Row("WorldMaster")},
      {"EventMaster", "EventType!", Name<EventType>()},
      {"EventMaster", "EventTargetID!", Row("AttendanceMaster", "AttendanceId"),
       "EventType=DefaultAttendance|EventAttendance"},
      {"EventMaster", "EventTargetID!", Row("EventMissionMaster", "MissionGroupID"),
       "EventType=EventRevenantGacha|EventRevenantCombine"},
      {"EventMaster", "EventTargetID!", Row("RevenantRegularEventMaster"), "EventType=RevenantRegular"},
      {"EventMaster", "EventTargetID!", Row("BingoMaster"), "EventType=Bingo"},
      {"EventMaster", "EventTargetID!", Row("MarbleMaster"), "EventType=Marble"},
      {"EventMaster", "EventTargetID", Row("SpinMaster"), "EventType=Spin"},
      {"EventMaster", "EventTargetID", Row("EventBattleContentsMaster"), "EventType=EventBattleContents"},
      {"EventCollectMaster", "CollectItemID!", Row("ItemMaster")},
      {"EventCollectMaster", "ClearReward", Row("RewardMaster")},
      {"BingoMaster MarbleMaster SpinMaster", "ItemID!", Row("ItemMaster")},
      {"BingoMaster MarbleMaster", "MissionGroupID!", Row("EventMissionMaster", "MissionGroupID")},
  };
  return references;
}

// "Icon Attack1-3!" → "Icon", "Attack1!", "Attack2!", "Attack3!".
std::vector<std::string> ExpandColumns(std::string_view columns) {
  // Keeps the order of the words, and leaves the "!" on each name for EachCellOf() to take off.
  // The names are copies, so they don't depend on the text that came in.
  std::vector<std::string> names;
  for (auto& word : Split(columns, ' ')) {
    auto dash = word.find('-');
    // No range, so the word is a column name as it stands, with its "!" if it has one. This also
    // means that a column whose real name has a dash can't be written in a rule.
    if (dash == word.npos) {
      names.push_back(word);
      continue;
    }
    // Finds where the first number begins by going back from the dash to the last character that
    // is no digit. In "Attack1-3!" the dash is at 7 and the "k" at 5, so `digits` is 6 and the
    // stem is "Attack".
    auto digits = word.find_last_not_of("0123456789", dash - 1) + 1;
    // What follows the second number, here the "!" at 9, is put behind each name, so one mark
    // makes the whole range needed. Where only the first column is needed it has to be written
    // apart, as in "BaseSkill1! BaseSkill2-3".
    auto end = word.find_first_not_of("0123456789", dash + 1);
    // std::stoi stops at the first character that is no digit, so "3!" gives 3. It throws if there
    // is no number behind the dash.
    int last = std::stoi(word.substr(dash + 1));
    // Here "1-3!" gives 1 for the same reason. The range includes its last number, and one that
    // runs backwards, such as "3-1", gives no names at all. Numbers are written without leading
    // zeros, so "01-03" would turn into 1, 2 and 3.
    for (int i = std::stoi(word.substr(digits)); i <= last; ++i)
      names.push_back(word.substr(0, digits) + std::to_string(i) +
                      (end == word.npos ? "" : word.substr(end)));
  }
  return names;
}

// Else the game takes the month to come first, and the first of March for the third of January.
bool BeginsWithYear(std::string_view date) {
  // Counts the digits at the start. "2027-03-01" has its first other character at 4 and passes,
  // "01/03/2027" has it at 2 and fails, and "20270301" has none and passes. It looks at nothing
  // behind that, so whether the date can be read at all is for ToDateTime() to say.
  auto end = date.find_first_not_of("0123456789");
  return end == 4 || end == date.npos;  // or digits only, which it reads in no other way
}

// Holds what the checks share: the tables to read and the one list that complaints are added to.
// The checks don't depend on each other, so their order only decides the order of the complaints.
// Its helpers throw std::logic_error for a table or column that isn't there, since that is a
// mistake in the rules or the tables' layout and not in a cell.
class ReferenceCheck {
 public:
  // Keeps references and copies nothing. The tables, the texts and the complaints have to outlive
  // the checker, so don't pass a temporary set of texts.
  ReferenceCheck(const SourceTables& tables, const std::set<std::string>& texts, Complaints& complaints)
      : _tables(tables), _texts(texts), _complaints(complaints) {}

  // Judges the cells of one rule. A needed cell that is empty gets one complaint, and a cell with
  // several names gets one for each that leads nowhere: with ';' as the separator, "A;X;Y" gives
  // two if only A exists.
  void Check(const Reference& reference) {
    EachCell(reference, [&](auto& table, size_t row, auto& column, bool isNeeded) {
      auto text = table.Text(row, column);
      if (text.empty() && isNeeded) Complain(table, row, column, "is empty");
      // An empty cell without a separator comes back as one empty name. Skipping empty names keeps
      // optional cells quiet and saves needed ones from a second complaint.
      for (auto& name : NamesIn(reference, text))
        if (!name.empty() && !Leads(name, reference.target))
          Complain(table, row, column, fmt::format("\"{}\" {}", name, Describe(reference.target)));
    });
  }

  // Rows that say the same there have one owner. One that is "like" another would keep that one's.
  void CheckOwn(const SourceTable& table, std::string_view columnName, std::string_view ownerColumn) {
    // Both columns have to exist in the table, else this throws before a row is read.
    auto &column = ColumnNamed(table, columnName), &ownerOf = ColumnNamed(table, ownerColumn);
    // From each text to the owner in the first row that has it. Rows are read from the top, so the
    // earlier owner keeps the text and the later one gets the complaint.
    std::map<std::string, std::string> owners;
    // Owners that have had their complaint. An owner with many rows, such as one for each grade,
    // is told once per call and not once per row, even if its rows take texts from several others.
    std::set<std::string> told;
    for (size_t row = 0; row < table.Count(); ++row) {
      auto text = table.Text(row, column), owner = table.Text(row, ownerOf);
      // Rows without a text share nothing, so empty cells don't count as the same value.
      if (text.empty()) continue;
      // emplace() leaves an entry that is already there alone and returns it, so `first` is the
      // owner seen first, or this row's own. With the rows x of A, x of A and x of B, the second
      // finds A and is fine, and the third finds A and is told that x is that of A.
      auto& first = owners.emplace(text, owner).first->second;
      // The owner is put into `told` only after the comparison has failed, so an owner without a
      // clash never gets in there.
      if (first != owner && told.insert(owner).second)
        _complaints.push_back(table.Place(row, column.name) +
                              fmt::format("\"{}\" is that of {}", text, first));
    }
  }

  // One that can't be read counts as long ago: what begins then runs at once, and what ends then never does.
  void CheckDates() {
    // Goes by the column names alone, so a new table with a StartDate or an EndDate is checked
    // without a rule in the list.
    for (auto& [name, table] : _tables) {
      // Either is null where the table has no such column.
      auto *start = table.Column("StartDate"), *end = table.Column("EndDate");
      for (size_t row = 0; row < table.Count(); ++row) {
        // A missing column reads as "" and is passed over like an empty cell, so dates are
        // optional. A text has to pass both tests: ToDateTime() must make something of it, and it
        // must begin with the year, since "01/03/2027" might be read, but as another day.
        for (auto* column : {start, end})
          if (auto date = column ? table.Text(row, *column) : "";
              !date.empty() && (ToDateTime(date) == DateTime() || !BeginsWithYear(date)))
            Complain(table, row, *column, fmt::format("\"{}\" is no date like 2027-03-01", date));
        // Only a table with both columns has a span to compare.
        if (!start || !end) continue;
        // An end that comes out as DateTime() is no date to compare with, so it gets no complaint
        // here. Equal dates do: from 2027-03-01 to 2027-03-01 is wrong, to 2027-03-02 is fine.
        auto begins = ToDateTime(table.Text(row, *start)), ends = ToDateTime(table.Text(row, *end));
        if (ends > DateTime() && ends <= begins) Complain(table, row, *end, "isn't later than StartDate");
      }
    }
  }

  void CheckProducts(const SourceTable& products) {
    // These two are looked up before the loop, so a table without them throws even if it has no
    // rows.
    auto &condition = ColumnNamed(products, "ConditionType"), &count = ColumnNamed(products, "BuyCount");
    for (size_t row = 0; row < products.Count(); ++row) {
      // Reads a cell of the current row by the name of its column, and throws if the table has no
      // such column.
      auto says = [&](auto column) { return products.Text(row, ColumnNamed(products, column)); };
      auto limit = products.Text(row, condition);
      // Only the part before the first dot names the limit: "A.B" gives "A". Without a dot find()
      // returns npos, and substr() then takes the whole text.
      auto kind = limit.substr(0, limit.find('.'));
      // An empty ConditionType is allowed at this point. Only the test for free products below
      // asks for one.
      if (!kind.empty() && !TryParseEnum<PurchaseLimitType>(kind))
        Complain(products, row, condition, fmt::format("\"{}\" is no PurchaseLimitType", kind));
      // The store has prices of its own, and a membership's daily part isn't sold.
      bool isFree = says("Price").empty() && says("DiscountPrice").empty() && says("GoodsType") != "IAP" &&
                    says("BannerType") != "Membership" && says("Enable") == "true";
      // Free means here that both price cells are empty, that it is neither IAP nor a Membership,
      // and that it is enabled. Such a product needs a BuyCount and a kind of limit, as no price
      // holds anyone back from taking it again. Disabled rows are left alone, so unfinished
      // products can stay in the table.
      if (isFree && (products.Text(row, count).empty() || kind.empty() || kind == "None"))
        Complain(products, row, count, "a free product needs it, and a ConditionType other than None");
    }
  }

  // Each row is named by one of those references, else `complaint` is said of it.
  void CheckIsNamed(const SourceTable& table, std::string_view complaint) {
    // Rules may lead to the same table by different columns, so the names are kept apart by the
    // column they are looked up in. HeroSkillMaster, for one, is reached by its key from
    // StartHeroSkill1-6 and by "id" from BattleSkillDropRuleMaster. The pointers are those of the
    // table's own fields, which stay put while the check runs.
    std::map<const Field*, std::set<std::string>> names;
    for (auto& reference : References()) {
      // Takes a rule if the table is one of its targets, so "HeroSkillMaster|TimeEffectMaster"
      // counts for both. Rules that lead to an enum have no table and drop out.
      if (std::ranges::count(Split(reference.target.table, '|'), table.Name()) == 0) continue;
      // Has to stay a reference, because its address is the key in `names`. A copy would give each
      // rule a column of its own, gone after the loop's round.
      auto& column =
          reference.target.column.empty() ? table.KeyColumn() : ColumnNamed(table, reference.target.column);
      // EachCell() keeps to the rule's `when`, so a name counts only in rows where the cell really
      // has that meaning. A room of InvasionRoomMaster has to be named by a stage whose WorldType
      // is Invasion.
      EachCell(reference, [&](auto& from, size_t row, auto& cell, bool) {
        // Names are taken as written, without the variants that Leads() allows, so this check is
        // for tables that no Variants() rule leads to. A name from the same table counts, too: a
        // skill that only another skill names in SkillId2 is named.
        for (auto& name : NamesIn(reference, from.Text(row, cell))) names[&column].insert(name);
      });
    }
    // One match in one of the columns is enough. If no rule leads to the table, `names` is empty
    // and each row gets the complaint.
    for (size_t row = 0; row < table.Count(); ++row)
      if (std::ranges::none_of(
              names, [&](auto& named) { return named.second.contains(table.Text(row, *named.first)); }))
        Complain(table, row, table.KeyColumn(), std::string(complaint));
  }

 private:
  // Calls visit(table, row, column, whether it must not be empty).
  template <class Visit>
  void EachCell(const Reference& reference, Visit visit) const {
    // Done once here, since the names are the same for each table of the rule.
    auto columns = ExpandColumns(reference.columns);
    // Tables without the column are skipped for "*", while a table named in the rule has to exist
    // and to have it.
    if (reference.tables == "*") {
      for (auto& [name, table] : _tables) EachCellOf(table, reference, columns, visit);
    } else {
      // TableNamed() throws for a name that isn't there, so a misspelt table can't leave a rule
      // without effect.
      for (auto& name : Split(reference.tables, ' ')) EachCellOf(TableNamed(name), reference, columns, visit);
    }
  }

  // Goes column by column and then down the rows, so the complaints of one column stay together.
  // `visit` gets the table and the field by reference and the row as an index.
  template <class Visit>
  void EachCellOf(const SourceTable& table, const Reference& reference,
                  const std::vector<std::string>& columns, Visit visit) const {
    // Counts on Split() giving no parts for an empty text, which is how a rule without a condition
    // is told from one with it.
    auto condition = Split(reference.when, '=');
    // The second part is read without a check, so a `when` that isn't empty needs its "=".
    // "RewardType=Item|Goods" gives the column RewardType and the choices Item and Goods.
    auto choices = condition.empty() ? std::vector<std::string>() : Split(condition[1], '|');
    // A copy on purpose: the "!" is cut off below, and `columns` is used again for the next table.
    for (auto name : columns) {
      // The mark has to go before the name is looked up, as no column is called "Attack1!".
      bool isNeeded = name.ends_with('!');
      if (isNeeded) name.pop_back();
      // Of Monster1-20, most tables have the first twelve.
      if (reference.tables == "*" && !table.Column(name)) continue;
      // For a table named in the rule a missing column throws here. That way a renamed column is
      // noticed at once, instead of its cells no longer being checked.
      auto& column = ColumnNamed(table, name);
      // Null without a condition, and then all rows are visited. A condition's column has to exist
      // in each table that gets this far, which matters if a rule for "*" is ever given one.
      auto* decides = condition.empty() ? nullptr : &ColumnNamed(table, condition[0]);
      // A row whose type isn't among the choices isn't visited at all, so a needed cell may be
      // empty there. A reward of the type Equipment is passed over by the rule for ItemMaster and
      // taken by the one for EquipMaster.
      for (size_t row = 0; row < table.Count(); ++row)
        if (!decides || std::ranges::count(choices, table.Text(row, *decides)) > 0)
          visit(table, row, column, isNeeded);
    }
  }

  // Without a separator the result always has one element, even for an empty text. Names aren't
  // trimmed here, so a space after a separator would have to be dealt with by Split().
  static std::vector<std::string> NamesIn(const Reference& reference, const std::string& text) {
    return reference.separator ? Split(text, reference.separator) : std::vector{text};
  }

  // Whether a name can be found where the rule says. An enum's member has to be spelled exactly as
  // in its description, upper and lower case included.
  bool Leads(const std::string& name, const Target& target) const {
    if (target.names)
      return std::ranges::any_of(target.names->Members(), [&](auto& m) { return m.first == name; });
    // Such keys come from the caller and needn't have a row in LocalizeMaster. A key that isn't
    // among them still has its chance in the table below.
    if (target.table == Text.table && _texts.contains(name)) return true;
    // Stops at the first table that has the name. The later ones are then not even looked up, so a
    // misspelt second table throws only once a name isn't in the first.
    return std::ranges::any_of(Split(target.table, '|'), [&](auto& tableName) {
      auto& table = TableNamed(tableName);
      auto& column = target.column.empty() ? table.KeyColumn() : ColumnNamed(table, target.column);
      // The exact name is tried first. Variants are asked for only if that fails and the rule
      // allows them.
      return table.Has(column, name) || (target.hasVariants && HasVariant(table, column, name));
    });
  }
  // Takes one variant as proof that the others are there. "Bolt" is found if there is a "Bolt_1"
  // or a "Bolt_Fire", but not if there is only a "Bolt_2".
  static bool HasVariant(const SourceTable& table, const Field& column, const std::string& name) {
    // The "_" behind the name keeps longer words out: "Bolt_Random" is met by "Bolt_Random_2" and
    // not by "Bolt_Randomly".
    if (name.ends_with("_Random")) return table.HasBeginning(column, name + "_");
    return table.Has(column, name + "_1") || table.Has(column, name + "_Fire");
  }

  // The second half of the sentence that Check() begins with the quoted name, as in "X" is no row
  // of ItemMaster. It has to tell the kinds of target apart in the same order as Leads(), so that
  // it speaks of the place that was searched.
  static std::string Describe(const Target& target) {
    if (target.names) return fmt::format("is no {}", target.names->Name());
    if (target.column.empty()) return fmt::format("is no row of {}", target.table);
    // Several tables appear as the rule writes them, with the "|" between them.
    return fmt::format("is no {} of {}", target.column, target.table);
  }

  // The reference is to the table in the caller's map, so it holds as long as that map does. The
  // exception isn't caught here: it ends the whole check, because the rules no longer fit the
  // tables.
  const SourceTable& TableNamed(std::string_view name) const {
    auto table = _tables.find(name);
    if (table == _tables.end()) throw std::logic_error(fmt::format("there is no table {}", name));
    return table->second;
  }
  // Returns the table's own field and not a copy, which CheckIsNamed() needs to tell columns apart
  // by address. Use table.Column() itself where a column may be missing, as CheckDates() does.
  static const Field& ColumnNamed(const SourceTable& table, std::string_view name) {
    if (auto column = table.Column(name)) return *column;
    throw std::logic_error(fmt::format("{} has no column {}", table.Name(), name));
  }

  // Lets the table add the complaint, since it knows how to name the place of a row and column.
  void Complain(const SourceTable& table, size_t row, const Field& column, const std::string& what) {
    table.Complain(row, column.name, what, _complaints);
  }

  const SourceTables& _tables;
  // Keys of texts that count as known beside those in LocalizeMaster. Only Leads() reads them.
  const std::set<std::string>& _texts;
  // Belongs to the caller. The checks add to it and never clear it, so what other checks have
  // found before stays in it.
  Complaints& _complaints;
};

}  // namespace

// Runs the whole list of rules first and the special checks after it. It returns normally however
// many complaints there are, so the caller has to look at the list. The tables named here have to
// exist, as at() throws for a missing one.
void CheckReferences(const SourceTables& tables, const std::set<std::string>& texts, Complaints& complaints) {
  ReferenceCheck check(tables, texts, complaints);
  for (auto& reference : References()) check.Check(reference);
  check.CheckDates();
  // Both tables need the columns that CheckProducts() reads, from ConditionType and BuyCount to
  // Enable.
  for (auto table : {"ShopProductInfoMaster", "ShopPopUpProductInfoMaster"})
    check.CheckProducts(tables.at(table));
  // Rows with the same GroupKey may share a PieceId or a DefaultSkinId, but two groups may not. If
  // two rows of group G have piece 7, that is fine, and a row of group H with piece 7 gets a
  // complaint.
  for (auto column : {"PieceId", "DefaultSkinId"})
    check.CheckOwn(tables.at("RevenantMaster"), column, "GroupKey");
}

// Looks for rows that share what should be their own, and for rows that nothing leads to. It reads
// the rules only to collect names and doesn't judge the references themselves, so it is no
// substitute for CheckReferences().
void CheckSampleRows(const SourceTables& tables, Complaints& complaints) {
  // Empty, as none of the checks below looks up a text. It needs a name of its own because the
  // checker keeps a reference to it.
  const std::set<std::string> texts;
  ReferenceCheck check(tables, texts, complaints);
  // Players tell enemies apart by these.
  for (auto column : {"Icon", "ThumbnailIcon", "NameKey"})
    check.CheckOwn(tables.at("EnemyMaster"), column, "Key");
  // Named means here by a cell that a rule covers. A new way to hand out skills needs its rule in
  // References() first, else the skills it gives are reported.
  check.CheckIsNamed(tables.at("HeroSkillMaster"), "no group offers this relic, and nobody has this skill");
  // The names of the tables are put together from the mode, "Gloomrift" giving
  // "GloomriftRoomMaster". A new mode needs its name here and a rule for the RoomId of StageMaster
  // that leads to its table, else all of its rooms are reported.
  for (auto mode : {"Gloomrift", "Storehouse", "Durirude", "Zedizev", "Tutorial", "Invasion"})
    check.CheckIsNamed(tables.at(fmt::format("{}RoomMaster", mode)), "no stage has this room");
}

}  // namespace Korvane
