/*
 * Declares the page of a hero's event in three layers: the presenter resolves the event, the view
 * fills header, portrait and tabs, and the main view holds the links to related events.
 */
#pragma once

#include "master/hero_masters.h"
#include "scenes/events/event_header_view.h"
#include "scenes/events/event_tabs.h"
#include "ui/animation/ui_animation_event_bridge.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {

// The ways to what goes with a hero's event.
class ScEventRevenantRegularMainView final : public Component {
  COMPONENT(ScEventRevenantRegularMainView, Component)
  SETTINGS((Ptr<Button>, _eventStoryButton), (Ptr<Button>, _gachaEventButton),
           (Ptr<Button>, _combineEventButton), (Ptr<Button>, _picupEventButton),  // to the summons
           (Ptr<Label>, _summonEventTime), (Ptr<Label>, _combineEventTime))
 public:
  // Takes the terms of the events running at this moment; the buttons keep those copies.
  void Initialize();
};

class ScEventRevenantRegularView final : public Component {
  COMPONENT(ScEventRevenantRegularView, Component)
  SETTINGS((Ptr<EventHeaderView>, _header), (Ptr<EventTabs>, _tabs),
           (Ptr<ScEventRevenantRegularMainView>, _mainView), (Ptr<Button>, _characterInfoButton),
           (Ptr<Button>, _battleButton), (Ptr<Button>, _pvButton), (Ptr<Object>, _portrait),
           (Ptr<Label>, _heroName))
 public:
  // The arguments are dereferenced without a check, so the presenter calls this only after it has
  // found the event's rows and the hero.
  Task<> InitializeAsync(Shared<UserCharacterModel> hero, Shared<DataEvent> dataEvent,
                         Row<RevenantRegularEventMaster> master);

 private:
  Task<> ShowPortraitAsync(Row<HeroSkinMaster> skin);
};

// An event around one hero, who may be tried in a battle.
class ScEventRevenantRegularPresenter final : public ScenePresenter<E_Scene::ScEventRevenantRegular> {
  COMPONENT(ScEventRevenantRegularPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventRevenantRegularView>, _view), (Ptr<UIAnimationEventBridge>, _goChallenge))
 public:
  // A null event, or one without its master rows, shows the closed header instead of failing.
  Task<> InitializeAsync(Shared<DataEvent> dataEvent) override;

 private:
  // Expects a row that is not null.
  Task<> StartWorldSelect(Row<RevenantRegularEventMaster> event);
};

}  // namespace Korvane
