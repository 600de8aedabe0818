#pragma once

#include "data/packets/lobby_packets.h"
#include "engine/anim/tween_animation.h"
#include "master/event_masters.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// A day of an attendance book with its reward.
class PopupAttendanceItemView : public Component {
  COMPONENT(PopupAttendanceItemView, Component)
  SETTINGS((Ptr<ItemIconView>, _itemIconView), (Ptr<EquipIconView>, _equipIconView),
           (Ptr<CharacterCardView>, _characterCardView), (Ptr<Label>, _day),
           (std::vector<Ptr<TweenAnimation>>, _completeTweens))  // its stamp
 public:
  // True for the day whose stamp is to come now.
  bool Initialize(int day, bool isOnlyShow, int rewardDay, Reward rewardBase);
  // Plays the stamp of the day just received.
  void Show() { StampAsync().Forget(); }

 private:
  Task<> StampAsync();
  Ptr<IconViewBase> _currentIconView;
};

// The days of an attendance book. The reward of a new stamp is up to who opens it.
class PopupAttendance : public PopupBase {
  COMPONENT_BASE(PopupAttendance, PopupBase)
  SETTINGS((Ptr<Image>, _bg), (std::vector<Ptr<PopupAttendanceItemView>>, _itemList, 7),
           (Ptr<Label>, _eventName), (Ptr<Label>, _eventDesc), (Ptr<Label>, _eventTimeText),
           (Ptr<Object>, _eventTimeObj))
 public:
  // Unless `isOnlyShow`, the newest day gets its stamp. A book without an event isn't shown.
  Task<> ShowAsync(AttendancePacket attendance, bool isOnlyShow);

 private:
  Task<Ptr<PopupAttendanceItemView>> FillAsync(Row<EventMaster> event, AttendancePacket attendance,
                                               bool isOnlyShow);
  void ShowTime(const EventMaster& event);
};

class PopupAttendance7day final : public PopupAttendance {
  COMPONENT(PopupAttendance7day, PopupAttendance)
};

class PopupAttendance14day final : public PopupAttendance {
  COMPONENT(PopupAttendance14day, PopupAttendance)
};

constexpr int DailyAttendance = 1;  // the book that goes on without an event

// In the one of the two popups that has room for the book.
Task<> ShowAttendanceAsync(AttendancePacket book, bool isOnlyShow);

}  // namespace Korvane
