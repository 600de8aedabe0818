#pragma once

#include "common/navigation/scene_move.h"
#include "common/presenter/scene_presenter_base.h"
#include "scenes/gloomrift/sc_gloomrift_ready_view.h"
#include "ui/utility/interface_parts.h"

namespace Korvane {

// The last look at a world before the battle.
class ScGloomriftReadyPresenter final : public ScenePresenterBase, public OpenedWith<int> {
  COMPONENT(ScGloomriftReadyPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScGloomriftReadyView>, _view), (Ptr<UIAnimationEventBridge>, _goChallenge))
 public:
  using ScenePresenterBase::InitializeAsync;
  Task<> InitializeAsync(int selectWorldId) override;

 protected:
  E_Scene _scene() const override { return E_Scene::ScGloomriftReady; }

 private:
  Task<> StartAsync(Row<WorldMaster> world);

  std::shared_ptr<UserDataModel> _user;
  std::shared_ptr<UserTeamModel> _team;  // null before there is one
};

}  // namespace Korvane
