#pragma once

#include "scenes/modes/sc_tower_select_view.h"

namespace Korvane {

// The floors of the tower in this season, and what the last one has paid.
class ScTowerSelectPresenter final : public ScenePresenter<E_Scene::ScTowerSelect> {
  COMPONENT(ScTowerSelectPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScTowerSelectView>, _view))
 public:
  Task<> InitializeAsync() override;

 protected:
  void OnCameIn() override;

 private:
  Task<> ShowNewsAsync();
  Task<> ShowRankingAsync();

  Shared<UserDurirudeModel> _tower;
};

}  // namespace Korvane
