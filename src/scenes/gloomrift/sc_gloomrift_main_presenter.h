#pragma once

#include "scenes/gloomrift/sc_gloomrift_main_view.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// The floors of the main mode. The world last looked at counts more than the one it is opened with; without
// either it is the last open one.
class ScGloomriftMainPresenter final : public ScenePresenter<E_Scene::ScGloomriftMain> {
  COMPONENT(ScGloomriftMainPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScGloomriftMainView>, _view))
 public:
  Task<> InitializeAsync(int selectWorldId) override;

 protected:
  void OnCameIn() override { _view->CheckOpenWorldEffect().Forget(); }

 private:
  Shared<UserWorldInfoModel> WorldToShow() const;
  void EnterStage(int worldId);
  void ChangeDifficulty(E_WorldDifficulty difficulty);
  Task<> ClaimStarReward(ScGloomriftMainView::StarReward reward);
  Task<> ShowPopupEvent();

  int _selectWorldId = 0;
};

}  // namespace Korvane
