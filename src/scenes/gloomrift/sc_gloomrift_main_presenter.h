#pragma once

#include "common/navigation/scene_move.h"
#include "common/presenter/scene_presenter_base.h"
#include "scenes/gloomrift/sc_gloomrift_main_view.h"

namespace Korvane {

// The floors of the main mode. The world last looked at counts more than the one it is opened with; without
// either it is the last open one.
class ScGloomriftMainPresenter final : public ScenePresenterBase, public OpenedWith<int> {
  COMPONENT(ScGloomriftMainPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScGloomriftMainView>, _view))
 public:
  using ScenePresenterBase::InitializeAsync;
  Task<> InitializeAsync(int selectWorldId) override;
  Task<> FinishOpenAsync() override;

 protected:
  E_Scene _scene() const override { return E_Scene::ScGloomriftMain; }

 private:
  std::shared_ptr<UserWorldInfoModel> WorldToShow() const;
  void ChangeDifficulty(E_WorldDifficulty difficulty);
  Task<> ClaimStarReward(ScGloomriftMainView::StarReward reward);
  Task<> ShowPopupEvent();

  int _selectWorldId = 0;
};

}  // namespace Korvane
