#pragma once

#include "scenes/scene_kit.h"
#include "scenes/team/sc_battle_ready_model.h"
#include "scenes/team/sc_battle_ready_view.h"
#include "ui/animation/ui_animation_event_bridge.h"

namespace Korvane {

// Where the player arranges a mode's team of two. The server hears of each change that leaves it whole.
class ScBattleReadyPresenter final : public ScenePresenter<E_Scene::ScBattleReady> {
  COMPONENT(ScBattleReadyPresenter, ScenePresenterBase)
  SETTINGS((Ptr<UIAnimationEventBridge>, _goChallenge), (Ptr<ScBattleReadyView_New>, _view_),
           (Ptr<UIAnimationEventBridge>, _newViewEventBridge))  // "PresetClose": the panel has closed
 public:
  using HeroPtr = Shared<UserCharacterModel>;
  Task<> InitializeAsync(E_Scene sceneType, Row<WorldMaster> world, HeroPtr, E_EquipSlot) override;
  Task<> StartSceneOutLoadAsync() override;

 private:
  void ListenToView();
  Task<> EditAsync();
  Task<> BackAsync();
  Task<> StartAsync();
  Task<> SavePresetAsync();
  Task<> AutoTeam();
  void SelectHero(HeroPtr hero);
  // Ends when the panel has closed.
  Task<> ClosePanelAsync();
  // After the team has changed.
  Task<> StoreTeamAsync();
  // Nothing for a team that isn't complete, hasn't changed, or is being sent: a lost reply may lead away.
  Task<> SendTeamAsync();
  // The same once. Where it fails, or the team lacks a hero, the team is the server's again, so that nothing
  // keeps the player here. False where it fails.
  Task<bool> SettleTeamAsync();

  E_Scene _sceneType{};
  Row<WorldMaster> _sceneMaster;
  std::optional<ScBattleReadyModel> _model;
  UserTeamModel _sentTeam;  // as the server has it
  HeroPtr _currentSelect;   // touched last in the list
  bool _isChangeTeam = false;
  bool _isSendingTeam = false;
};

}  // namespace Korvane
