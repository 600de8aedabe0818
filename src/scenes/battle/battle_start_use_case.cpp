#include "scenes/battle/battle_start_use_case.h"

#include "api/battle/battle_use_cases.h"
#include "battle/driver/battle_break.h"
#include "battle/driver/battle_scene.h"
#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "battle/popups/next_run.h"
#include "battle/popups/popup_battle_result_world_clear_mission.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_manager.h"
#include "common/presenter/scene_presenter_base.h"
#include "common/presenter/scopes.h"
#include "core/analytics/analytics.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/sound/sound_manager.h"
#include "data/equipment/data_equip_weapon.h"
#include "framework/data/config/day_change.h"
#include "master/equip_masters.h"
#include "scenes/events/event_terms.h"
#include "scenes/modes/level_groups.h"
#include "ui/kit/messages.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Korvane {
namespace {

bool IsPassPaid() {
  auto pass = UserSeasonPassUseCase().GetInfo();
  return pass && pass->IsOpenPaidPass;
}

// A hero that the player doesn't hold.
Shared<DataCharacterHero> MakeHero(int hero, int level, int weapon, int weaponLevel) {
  auto data = UserCharacterUseCase().GetDefaultModel(hero, level)->DataCharacter;
  data->SetEquip(std::make_shared<DataEquipWeapon>(EquipWeaponMaster::Get(weapon), EquipMaster::Get(weapon),
                                                   weaponLevel, std::vector<EquipmentOption>()));
  return data;
}

// The lobby begins a new day for those that show what is left of it.
E_Scene ReturnSceneOf(E_Scene scene) {
  using enum E_Scene;
  bool showsDay = scene == ScTowerSelect || scene == ScAbadonReady || scene == ScMaterialReady ||
                  scene == ScEventInvasionMain;
  return showsDay && HasDayChangedSinceLobby() ? ScLobby : scene;
}

Task<> LoadReturnScene(E_Scene scene, int64_t heroUid, const Row<WorldMaster>& played) {
  using enum E_Scene;
  auto load = [](auto request) { return request.WithoutLoadingSign().LoadAsync(); };
  if (scene == ScBattleReady && played)
    return load(SceneRequest<ScBattleReady>(ScGloomriftReady, played, nullptr, E_EquipSlot::Invalid));
  if (auto dungeon = scene == ScAbadonReady ? ZedizevData::LastOpened() : nullptr)
    return load(SceneRequest<ScAbadonReady>(dungeon));
  if (auto dungeon = scene == ScMaterialReady ? MaterialData::LastOpened() : nullptr)
    return load(SceneRequest<ScMaterialReady>(dungeon, MaterialData::ResetTime()));
  return SceneMove::BackFromBattleAsync(scene, heroUid);
}

// The cover goes as soon as the scene is there, for its opening may want to be seen or answered. Throws where
// it doesn't come.
Task<bool> ArriveAsync(E_Scene scene, int64_t heroUid, Row<WorldMaster> played) {
  auto block = HoldInput();
  auto cover = co_await Cover::LoadingAsync();
  Ptr<ISceneBase> left = SceneManager::CurrentScene();
  auto load = LoadReturnScene(scene, heroUid, played);
  block.Release();
  co_await Until([&] { return load.Done() || !left; });
  if (left) co_await load;
  co_await cover.LiftAsync();
  auto* presenter = dynamic_cast<ScenePresenterBase*>(SceneManager::CurrentScene());
  if (App::MainMenu && presenter) App::MainMenu->RestartMenu(true, presenter->EnableCommonMenu());
  co_return true;
}

}  // namespace

