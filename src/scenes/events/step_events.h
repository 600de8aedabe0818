#pragma once

#include "scenes/events/event_header_view.h"
#include "ui/icons/small_icon_views.h"

// Events that are a chain of missions: around the summons of a hero (pickup) and around his fusion (combine).
namespace Korvane {

class StepEventRow : public Component {
  COMPONENT_BASE(StepEventRow, Component)
  SETTINGS((Ptr<Label>, _textDescription), (Ptr<Label>, _textIndex),
           (Ptr<UITypeSetting>, _typeSetting),  // a look for each MissionStateType
           (Ptr<UIButton>, _rewardButton), (Ptr<RewardIconView>, _reward))  // copied for each reward
 public:
  // Steps are numbered from 1.
  void UpdateData(const MissionModel& step, int number);

 protected:
  virtual void ShowGoal(const DataMission& mission, int number) = 0;
};

class ScEventPickupListViewItem final : public StepEventRow {
  COMPONENT(ScEventPickupListViewItem, StepEventRow)
 protected:
  void ShowGoal(const DataMission& mission, int number) override;
};

class ScEventCombineListViewItem final : public StepEventRow {
  COMPONENT(ScEventCombineListViewItem, StepEventRow)
  SETTINGS((Ptr<Object>, _target), (Ptr<RarityIconView>, _rarityIconView), (Ptr<Label>, _gradeText))
 protected:
  void ShowGoal(const DataMission& mission, int number) override;
};

class StepEventView : public Component {
  COMPONENT_BASE(StepEventView, Component)
  SETTINGS((Ptr<EventHeaderView>, _header), (Ptr<ScrollList>, _listView),
           (Ptr<UIButton>, _moveToSummonsButton))
 public:
  // Reads the missions anew.
  Task<> InitializeAsync(EventType type);
  // Takes a step's row out of the list, until the list is filled again.
  void RemoveMissionItem(int missionId);

 protected:
  virtual void ShowProgress(const EventMissions& steps) {}

 private:
  void ShowSteps();
  void ShowRows();
  Task<> GetReward(int missionId);

  EventTerms _terms;
  EventMissions _steps;
};

class ScEventPickupView final : public StepEventView {
  COMPONENT(ScEventPickupView, StepEventView)
  SETTINGS((Ptr<Label>, _accumText), (Ptr<UITypeSetting>, _accumTypeSetting))  // under way, all reached
 protected:
  void ShowProgress(const EventMissions& steps) override;
};

class ScEventCombineView final : public StepEventView {
  COMPONENT(ScEventCombineView, StepEventView)
};

class ScEventPickupPresenter final : public ScenePresenter<E_Scene::ScEventPickup> {
  COMPONENT(ScEventPickupPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventPickupView>, _view))
 public:
  Task<> InitializeAsync() override;
};

class ScEventCombinePresenter final : public ScenePresenter<E_Scene::ScEventCombine> {
  COMPONENT(ScEventCombinePresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventCombineView>, _view))
 public:
  // The view finds the running event itself.
  Task<> InitializeAsync(Shared<DataEvent>) override;
};

}  // namespace Korvane
