#include "scenes/battle/battle_start_use_case.h"

#include "api/battle/battle_use_cases.h"
#include "battle/driver/battle_break.h"
#include "battle/driver/battle_manager.h"
#include "battle/driver/battle_scene.h"
#include "battle/driver/scene_param.h"
#include "battle/popups/next_run.h"
#include "common/presenter/scene_presenter_base.h"
#include "core/analytics/analytics.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/sound/sound_manager.h"
#include "data/equipment/data_equip_weapon.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/input/input_block_controller.h"
#include "master/equip_masters.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Korvane {
namespace {

bool IsPassPaid() { return UserSeasonPassUseCase().GetInfo()->IsOpenPaidPass; }

// A hero that the player doesn't hold.
std::shared_ptr<DataCharacterHero> MakeHero(int hero, int level, int weapon, int weaponLevel) {
  auto data = UserCharacterUseCase().GetDefaultModel(hero, level)->DataCharacter;
  data->SetEquip(std::make_shared<DataEquipWeapon>(EquipWeaponMaster::Get(weapon), EquipMaster::Get(weapon),
                                                   weaponLevel, std::vector<EquipmentOption>()));
  return data;
}

// The scenes that a battle can lead back to. The lobby stands for all others.
E_Scene ReturnSceneOf(E_Scene scene) {
  bool isNextDay = ServerTime::EnterLobbyTime.Day() != ServerTime::NowDateTime().Day();
  switch (scene) {
    case E_Scene::ScTowerSelect:
      return isNextDay ? E_Scene::ScLobby : scene;
    case E_Scene::ScAbadonReady:
      return E_Scene::ScAbadonMain;
    case E_Scene::ScMaterialReady:
      return E_Scene::ScMaterialMain;
    case E_Scene::ScGloomriftMain:
    case E_Scene::ScCharacter:
    case E_Scene::ScRevenentList:
    case E_Scene::ScBattleReady:
    case E_Scene::ScGacha:
    case E_Scene::ScEventInvasionMain:
      return scene;
    default:
      return E_Scene::ScLobby;
  }
}

}  // namespace

Task<> BattleStartUseCase::BattleStartAsync(E_Scene prevScene, int world, WorldType worldType,
                                            std::shared_ptr<UserRecoveryModel>, bool isPractice) {
  auto team = UserTeamUseCase().GetModel(worldType);
  if (!team || !team->Main()) throw std::logic_error("there is no team for this battle");
  auto run = std::make_shared<SceneParam>();
  auto layouts = co_await Api::Battle::Ready::UseCase::ConnectAsync(world, isPractice);
  if (!layouts) throw Cancelled();
  run->RoomLayoutPackets = *layouts;
  Analytics::ThinkingDataEventLogger.BattleStart(world, *team);
  co_await run->InitializeAsync(team->Main()->DataCharacter,
                                team->Sub() ? team->Sub()->DataCharacter : nullptr, world, IsPassPaid(),
                                prevScene, isPractice);
  BattleBreakUseCase::Create(*run);
  SoundManager::Instance().StopBgm();
  co_await MoveSceneAsync(run);
}

Task<> BattleStartUseCase::MoveSceneAsync(std::shared_ptr<SceneParam> sceneParam) {
  Ptr<LoadingScreenFaderBase> cover = App::LoadingScreenFader;
  if (cover) {
    co_await cover->InitializeAsync();
    co_await cover->FadeIn();
  }
  auto scene = co_await IBattleScene::LoadAsync(sceneParam, nullptr, false);
  if (cover) co_await cover->FadeOut();
  if (scene) scene->StartGame().Forget();
}

Task<> BattleStartUseCase::TutorialBattleStartAsync() {
  if (BattleManager::IsExist() && BattleManager::Instance()->IsTutorial()) {
    LogError("########## 튜토리얼 시작 했는데 또 들어옴.!!!!!!");
    co_return;
  }
  auto block = InputBlockController::BlockWithUsing();
  constexpr int tutorialWorld = 1;
  auto run = std::make_shared<SceneParam>();
  co_await run->InitializeAsync(MakeHero(100111, 37, 101011, 1), MakeHero(100411, 37, 130531, 30),
                                tutorialWorld, IsPassPaid(), E_Scene::ScLobby, false);
  co_await MoveSceneAsync(run);
}

Task<> BattleStartUseCase::BattleExperienceBattleStartAsync(int worldId, int battleExperienceId) {
  auto block = InputBlockController::BlockWithUsing();
  auto rows =
      BattleExperienceRevenantMaster::Where<&BattleExperienceRevenantMaster::GroupKey>(battleExperienceId);
  if (rows.empty()) {
    LogError("BattleExperienceMaster unavailable:{}", battleExperienceId);
    co_return;
  }
  auto heroOf = [](const BattleExperienceRevenantMaster& row) {
    return MakeHero(row.Revenant, row.Level, row.Weapon, 1);
  };
  auto run = std::make_shared<SceneParam>();
  co_await run->InitializeAsync(heroOf(*rows[0]), rows.size() > 1 ? heroOf(*rows[1]) : nullptr, worldId,
                                IsPassPaid(), E_Scene::ScLobby, false);
  co_await MoveSceneAsync(run);
}

Task<> BattleStartUseCase::BattleEndAsync(E_Scene returnScene, int64_t heroUid) {
  Ptr<LoadingScreenFaderBase> cover = App::LoadingScreenFader;
  if (cover) co_await cover->InitializeAsync();
  if (auto battle = BattleManager::Instance()) battle->ClearResources();
  auto scene = ReturnSceneOf(returnScene);
  if (cover) co_await cover->FadeIn();
  co_await SceneMove::BackFromBattleAsync(scene, heroUid);
  if (cover) co_await cover->FadeOut();
  auto* presenter = dynamic_cast<ScenePresenterBase*>(SceneManager::CurrentScene());
  if (App::MainMenu && presenter) App::MainMenu->RestartMenu(true, presenter->EnableCommonMenu());
}

}  // namespace Korvane
