#pragma once

#include "scenes/events/event_terms.h"
#include "scenes/scene_kit.h"

namespace Korvane {

class ScEventContentsViewItem final : public Component {
  COMPONENT(ScEventContentsViewItem, Component)
  SETTINGS((Ptr<Image>, _eventIcon), (Ptr<Label>, _eventTitleText), (Ptr<Label>, _eventTimeText),
           (Ptr<Object>, _eventTimeObj), (Ptr<UIButton>, _eventButton))
 public:
  // Ends when the row's banner has loaded.
  Task<> InitializeAsync(const DataEvent& dataEvent);

 private:
  void ShowRedDot(const DataEvent& dataEvent);
};

class ScEventContentsView final : public Component {
  COMPONENT(ScEventContentsView, Component)
  SETTINGS((Ptr<ScEventContentsViewItem>, _tempViewItem),  // copied for each event
           (Ptr<ScrollView>, _events), (Ptr<Object>, _emptyMessage))
 public:
  Task<> InitializeAsync(std::vector<Shared<DataEvent>> eventList);

  Subject<Shared<DataEvent>> OnClickEvent;
};

// The hub: a banner for each running event, which leads to it.
class ScEventContentsPresenter final : public ScenePresenter<E_Scene::ScEventContents> {
  COMPONENT(ScEventContentsPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventContentsView>, _view))
 public:
  Task<> InitializeAsync() override;
  // After an event's story, with what it has paid: the list of episodes opens again.
  Task<> InitializeAsync(std::vector<Reward> rewards) override;
  Task<> FinishOpenAsync() override;

 private:
  Task<> ToEvent(Shared<DataEvent> dataEvent);

  std::optional<std::vector<Reward>> _storyRewards;  // nothing unless the player comes from a story
  inline static float _lastPlace = 1;                // of the list, as an event was last chosen
};

}  // namespace Korvane