Task<> BattleStartUseCase::BattleStartAsync(E_Scene prevScene, int world, WorldType worldType,
                                            std::shared_ptr<UserRecoveryModel>, bool isPractice) {
  // The result of a raid may still stand when the event is over.
  bool isInvasion = worldType == WorldType::Invasion;
  if (isInvasion && EventTerms::OfRunning(EventType::EventBattleContents).RefuseAfterEnd()) co_return;
  auto team = UserTeamUseCase().GetModel(worldType);
  if (!team || !team->Main() || !team->Sub()) co_return co_await Ui::TellAsync("SYSTEM_NOT_TEAM_READY");
  auto run = std::make_shared<SceneParam>();
  BattleBreakUseCase::Delete();  // the server forgets an older run now
  auto layouts = co_await Api::Battle::Ready::UseCase::ConnectAsync(world, isPractice);
  if (!layouts) throw Cancelled();
  run->RoomLayoutPackets = *layouts;
  Analytics::ThinkingDataEventLogger.BattleStart(world, *team);
  co_await run->InitializeAsync(team->Main()->DataCharacter, team->Sub()->DataCharacter, world, IsPassPaid(),
                                prevScene, isPractice);
  BattleBreakUseCase::Create(*run);
  SoundManager::Instance().StopBgm();
  co_await MoveSceneAsync(run);
}

Task<> BattleStartUseCase::MoveSceneAsync(std::shared_ptr<SceneParam> sceneParam) {
  auto block = HoldInput();
  auto cover = co_await Cover::LoadingAsync();
  // A run that is started from a result: the figures of the last one live in a pool that outlasts the scene.
  // After an error at a door that pool is left without a battle.
  if (auto last = BattleManager::Instance())
    last->ClearResources();
  else
    BattleAssetManager::Instance().Clear();
  block.Release();  // a load that fails asks the player
  auto scene = co_await IBattleScene::LoadAsync(sceneParam, nullptr, false);
  if (scene) SceneManager::BattleExit();  // of the last result
  co_await cover.LiftAsync();
  if (scene) scene->StartGame().Forget();  // null where the player was led elsewhere
}

Task<> BattleStartUseCase::TutorialBattleStartAsync() {
  if (BattleManager::IsExist() && BattleManager::Instance()->IsTutorial()) {
    LogError("########## 튜토리얼 시작 했는데 또 들어옴.!!!!!!");
    co_return;
  }
  auto block = HoldInput();
  constexpr int tutorialWorld = 1;
  auto run = std::make_shared<SceneParam>();
  co_await run->InitializeAsync(MakeHero(100111, 37, 101011, 1), MakeHero(100411, 37, 130531, 30),
                                tutorialWorld, IsPassPaid(), E_Scene::ScLobby, false);
  block.Release();
  co_await MoveSceneAsync(run);
}

Task<> BattleStartUseCase::BattleExperienceBattleStartAsync(Row<RevenantRegularEventMaster> event) {
  auto block = HoldInput();
  auto rows = BattleExperienceRevenantMaster::Where<&BattleExperienceRevenantMaster::GroupKey>(
      event->BattleExperienceRevenantTeam);
  if (rows.empty()) {
    LogError("BattleExperienceMaster unavailable:{}", event->BattleExperienceRevenantTeam);
    co_return;
  }
  auto heroOf = [](const BattleExperienceRevenantMaster& row) {
    return MakeHero(row.Revenant, row.Level, row.Weapon, 1);
  };
  auto run = std::make_shared<SceneParam>();
  co_await run->InitializeAsync(heroOf(*rows[0]), rows.size() > 1 ? heroOf(*rows[1]) : nullptr,
                                event->WorldID, IsPassPaid(), E_Scene::ScLobby, false);
  run->TrialEvent = event->Id;
  block.Release();
  co_await MoveSceneAsync(run);
}

Task<> BattleStartUseCase::BattleEndAsync(E_Scene returnScene, int64_t heroUid) {
  auto battle = BattleManager::Instance();
  auto played = battle && battle->DataWorld ? battle->DataWorld->Master : nullptr;
  if (battle) battle->ClearResources();
  // What is left of the battle is no place to stay.
  auto leave = [=] { return ArriveAsync(ReturnSceneOf(returnScene), heroUid, played); };
  if (!co_await RunCalls::RepeatAsync(leave, "SYSTEM_POPUP_GO_TO_TITLE")) SceneMove::ToTitle();
}

Task<> BattleStartUseCase::BackToResultAsync() {
  auto* result = dynamic_cast<PopupBattleResultWorldClearMission*>(SceneManager::PopupResult());
  return result && SceneManager::IsBattleResult() ? result->ReShowAsync() : SceneManager::BackNoRepeatAsync();
}

}  // namespace Korvane
