/*
 * Shows the days of an attendance book and stamps the one just received. ShowAttendanceAsync picks
 * the popup by the book's size, and ShowAsync then finds the event that describes it. FillAsync
 * fills everything before the popup opens and hands back the day to be stamped, if there is one.
 * That day's animation is started only after the popup has begun to show.
 */
#include "popups/lobby/popup_attendance.h"

#include "common/image/cloud_storage_downloader.h"
#include "master/reward_masters.h"

namespace Korvane {

REGISTER_COMPONENT(PopupAttendanceItemView);
REGISTER_COMPONENT(PopupAttendance7day);
REGISTER_COMPONENT(PopupAttendance14day);

// ── A day ──

// The looks of its icon.
constexpr int dayToCome = 0, seventhDayToCome = 1, dayReceived = 2;

// For a rewardDay of 3, a book that is only shown has days 1 to 3 received. Otherwise days 1 and 2
// are received, and day 3 is the new one, for which this returns true. A reward without an icon
// view gives false, so StampAsync starts with a view to work on.
bool PopupAttendanceItemView::Initialize(int day, bool isOnlyShow, int rewardDay, Reward rewardBase) {
  Ui::Localized(_day, "UI_EVENT_ATTENDANCE_DAYCOUNT", {day});
  _currentIconView = Ui::ShowReward(rewardBase, _itemIconView, _equipIconView, _characterCardView);
  if (!_currentIconView) return false;

  bool isReceived = isOnlyShow ? day <= rewardDay : day < rewardDay;
  // Days 7 and 14 have a look of their own until they are received.
  _currentIconView->SetComplete(isReceived ? dayReceived : day % 7 == 0 ? seventhDayToCome : dayToCome);
  if (isReceived) {
    auto finish = [this](Unit) {
      // Jumps to the end of the animation, so that old stamps are simply there and don't play
      // again.
      for (auto& tween : _completeTweens) tween->Complete();
    };
    EveryFrame().First().Subscribe(finish).AddTo(*this);  // once the tweens are there
  }
  bool isNew = !isOnlyShow && day == rewardDay;
  // Not tappable until StampAsync has finished, which turns it on again.
  if (isNew) _currentIconView->Button()->Button()->interactable = false;
  return isNew;
}

Task<> PopupAttendanceItemView::StampAsync() {
  constexpr double pause = 0.5;
  _currentIconView->SetComplete(dayReceived);
  co_await Delay(pause);
  for (auto& tween : _completeTweens)
    if (tween) tween->Restart();
  co_await Delay(pause);
  // The view may have gone during the pauses, hence the test here and the one for each tween.
  if (_currentIconView) _currentIconView->Button()->Button()->interactable = true;
}

// ── The book ──

void PopupAttendance::ShowTime(const EventMaster& event) {
  bool hasDates = !event.StartDate.empty() && !event.EndDate.empty();
  Ui::Show(_eventTimeObj, hasDates);
  if (hasDates) Ui::EventCountdown(_eventTimeText, ToDateTime(event.EndDate));
}

Task<Ptr<PopupAttendanceItemView>> PopupAttendance::FillAsync(Row<EventMaster> event,
                                                              AttendancePacket attendance, bool isOnlyShow) {
  // Input stays blocked until this returns, the download of the picture included.
  auto block = HoldInput();
  Ui::Localized(_eventName, event->EventNameKey);
  Ui::Localized(_eventDesc, event->EventDescKey);
  ShowTime(*event);
  auto picture = co_await CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("Banner", event->BgImage);
  // Without a picture the background keeps its look. The image itself may have gone during the
  // download.
  if (picture && _bg) {
    _bg->sprite = picture;
    _bg->color = Color::white;
  }

  Ptr<PopupAttendanceItemView> stamped;
  Ui::FillSlots(_itemList, attendance.RewardInfo, [&](PopupAttendanceItemView& view, auto& day, int index) {
    auto reward =
        RewardMasterExtension::ToRewardBase(RewardMaster::First<&RewardMaster::GroupKey>(day.RewardGroupKey));
    if (view.Initialize(index + 1, isOnlyShow, attendance.NowStep, reward)) stamped = view;
  });
  co_return stamped;
}

// The start belongs to the run and the end doesn't. An empty end date means that it doesn't end.
static bool IsRunning(const EventMaster& event) {
  auto now = ServerTime::NowDateTime();
  return ToDateTime(event.StartDate) <= now && (event.EndDate.empty() || now < ToDateTime(event.EndDate));
}

Task<> PopupAttendance::ShowAsync(AttendancePacket attendance, bool isOnlyShow) {
  Row<EventMaster> event;  // of a book that runs again, the run that is on
  for (auto& row : EventMaster::Where<&EventMaster::EventTargetID>(attendance.Id)) {
    bool isBook = row->EventType == EnumName(EventType::EventAttendance) ||
                  row->EventType == EnumName(EventType::DefaultAttendance);
    // The first match is kept unless it isn't running and a later one is. Of an ended, a running
    // and a coming run, the second is chosen; if none is running, the first stays.
    if (isBook && (!event || (!IsRunning(*event) && IsRunning(*row)))) event = row;
  }
  if (!event) co_return;
  auto stamped = co_await FillAsync(event, attendance, isOnlyShow);
  // Awaited only below, since it lasts until the popup closes and the stamp has to play before
  // that.
  auto closed = ShowAndWaitAsync();
  if (stamped) stamped->Show();
  co_await closed;
}

Task<> ShowAttendanceAsync(AttendancePacket book, bool isOnlyShow) {
  // The daily book goes to the larger popup whatever its size; others do from the eighth day on.
  if (book.Id == DailyAttendance || book.RewardInfo.size() > 7)
    return OpenPopupAsync<PopupAttendance14day>(book, isOnlyShow);
  return OpenPopupAsync<PopupAttendance7day>(book, isOnlyShow);
}

}  // namespace Korvane
