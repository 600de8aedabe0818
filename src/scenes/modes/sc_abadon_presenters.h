/*
 * Declares the boss dungeon list and its ready screen, each as a view that fills the labels and a
 * presenter that sets up the scene. The ready view builds on LevelReadyView for the level and its
 * stamina, and adds the entries that an advert can refill.
 */
#pragma once

#include "scenes/modes/level_views.h"
#include "scenes/ready/battle_departure.h"

namespace Korvane {

class ScAbadonMainViewItem final : public BossGroupView {
  COMPONENT(ScAbadonMainViewItem, BossGroupView)
  SETTINGS((Ptr<Label>, _enableCountText))
 public:
  // The tap handler keeps a share of `dungeon`, so the group outlives the call that made it.
  void Initialize(const Shared<ZedizevData>& dungeon);
};

class ScAbadonMainView final : public Component {
  COMPONENT(ScAbadonMainView, Component)
  SETTINGS((Ptr<ScAbadonMainViewItem>, _tempObj), (Ptr<UIButton>, _helpButton))
 public:
  void Initialize();
};

// The list of the boss dungeons.
class ScAbadonMainPresenter final : public ScenePresenter<E_Scene::ScAbadonMain> {
  COMPONENT(ScAbadonMainPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScAbadonMainView>, _view))
 public:
  Task<> InitializeAsync() override;
};

class ScAbadonReadyView final : public LevelReadyView {
  COMPONENT(ScAbadonReadyView, LevelReadyView)
  SETTINGS((Ptr<UIButton>, _startAdsButton), (Ptr<Label>, _startAdsCountText))
 public:
  void UpdateInfo() override;
};

// A boss dungeon before the battle. It takes stamina and one of today's entries.
class ScAbadonReadyPresenter final : public ScenePresenter<E_Scene::ScAbadonReady> {
  COMPONENT(ScAbadonReadyPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScAbadonReadyView>, _view), (Ptr<UIAnimationEventBridge>, _goChallenge))
 public:
  Task<> InitializeAsync(Shared<ZedizevData> selectWorld) override;

 private:
  Task<> ChargeEntryAsync();
  // Leaves for the sweep screen only if the level can be swept and an entry is left.
  void GoToSweep();
};

}  // namespace Korvane
