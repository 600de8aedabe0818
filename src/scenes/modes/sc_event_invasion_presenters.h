#pragma once

#include "scenes/events/event_header_view.h"
#include "scenes/events/event_tabs.h"
#include "scenes/modes/level_views.h"
#include "scenes/ready/battle_departure.h"

namespace Korvane {

class ScEventInvasionMainViewItem final : public BossGroupView {
  COMPONENT(ScEventInvasionMainViewItem, BossGroupView)
  SETTINGS((Ptr<Label>, _stepText))
 public:
  // Steps are numbered from 1.
  void Initialize(const InvasionData& step, int number);
};

class ScEventInvasionMainView final : public Component {
  COMPONENT(ScEventInvasionMainView, Component)
  SETTINGS((Ptr<EventHeaderView>, _header), (Ptr<EventTabs>, _eventTabs),
           (Ptr<ScEventInvasionMainViewItem>, _tempObj))
 public:
  // Called once for a screen.
  Task<> InitializeAsync(Shared<DataEvent> event, EventTerms terms);

  Subject<Shared<InvasionData>> OnClickStage;

 private:
  void UpdateHeader();
};

// The invasion's steps, missions and shop.
class ScEventInvasionMainPresenter final : public ScenePresenter<E_Scene::ScEventInvasionMain> {
  COMPONENT(ScEventInvasionMainPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventInvasionMainView>, _view))
 public:
  Task<> InitializeAsync() override;

 private:
  void EnterStep(Shared<InvasionData> step);

  EventTerms _terms;
};

class ScEventInvasionReadyView final : public ReadyViewBase {
  COMPONENT(ScEventInvasionReadyView, ReadyViewBase)
  SETTINGS((Ptr<Label>, _desc), (Ptr<Label>, _entriesText), (Ptr<UIButton>, _currencyButton))
 public:
  // Called once for a screen. The team may be null.
  void Initialize(const Shared<UserTeamModel>& currentTeam, const InvasionData& invasionData);

 private:
  void ShowTickets();
};

// A step of the invasion before the battle, which is paid with the event's tickets.
class ScEventInvasionReadyPresenter final : public ScenePresenter<E_Scene::ScEventInvasionReady> {
  COMPONENT(ScEventInvasionReadyPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventInvasionReadyView>, _view), (Ptr<UIAnimationEventBridge>, _goChallenge))
 public:
  Task<> InitializeAsync(Shared<InvasionData> selectWorld) override;
};

}  // namespace Korvane
