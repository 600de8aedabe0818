#pragma once

#include "common/navigation/game_popups.h"
#include "engine/anim/tween_animation.h"
#include "framework/presentation/popup/popup_base.h"
#include "master/event_masters.h"
#include "ui/icons/character_card_view.h"
#include "ui/icons/equip_icon_view.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// A day of an attendance book with its reward.
class PopupAttendanceItemView : public Component {
  COMPONENT(PopupAttendanceItemView, Component)
  SETTINGS((Ptr<ItemIconView>, _itemIconView), (Ptr<EquipIconView>, _equipIconView),
           (Ptr<CharacterCardView>, _characterCardView), (Ptr<Label>, _day),
           (std::vector<Ptr<TweenAnimation>>, _completeTweens))  // its stamp
 public:
  // True for the day whose stamp is to come now.
  Task<bool> InitializeAsync(int day, bool isOnlyShow, int rewardDay, Reward rewardBase);
  // Stamps it.
  void Show() { StampAsync().Forget(); }

 private:
  void ShowReward(const Reward& reward);
  Task<> StampAsync();
  Ptr<IconViewBase> _currentIconView;
};

// The days of an attendance book. The reward of a new stamp is up to who opens it.
class PopupAttendance : public PopupBase {
  COMPONENT_BASE(PopupAttendance, PopupBase)
  SETTINGS((Ptr<Image>, _bg), (std::vector<Ptr<PopupAttendanceItemView>>, _itemList, 7),
           (Ptr<Label>, _eventName), (Ptr<Label>, _eventDesc), (Ptr<Label>, _eventTimeText),
           (Ptr<Object>, _eventTimeObj))
 protected:
  // Not at all for a book without an event.
  Task<> RunAsync(AttendancePacket attendance, bool isOnlyShow);

 private:
  Task<Ptr<PopupAttendanceItemView>> FillAsync(Row<EventMaster> event, AttendancePacket attendance,
                                               bool isOnlyShow);
  void ShowTime(const EventMaster& event);
};

class PopupAttendance7day final : public PopupAttendance, public IPopupAttendance7day {
  COMPONENT(PopupAttendance7day, PopupAttendance)
 public:
  Task<> ShowAsync(AttendancePacket attendance, bool isOnlyShow) override {
    return RunAsync(std::move(attendance), isOnlyShow);
  }
};

class PopupAttendance14day final : public PopupAttendance, public IPopupAttendance14day {
  COMPONENT(PopupAttendance14day, PopupAttendance)
 public:
  Task<> ShowAsync(AttendancePacket attendance, bool isOnlyShow) override {
    return RunAsync(std::move(attendance), isOnlyShow);
  }
};

}  // namespace Korvane
