/*
 * Declares the material dungeon list and its ready screen. The list's items are given in `_items`,
 * each set to its own material type, rather than copied from a template. The chosen dungeon
 * travels to the ready screen together with the reset time, which limits how long that screen may
 * stay open.
 */
#pragma once

#include "scenes/modes/level_views.h"
#include "scenes/ready/battle_departure.h"

namespace Korvane {

class ScMaterialMainViewItem final : public Component {
  COMPONENT(ScMaterialMainViewItem, Component)
  SETTINGS((MaterialType, _materialType), (Ptr<Button>, _button))
 public:
  // Only wires the tap; the dungeon isn't looked up until then.
  void Initialize();
};

class ScMaterialMainView final : public Component {
  COMPONENT(ScMaterialMainView, Component)
  SETTINGS((std::vector<Ptr<ScMaterialMainViewItem>>, _items), (Ptr<UIButton>, _helpButton),
           (Ptr<Label>, _resetTimeText))
 public:
  void Initialize();

 private:
  // Starts the countdown whose end calls ResetAsync, which calls this again, so the pair carries
  // the list from day to day.
  void ShowResetTime();
  // Reads the new day's entries.
  Task<> ResetAsync();
};

// The list of the material dungeons.
class ScMaterialMainPresenter final : public ScenePresenter<E_Scene::ScMaterialMain> {
  COMPONENT(ScMaterialMainPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScMaterialMainView>, _view))
 public:
  Task<> InitializeAsync() override;
};

class ScMaterialReadyView final : public LevelReadyView {
  COMPONENT(ScMaterialReadyView, LevelReadyView)
  SETTINGS((Ptr<Label>, _warningText), (Ptr<Label>, _resetTimeText), (Ptr<UIButton>, _quickSweepButton))
 public:
  void UpdateInfo() override;
};

// A material dungeon before the battle. Its daily entries are sweeps that need no heroes.
class ScMaterialReadyPresenter final : public ScenePresenter<E_Scene::ScMaterialReady> {
  COMPONENT(ScMaterialReadyPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScMaterialReadyView>, _view), (Ptr<UIAnimationEventBridge>, _goChallenge))
 public:
  Task<> InitializeAsync(Shared<MaterialData> selectWorld, DateTime resetTime) override;

 protected:
  void OnCameIn() override;

 private:
  // Asks the player before paying, and updates the view before the rewards are shown.
  Task<> SweepQuicklyAsync();
};

}  // namespace Korvane
