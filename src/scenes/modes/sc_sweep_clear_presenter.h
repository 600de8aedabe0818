#pragma once

#include "scenes/modes/sc_sweep_clear_view.h"

namespace Korvane {

// Collects a cleared world's rewards without a battle, by two heroes who then rest.
class ScSweepClearPresenter final : public ScenePresenter<E_Scene::ScSweepClear> {
  COMPONENT(ScSweepClearPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScSweepClearView>, _view))
 public:
  Task<> InitializeAsync(E_Scene sceneType, Row<WorldMaster> master) override;

 private:
  bool CountsEntries() const { return _sceneType == E_Scene::ScAbadonReady; }
  Task<bool> CanPayAsync();
  Task<> SweepAsync();
  Task<> ChargeEntryAsync();

  E_Scene _sceneType{};  // the ready screen that it was opened from
  Row<WorldMaster> _worldMaster;
};

}  // namespace Korvane
