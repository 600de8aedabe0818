#pragma once

#include "battle/driver/battle_break.h"
#include "battle/driver/battle_scene.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/ingame_value.h"
#include "battle/room/battle_camera.h"
#include "common/presenter/scene_presenter_base.h"

namespace Korvane {

// The scene of a battle, loaded anew for every room of a run.
class ScBattlePresenter final : public ScenePresenterBase, public IBattleScene {
  COMPONENT(ScBattlePresenter, ScenePresenterBase)
  SETTINGS((Ptr<Camera>, _worldCamara), (Ptr<Camera>, _uiCamera), (Ptr<Korvane::BattleCamera>, _battleCamera),
           (Ptr<BattleBreakEventHandler>, _battleBreak), (Ptr<BattleUI>, _ui),
           (Ptr<IngameValue>, _ingameValue), (float, CameraSize, 11.0f))
 public:
  using ScenePresenterBase::InitializeAsync;
  // Another room of the run comes behind a loading picture.
  Task<> InitializeAsync(std::shared_ptr<SceneParam> param, Ptr<LoadingRoom> loadingRoom) override;
  Task<> FinishOpenAsync() override;
  Task<> StartGame() override;
  Task<> CloseAsync() override { return Task<>::FromResult(); }
  Task<> CloseSceneBackKey() override;
  Korvane::BattleCamera* BattleCamera() const { return _battleCamera.Get(); }

 protected:
  E_Scene _scene() const override { return E_Scene::ScBattle; }
  void OnDestroyed() override;

 private:
  Task<> StartRoomAsync();

  std::shared_ptr<BattleManager> _battle;
  std::shared_ptr<SceneParam> _sceneParam;
  Ptr<LoadingRoom> _sceneMove;
  bool _isFade = false;  // the room comes out of the dark
};

}  // namespace Korvane
