#pragma once

#include "scenes/events/event_terms.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// Leaves the image as it is where the picture can't be had.
Task<> ShowEventPictureAsync(Ptr<Image> image, std::string fileName);

// The head of every event's screen: its name, picture and time, the item that it is played with, its help.
class EventHeaderView final : public Component {
  COMPONENT(EventHeaderView, Component)
  SETTINGS((Ptr<Image>, _bg), (Ptr<Label>, _titleText), (Ptr<Label>, _descText),
           (Ptr<Label>, _remainTimeText), (Ptr<UIButton>, _infoButton), (Ptr<UIButton>, _currencyButton),
           (Ptr<Object>, _body))  // all of the screen below its title
 public:
  // Counts down to the event's end, or to the `end` of its game.
  Task<> InitializeAsync(Shared<DataEvent> event, std::optional<DateTime> end = std::nullopt);
  // Counts down the time that is left, after the end of play, to spend what was won.
  void ShowExchangeTime(DateTime end);
  // Says only that the event has ended: for one that doesn't run or can't be played.
  void ShowClosed();
  // The help button and the item's button are hidden until these are called.
  void ShowHelp(E_GuideType guide);
  void ShowItem(int itemId);

  void UpdateItemCount();
  int ItemCount() const;
  // True where the player has none of the item; a toast with that key and the item's name then tells him.
  bool RefuseWithoutItem(std::string key) const;

  // The event, or the time to spend what was won, has come to its end while the screen is open.
  Subject<> OnEnded;

 private:
  int _itemId = 0;
};

}  // namespace Korvane
