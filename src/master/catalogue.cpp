/*
 * Gathers a description of each listed record class and hands them all to MasterInfo::Describe
 * while the program starts. The type list in AllMasters feeds DescribeAll, which copies one
 * compile-time MasterInfo per class into a vector, and the returned span looks into that vector.
 * The vector is built once, at the first call, so start-up code elsewhere may call AllMasters
 * before the initializer at the end has run. A new record class needs its header included here and
 * its name in the list, else it is absent from both the span and what Describe gets.
 */
#include "master/catalogue.h"

#include "master/battle_masters.h"
#include "master/config_masters.h"
#include "master/enemy_masters.h"
#include "master/equip_masters.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/missile_masters.h"
#include "master/mission_masters.h"
#include "master/mode_masters.h"
#include "master/reward_masters.h"
#include "master/room_masters.h"
#include "master/run_masters.h"
#include "master/shop_masters.h"
#include "master/skill_masters.h"
#include "master/story_masters.h"
#include "master/summon_masters.h"
#include "master/text_masters.h"
#include "master/world_masters.h"

namespace Korvane {
namespace {

// One constant per record class, filled at compile time and so ready before any start-up code
// runs. makeRow hides the class behind a void pointer, yet the shared_ptr remembers how it was
// made and still destroys a T.
template <class T>
constexpr MasterInfo kMasterInfo = {
    .name = PlainNameOf<T>(),
    .type = &TypeOf<T>,
    .keysAreText = T::KeysAreText,
    .makeRow = []() -> std::shared_ptr<void> { return std::make_shared<T>(); },
};

// Keeps the order of the type arguments: DescribeAll<PetMaster, SpinMaster>() gives two entries,
// PetMaster first.
template <class... Masters>
std::vector<MasterInfo> DescribeAll() {
  return {kMasterInfo<Masters>...};
}

}  // namespace

std::span<const MasterInfo> AllMasters() {
  // The names run in alphabetical order, which makes a missing one easy to spot. Nothing here
  // drops duplicates, so a name listed twice would be described twice.
  static const auto masters = DescribeAll<
      AccountInitialRewardMaster, AchievementMaster, AdmissionTicketMaster, AdventureMaster, AttendanceMaster,
      AttendanceRewardMaster, BanNickNameMaster, BattleExperienceRevenantMaster, BattleExtraWaveMaster,
      BattlePowerMaster, BattleRoomDropRuleMaster, BattleSkillDropRuleMaster, BgmMaster, BingoMaster,
      BingoRewardMaster, BossRoomAfterEventMaster, CharacterVoiceMaster, ConsumableApplyMaster,
      ConsumeItemRandomRewardMaster, CosmeticMaster, DamageReduceMaster, DeathCallMaster, DialogueEventMaster,
      DialogueLocalizeMaster, DurirudeMaster, DurirudeRankingRewardMaster, DurirudeRoomMaster, EnemyMaster,
      EnemyReinforceMaster, EnemySpecialSkillMaster, EnemySummonMaster, EquipLevelMaster,
      EquipLevelResetCostMaster, EquipMaster, EquipSkillMaster, EquipWeaponChargeMaster, EquipWeaponMaster,
      EventBattleContentsMaster, EventCollectMaster, EventMaster, EventMissionMaster, EventStoryMaster,
      GachaControlMasterRev, GachaCorrectionMaster, GachaGroupGradeMaster, GachaMasterRev,
      GachaPickUpInfoMaster, GachaRewardMaster, GachaRewardMasterRev, GameOverTextMaster,
      GimmickDamageTableMaster, GlobalConfigMaster, GloomriftClearRewardMaster, GloomriftRoomMaster,
      GloomriftSkillGroupSoulLevelMaster, GuideMissionMaster, GuideTipMaster, HeroAttackRateMaster,
      HeroSkillMaster, HeroSkinMaster, HeroTagSkillMaster, IngameMessageConfigMaster, InterfaceDialogueMaster,
      InvasionRoomMaster, InvasionSkillDropRuleMaster, InvasionSkillMaster, InvasionSoulLevelMaster,
      ItemMaster, LocalizeMaster, MainStoryMaster, MarbleMaster, MarbleRewardMaster, MemoryPieceMaster,
      MissileMaster, MissilePropertyMaster, MissileScriptMaster, MissionClearStackRewardMaster,
      MissionCompleteConditionMaster, MissionMaster, MonsterDamageBonusMaster, PetMaster, PomeranianMaster,
      RevenantAbilityMaster, RevenantEvolutionMaster, RevenantEvoultionMaterialMaster,
      RevenantEvoultionRefundMaster, RevenantLevelTableMaster, RevenantLiberationMaster, RevenantMaster,
      RevenantProfileMaster, RevenantRegularEventMaster, RevenantStoryMaster, RewardMaster, SeasonPassMaster,
      SelectSkillConditionMaster, SelectSkillRelicRoomMaster, SelectSkillRoomClearMaster, ShopGachaInfoMaster,
      ShopIAPInfoMaster, ShopKarmaMaster, ShopPopUpProductInfoMaster, ShopProductBuffMaster,
      ShopProductInfoMaster, ShopTapMenuMaster, SoulLevelMaster, SoundEffectsMaster, SpecialRoomConfigMaster,
      SpinMaster, SpinResultMaster, SpinRewardMaster, StageBattleBackgroundMaster, StageBonusMaster,
      StageEventScriptMaster, StageMaster, StagePenaltyMaster, StatusSkillMaster, StorehouseRoomMaster,
      SweepMaster, TestAccountSettingDataMaster, TimeEffectMaster, TutorialMaster, TutorialRoomMaster,
      UserLevelTableMaster, WorldClearMissionMaster, WorldMaster, ZedizevRoomMaster>();
  // The span doesn't own the entries; it stays good because the vector is static and const.
  return masters;
}

namespace {

// Exists for its side effect: initializing it runs the lambda. Start-up code in other files can't
// count on Describe having been called yet, since the order of initialization between files isn't
// fixed.
[[maybe_unused]] const bool described = [] {
  auto masters = AllMasters();
  MasterInfo::Describe({masters.begin(), masters.end()});
  return true;
}();

}  // namespace

}  // namespace Korvane
