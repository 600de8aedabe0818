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

  std::shared_ptr<UserDurirudeModel> _tower;
  // Of last season: credited, and still to be shown, if need be on the next visit.
  inline static std::vector<Reward> _cumulativeRewards, _bestRewards;
};

}  // namespace Korvane
