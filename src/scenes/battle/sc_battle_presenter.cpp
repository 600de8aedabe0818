#include "scenes/battle/sc_battle_presenter.h"

#include "api/battle/battle_use_cases.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_manager.h"
#include "battle/driver/scene_param.h"
#include "battle/party/player_manager.h"
#include "battle/popups/room_popups.h"
#include "battle/rules/battle_util.h"
#include "core/app.h"
#include "data/run/data_world.h"

namespace Korvane {

REGISTER_COMPONENT(ScBattlePresenter);

Task<> ScBattlePresenter::InitializeAsync(std::shared_ptr<SceneParam> param, Ptr<LoadingRoom> loadingRoom) {
  if (App::MainMenu) App::MainMenu->Scene = E_Scene::ScBattle;
  _sceneParam = param;
  _sceneMove = loadingRoom;
  param->DefaultCameraSize = CameraSize;
  if (loadingRoom) _ui->CanvasRoot()->SetActive(false);
  return Task<>::FromResult();
}

Task<> ScBattlePresenter::FinishOpenAsync() {
  co_await ScenePresenterBase::FinishOpenAsync();
  if (!_sceneParam) co_return;  // opened for a look
  if (_sceneParam->DataWorld->WorldType != E_WorldType::Tutorial) {
    if (!co_await Api::Battle::Start::UseCase::ConnectAsync(_sceneParam)) throw Cancelled();
  }
  _battleCamera->Initialize(CameraSize, 50, 8, false);
  _ui->CanvasRoot()->SetActive(true);
  _battle = std::make_shared<BattleManager>();
  co_await _battle->InitializeAsync(
      _sceneParam, {.Util = std::make_shared<BattleUtil>(_worldCamara.Get(), _uiCamera.Get()),
                    .UI = _ui,
                    .Camera = _battleCamera,
                    .Presenter = this});
  if (_sceneMove) {
    co_await _sceneMove->HideAsync();
    _ui->SceneInAnimation();
  }
  if (_battleBreak) _battleBreak->Initialize(BattleBreakUseCase::Load(), *_battle);
  if (_ingameValue) _ingameValue->Host().SetActive(false);
}

Task<> ScBattlePresenter::StartGame() {
  if (!_sceneMove && App::ScreenFader) co_await App::ScreenFader->FadeOut(0.15f);
  co_await _battle->StartAsync();
  co_await _battle->LastProcessAsync();
}

Task<> ScBattlePresenter::CloseSceneBackKey() {
  if (_battle) _battle->CloseSceneBackKey();
  return Task<>::FromResult();
}

void ScBattlePresenter::OnDestroyed() {
  if (_battle && BattleManager::Instance() == _battle.get()) _battle->Clear();
  ScenePresenterBase::OnDestroyed();
}

}  // namespace Korvane
