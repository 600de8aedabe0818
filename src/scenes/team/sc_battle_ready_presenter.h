#pragma once

#include "common/navigation/scene_move.h"
#include "common/presenter/scene_presenter_base.h"
#include "scenes/team/sc_battle_ready_model.h"
#include "scenes/team/sc_battle_ready_view.h"
#include "ui/utility/interface_parts.h"

namespace Korvane {

// Where the player arranges a mode's team of two. Each change is stored at once; the server hears of them
// when he leaves or goes into battle.
class ScBattleReadyPresenter final
    : public ScenePresenterBase,
      public OpenedWith<E_Scene, Row<WorldMaster>, std::shared_ptr<UserCharacterModel>, E_EquipSlot> {
  COMPONENT(ScBattleReadyPresenter, ScenePresenterBase)
  SETTINGS((Ptr<UIAnimationEventBridge>, _goChallenge), (Ptr<ScBattleReadyView_New>, _view_),
           (Ptr<UIAnimationEventBridge>, _newViewEventBridge))  // "PresetClose": the panel has closed
 public:
  using HeroPtr = std::shared_ptr<UserCharacterModel>;
  using ScenePresenterBase::InitializeAsync;
  Task<> InitializeAsync(E_Scene sceneType, Row<WorldMaster> world, HeroPtr, E_EquipSlot) override;
  Task<> StartSceneOutLoadAsync() override;

 protected:
  E_Scene _scene() const override { return E_Scene::ScBattleReady; }

 private:
  void ListenToView();
  Task<> BackAsync();
  Task<> StartAsync();
  Task<> SavePresetAsync();
  void AutoTeam();
  void SelectHero(HeroPtr hero);
  // Ends when the panel has closed.
  Task<> ClosePanelAsync();
  // After the team has changed.
  Task<> StoreTeamAsync();
  // Nothing for a team that isn't complete, or hasn't changed. False when the server didn't answer.
  Task<bool> SendTeamAsync();

  E_Scene _sceneType{};
  Row<WorldMaster> _sceneMaster;
  std::optional<ScBattleReadyModel> _model;
  std::shared_ptr<UserDataModel> _user;
  HeroPtr _currentSelect;  // touched last in the list
  bool _isChangeTeam = false;
};

}  // namespace Korvane
