#pragma once

#include "battle/hud/room_way.h"
#include "engine/ui/slider.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "ui/kit/parts.h"

// Where the run stands.
namespace Korvane {

class DataWorld;

// "75:05": minutes and seconds.
std::string ClockText(float seconds);

// One room of the strip.
class StageProcessViewItem : public Component {
  COMPONENT(StageProcessViewItem, Component)
  SETTINGS((Ptr<Label>, _index), (Ptr<UITypeSetting>, _uiTypeSetting),  // ordinary, special, a boss's
           (Ptr<Object>, _current))
 public:
  void Initialize(int index, bool isCurrentRoom, E_RoomType roomType);
};

// The rooms around the player's.
class StageProcessView : public Component {
  COMPONENT(StageProcessView, Component)
  SETTINGS((Ptr<Label>, _room), (std::vector<Ptr<StageProcessViewItem>>, _viewItems, 5))
 public:
  void Initialize(const DataWorld& dataWorld, const RoomWay& way);
};

// The tower's points and time.
class StageDurirudeView : public Component {
  COMPONENT(StageDurirudeView, Component)
  SETTINGS((Ptr<Label>, _point), (Ptr<Label>, _timer),
           (Ptr<UITypeSetting>, _uiTypeSetting))  // in a battle: 1
 public:
  void Initialize(int point, bool isInBattle);

 private:
  void ShowPoint(int point);
  void ShowTimer(float seconds);
  int _shownSecond = -1;
};

// What a cleared room of the tower brings.
class StageDurirudeGetPoint : public Component {
  COMPONENT(StageDurirudeGetPoint, Component)
  SETTINGS((Ptr<AnimationClipPlayer>, _animation), (Ptr<Label>, _point))
 public:
  Task<> PlayAsync(int point);
};

// What clears the room, and the time that is left for it.
class StageSubWorldView : public Component {
  COMPONENT(StageSubWorldView, Component)
  SETTINGS((Ptr<Object>, _timeRoot), (Ptr<Label>, _time), (Ptr<Label>, _target),
           (Ptr<UITypeSetting>, _uiTypeSetting))  // with a time: 1
 public:
  void Initialize(bool enableTimer);
  void Set(float time, std::string target);
};

// A lesson, with how much of it is done.
class StageTutorialView : public Component {
  COMPONENT(StageTutorialView, Component)
  SETTINGS((Ptr<Label>, _title), (Ptr<Label>, _description), (Ptr<Slider>, _slider),
           (Ptr<Label>, _sliderText))
 public:
  void Initialize(const std::string& title, const std::string& description);
  void SetSlider(int currentCount, int maxCount);
  void ShowSlider() { Ui::Show(_slider); }
  void HideSlider() { Ui::Hide(_slider); }
};

}  // namespace Korvane
