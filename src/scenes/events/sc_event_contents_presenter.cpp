/*
 * Lists the events of the hub as rows with banner, countdown and red dot, and leads the player to
 * the one he taps. The presenter hands the header's events to the view, which filters and sorts
 * them, fills a row for each and publishes a tapped event on OnClickEvent; ToEvent then picks the
 * way by event type. The list's place is static, so it outlives the presenter. Rewards from a
 * story are only stored on opening and are used up in FinishOpenAsync.
 */
#include "scenes/events/sc_event_contents_presenter.h"

#include "api/world/world_use_cases.h"
#include "popups/lobby/popup_attendance.h"
#include "scenes/events/event_header_view.h"
#include "ui/utility/remain_timer.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {
namespace {

constexpr int ListedInHub = 1;  // the EventScene of the events that have a row

Task<> ShowBookAsync(int id, bool isOnlyShow) {
  if (auto* book = GameDataManager::Instance().FindAttendance(id))
    co_await ShowAttendanceAsync(*book, isOnlyShow);
}

}  // namespace

REGISTER_COMPONENT(ScEventContentsViewItem);
REGISTER_COMPONENT(ScEventContentsView);
REGISTER_SCENE(ScEventContentsPresenter);

// Not a coroutine: texts, countdown and dot are set by the time it returns, and the task handed
// back covers only the banner.
Task<> ScEventContentsViewItem::InitializeAsync(const DataEvent& dataEvent) {
  auto& master = dataEvent.Master;
  Ui::Localized(_eventTitleText, master ? std::string(master->EventNameKey) : dataEvent.EventNameKey);
  auto end = ToDateTime(dataEvent.EndDate);
  // The time needs a master row with both dates and an end other than NoEnd; otherwise it stays
  // hidden.
  Ui::Show(_eventTimeObj, master && !master->StartDate.empty() && !master->EndDate.empty() && end != NoEnd);
  // dataEvent is only a reference here, so the callback takes a copy of its own.
  Ui::EventCountdown(_eventTimeText, end, [this, dataEvent] { ShowRedDot(dataEvent); });
  ShowRedDot(dataEvent);
  return ShowEventPictureAsync(_eventIcon, dataEvent.BannerImage);
}

// A row without a mark gets one with the next day, or with its next free spin.
void ScEventContentsViewItem::ShowRedDot(const DataEvent& dataEvent) {
  bool isMarked = dataEvent.IsRedDot();
  _eventButton->SetRedDot(isMarked);
  if (isMarked) return;
  auto nextSpin = UserGameSaveData::Instance().SpinEvent.Item1;
  // With the next spin at 15:00 and the server time at 14:30, the timer is set to 15:00. Other
  // events, and a spin whose time has passed, wait for the server's reset.
  bool awaitsSpin = dataEvent.EventType == EventType::Spin && nextSpin > ServerTime::NowDateTime();
  auto& timer = Host().GetOrAdd<RemainTimer>();
  // HasEnded is asked when the timer runs out, so an event that ends before the reset gets no dot.
  auto light = [this, dataEvent] { _eventButton->SetRedDot(!dataEvent.HasEnded()); };
  timer.OnComplete().Subscribe(light).AddTo(*this);
  timer.Set(awaitsSpin ? nextSpin : ServerTime::ServerResetDate());
}

Task<> ScEventContentsView::InitializeAsync(std::vector<Shared<DataEvent>> eventList) {
  std::erase_if(eventList, [](auto& event) { return event->EventScene != ListedInHub; });
  // Stable, so events with the same Index keep the order they came in.
  std::ranges::stable_sort(eventList, {}, [](auto& event) { return event->Index; });
  Ui::Show(_emptyMessage, eventList.empty());
  std::vector<Task<>> banners;
  Ui::FillCopies(_tempViewItem, eventList, [&](ScEventContentsViewItem& row, const auto& event) {
    banners.push_back(row.InitializeAsync(*event));
    OnTap(row._eventButton, this, [this, event] { OnClickEvent.Publish(event); });
  });
  co_await WhenAll(banners);
}

Task<> ScEventContentsPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  OnTap(_view->OnClickEvent, this, &ScEventContentsPresenter::ToEvent);
  co_await _view->InitializeAsync(GetHeaderUserModel()->Events);
  auto& list = _view->_events;  // a layout may do without
  if (!list) co_return;
  // The new rows must be laid out before a scroll position can be applied to them.
  LayoutGroup::RebuildNow(list->content->Host());
  if (!ComesBackTo(E_Scene::ScEventContents)) _lastPlace = 1;
  list->SetVerticalPosition(_lastPlace);
}

Task<> ScEventContentsPresenter::InitializeAsync(std::vector<Reward> rewards) {
  _storyRewards = std::move(rewards);
  co_return;
}

Task<> ScEventContentsPresenter::FinishOpenAsync() {
  co_await ScenePresenterBase::FinishOpenAsync();
  // The exchange empties the field, so the episodes open once per return. An empty list of rewards
  // still opens them, as the optional then holds a value.
  if (auto rewards = std::exchange(_storyRewards, std::nullopt)) ShowEventStoryAsync(*rewards).Forget();
}

Task<> ScEventContentsPresenter::ToEvent(Shared<DataEvent> dataEvent) {
  if (auto& list = _view->_events) _lastPlace = list->VerticalPosition();
  switch (dataEvent->EventType) {
    case EventType::SeasonPass:
      co_return SceneMove::ToSeasonPass();
    case EventType::DefaultAttendance:
      // The daily book has a fixed id, while the book of an event is found by the event's target.
      co_return co_await ShowBookAsync(DailyAttendance, false);
    case EventType::EventAttendance:
      co_return co_await ShowBookAsync(dataEvent->EventTargetId, true);
    case EventType::Bingo:
      co_return SceneMove::ToBingoEvent();
    case EventType::Spin:
      co_return SceneMove::ToSpinEvent();
    case EventType::Marble:
      co_return SceneMove::ToMarbleEvent();
    case EventType::EventStory:
      co_return co_await ShowEventStoryAsync();
    case EventType::EventRevenantGacha:
      co_return SceneMove::ToPickupEvent();
    case EventType::EventRevenantCombine:
      co_return SceneMove::ToCombineEvent(dataEvent);
    case EventType::EventBattleContents:
      // The scene changes only when the call brings a result; otherwise the player stays on the
      // list.
      if (co_await SceneManager::Stay().Wait(Api::World::GetChallengeCount::UseCase::ConnectAsync()))
        SceneMove::ToEventInvasionMain();
      co_return;
    case EventType::RevenantRegular:
      co_return SceneMove::ToEventRevenantRegularMain(dataEvent);
    case EventType::EventCollect:
      co_return SceneMove::ToCollectEvent();
    default:
      co_return;
  }
}

}  // namespace Korvane
