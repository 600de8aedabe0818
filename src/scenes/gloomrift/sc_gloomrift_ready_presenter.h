#pragma once

#include "scenes/gloomrift/sc_gloomrift_ready_view.h"
#include "scenes/ready/battle_departure.h"

namespace Korvane {

// The last look at a world before the battle. Opened with 0 it shows the one that was looked at last, as the
// player finds it when he comes back from his team.
class ScGloomriftReadyPresenter final : public ScenePresenter<E_Scene::ScGloomriftReady> {
  COMPONENT(ScGloomriftReadyPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScGloomriftReadyView>, _view), (Ptr<UIAnimationEventBridge>, _goChallenge))
 public:
  Task<> InitializeAsync(int selectWorldId) override;
  Task<> StartSceneOutLoadAsync() override;

 private:
  Task<> StartAsync();

  static inline int _lastWorldId = 0;
  Shared<UserTeamModel> _team;  // null before there is one
};

}  // namespace Korvane
