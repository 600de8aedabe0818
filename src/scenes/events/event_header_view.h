#pragma once

#include "scenes/events/event_terms.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// Leaves the image without a sprite where the picture can't be had.
Task<> ShowEventPictureAsync(Ptr<Image> image, std::string fileName);

// The head of every event's screen: its name, picture and time, the item that it is played with, its help.
class EventHeaderView final : public Component {
  COMPONENT(EventHeaderView, Component)
  SETTINGS((Ptr<Image>, _bg), (Ptr<Label>, _titleText), (Ptr<Label>, _descText),
           (Ptr<Label>, _remainTimeText), (Ptr<UIButton>, _infoButton), (Ptr<UIButton>, _currencyButton),
           (Ptr<Object>, _body))  // all of the screen below its title
 public:
  Task<> InitializeAsync(std::shared_ptr<DataEvent> event);
  // In its place, for an event that doesn't run or can't be played.
  void ShowClosed();
  // Their buttons are hidden until then.
  void ShowHelp(E_GuideType guide);
  void ShowItem(int itemId);

  void UpdateItemCount();
  int ItemCount() const;
  // True without any of the item, when the player is told so by a text that takes its name.
  bool RefuseWithoutItem(std::string key) const;

  // The event has come to its end while the screen is open.
  Subject<> OnEnded;

 private:
  int _itemId = 0;
};

}  // namespace Korvane
