/*
 * Sets up the state of a run and moves it into a world. InitializeAsync enters the given world and
 * resets currency, timer, relic shop and continues; EnterWorldAsync by itself replaces the world
 * and its clear missions and leaves the rest as it was.
 */
#include "battle/driver/scene_param.h"

#include "battle/driver/battle_event_collector.h"
#include "battle/driver/battle_log_manager.h"
#include "data/run/data_world.h"
#include "data/run/world_clear_mission.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "master/shop_masters.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {

SceneParam::SceneParam()
    : BattleEventCollector(std::make_shared<Korvane::BattleEventCollector>()),
      BattleLog(std::make_shared<BattleLogManager>()) {}

int SceneParam::GrantedRelicShopRefreshes(bool seasonPassEnabled) {
  int count = GlobalConfigMaster::GetInt("RelicShopRefreshNormalCount", 0);
  auto buffs = ShopProductBuffMaster::GetList();
  // The first enabled row with a count of 1 or more is used, not a sum: a base of 2 and rows of 1
  // and 3 give 3 with the season pass, 2 without.
  auto buff =
      std::ranges::find_if(buffs, [](auto& row) { return row->SoulSkillResetCount >= 1 && row->Enable; });
  if (seasonPassEnabled && buff != buffs.end()) count += (*buff)->SoulSkillResetCount;
  return count;
}

Task<> SceneParam::InitializeAsync(Shared<DataCharacterHero> main, Shared<DataCharacterHero> sub, int world,
                                   bool seasonPassEnabled, E_Scene prevScene, bool isPractice) {
  DataHero = main;
  DataHeroSub = sub;
  co_await EnterWorldAsync(world);
  // StartSoul is read only after EnterWorldAsync has replaced DataWorld and awaited its
  // InitializeAsync.
  Soul = BaseSoul = Point = DataWorld->StartSoul;
  Timer = 0;
  StartTime = ServerTime::Now();
  RelicShopRefreshCount = GrantedRelicShopRefreshes(seasonPassEnabled);
  RelicShopSkillIds.clear();
  RelicShopCount = 0;
  ReturnScene = prevScene;
  ContinueCount = 1;
  IsPractice = isPractice;
}

Task<> SceneParam::EnterWorldAsync(int world) {
  DataWorld = std::make_shared<Korvane::DataWorld>(world);
  auto info = UserWorldInfoUseCase().GetModel(world);
  // Without a record of this world the star list is empty.
  DataWorldClearMission =
      std::make_shared<Korvane::DataWorldClearMission>(world, info ? info->GainStars : std::deque<bool>());
  co_await DataWorld->InitializeAsync();
}

// ContinueCount starts at 1, so after one UseContinue this is false.
bool SceneParam::CanContinue() const {
  return DataWorld->WorldType == E_WorldType::Gloomrift && ContinueCount > 0;
}

}  // namespace Korvane
