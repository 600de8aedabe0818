#pragma once

#include "scenes/scene_kit.h"
#include "userdata/seasons/user_season_model.h"

namespace Korvane {

// A mode in the menu, which is locked until some world is cleared.
class BattleContentsEntry final : public Component {
  COMPONENT(BattleContentsEntry, Component)
  SETTINGS((Ptr<UIButton>, _button), (Ptr<Label>, _caption))
 public:
  // `gateKey` names the setting with that world. True for an open mode.
  bool Initialize(std::string_view gateKey, std::string_view lockedKey);
  void UpdateBadge(WorldType mode);
};

class ScBattleContentsView final : public Component {
  COMPONENT(ScBattleContentsView, Component)
  SETTINGS((Ptr<BattleContentsEntry>, _durirude), (Ptr<BattleContentsEntry>, _subWorld),
           (Ptr<BattleContentsEntry>, _abadon))
 public:
  // Once. Only open modes pass their taps on.
  void Initialize();
  void ShowSeason(const UserSeasonModel& season);
  void UpdateBadges();

  Subject<> OnClickDurirude, OnClickSubWorld, OnClickAbadon;
};

// The menu of the side modes.
class ScBattleContentsPresenter final : public ScenePresenter<E_Scene::ScBattleContents> {
  COMPONENT(ScBattleContentsPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScBattleContentsView>, _view))
 public:
  Task<> InitializeAsync() override;

 protected:
  void OnCameIn() override;

 private:
  Task<> ReadSeasonAsync();
  void EnterTower();
};

}  // namespace Korvane
