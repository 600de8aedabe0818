/*
 * Brings up one room of a run and hands it to a BattleManager. InitializeAsync only keeps the run
 * and the loading picture; FinishOpenAsync has the server start the room, sets up the manager and
 * then shows the UI. StartGame comes last, as it needs the _battle made there, and lasts until the
 * manager has done its last process.
 */
#include "scenes/battle/sc_battle_presenter.h"

#include "api/battle/battle_use_cases.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/scene_param.h"
#include "battle/party/player_manager.h"
#include "battle/popups/room_popups.h"
#include "battle/room/battle_manager.h"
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
  // The server knows the rooms neither of the tutorial nor of a trial.
  auto type = _sceneParam->DataWorld->WorldType;
  // Comes before the manager is set up, which so finds a room already done marked as such.
  if (type != E_WorldType::Tutorial && type != E_WorldType::BattleExperience) co_await StartRoomAsync();
  _battleCamera->Initialize(CameraSize, Korvane::BattleCamera::Distance, 8, false);
  _battle = std::make_shared<BattleManager>();
  co_await _battle->InitializeAsync(
      _sceneParam, {.Util = std::make_shared<BattleUtil>(_worldCamara.Get(), _uiCamera.Get()),
                    .UI = _ui,
                    .Camera = _battleCamera,
                    .Presenter = this});
  // Noted before the wait, so that the lines after it don't ask the picture once it is hidden.
  bool comesByDoor = static_cast<bool>(_sceneMove);
  if (comesByDoor) co_await _sceneMove->HideAsync();
  _ui->CanvasRoot()->SetActive(true);
  if (comesByDoor) _ui->SceneInAnimation();
  // Without a picture StartGame has to lift the screen fader itself.
  _isFade = !comesByDoor;
  if (_battleBreak) _battleBreak->Initialize(BattleBreakUseCase::Load(), *_battle);
  if (_ingameValue) _ingameValue->Host().SetActive(false);
}

Task<> ScBattlePresenter::StartRoomAsync() {
  if (!co_await Api::Battle::Start::UseCase::ConnectAsync(_sceneParam))
    throw std::runtime_error("the server has not started the room");
  // Only a run taken up again can stand in a room that is already done; such a room is entered and
  // completed here.
  if (!_sceneParam->IsTakenUp) co_return;
  auto& room = *_sceneParam->DataWorld->CurrentMap->CurrentRoom;
  // Where nobody fights, the player has been once the offer is gone.
  if (room.IsBattleRoom() ? !_sceneParam->IsRoomFought : !_sceneParam->SelectableSkillBoards.empty())
    co_return;
  room.Enter();
  room.Complete();
}

Task<> ScBattlePresenter::StartGame() {
  if (_isFade && App::ScreenFader) co_await App::ScreenFader->FadeOut(0.15f);
  co_await _battle->StartAsync();
  co_await _battle->LastProcessAsync();
}

Task<> ScBattlePresenter::CloseSceneBackKey() {
  if (_battle) _battle->CloseSceneBackKey();
  return Task<>::FromResult();
}

void ScBattlePresenter::OnDestroyed() {
  // By now another manager may be the Instance, and then this scene leaves it alone.
  if (_battle && BattleManager::Instance() == _battle.get()) _battle->Clear();
  ScenePresenterBase::OnDestroyed();
}

}  // namespace Korvane
