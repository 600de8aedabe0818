#include "popups/lobby/popup_attendance.h"

#include "common/image/cloud_storage_downloader.h"
#include "common/localization/localize.h"
#include "common/localization/remaining_time.h"
#include "data/rewards/reward_extension.h"
#include "engine/core/loop.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/input/input_block_controller.h"
#include "master/event_masters.h"
#include "master/reward_masters.h"
#include "userdata/heroes/hero_rewards.h"

namespace Korvane {

REGISTER_COMPONENT(PopupAttendanceItemView);
REGISTER_COMPONENT(PopupAttendance7day);
REGISTER_COMPONENT(PopupAttendance14day);

// ── A day ──

void PopupAttendanceItemView::ShowReward(const Reward& reward) {
  if (!reward) return;
  if (reward->Type == RewardType::Revenant) {
    _characterCardView->Initialize(reward);
    _characterCardView->SetEnable(false);
    _characterCardView->OnClickCharacter()
        .Subscribe([](Ptr<CharacterCardView> card) {
          OpenPopupAsync<IPopupRevenantInfo>(card->CharacterModel).Forget();
        })
        .AddTo(*this);
    _currentIconView = _characterCardView;
  } else if (reward->Type == RewardType::Equipment) {
    _equipIconView->Initialize(reward);
    _equipIconView->OnClickEquip()
        .Subscribe(
            [](std::shared_ptr<DataEquip> equip) { OpenPopupAsync<IPopupEquipDetail>(equip).Forget(); })
        .AddTo(*this);
    _currentIconView = _equipIconView;
  } else {
    _itemIconView->Initialize(reward);
    _itemIconView->OnClick()
        .Subscribe([reward] { OpenPopupAsync<IPopupItemInfo>(reward).Forget(); })
        .AddTo(*this);
    _currentIconView = _itemIconView;
  }
  _currentIconView->Host().SetActive(true);
}

Task<bool> PopupAttendanceItemView::InitializeAsync(int day, bool isOnlyShow, int rewardDay,
                                                    Reward rewardBase) {
  constexpr int notYet = 0, notYetSeventh = 1, received = 2;
  for (auto* view :
       std::initializer_list<Component*>{_itemIconView.Get(), _equipIconView.Get(), _characterCardView.Get()})
    if (view) view->Host().SetActive(false);
  _day->text = Localize::Get("UI_EVENT_ATTENDANCE_DAYCOUNT", {day});
  ShowReward(rewardBase);
  if (!_currentIconView) co_return false;

  bool isReceived = isOnlyShow ? day <= rewardDay : day < rewardDay;
  _currentIconView->SetComplete(isReceived ? received : day % 7 == 0 ? notYetSeventh : notYet);
  if (isReceived) {
    auto finish = [this](Unit) {
      for (auto& tween : _completeTweens) tween->Complete();
    };
    EveryFrame().First().Subscribe(finish).AddTo(*this);  // once the tweens are there
  }
  bool isNew = !isOnlyShow && day == rewardDay;
  if (isNew) _currentIconView->Button()->Button()->interactable = false;
  co_return isNew;
}

Task<> PopupAttendanceItemView::StampAsync() {
  constexpr double pause = 0.5;
  _currentIconView->SetComplete(2);
  co_await Delay(pause);
  for (auto& tween : _completeTweens)
    if (tween) tween->Restart();
  co_await Delay(pause);
  if (_currentIconView) _currentIconView->Button()->Button()->interactable = true;
}

// ── The book ──

void PopupAttendance::ShowTime(const EventMaster& event) {
  bool hasDates = !event.StartDate.empty() && !event.EndDate.empty();
  _eventTimeObj->SetActive(hasDates);
  if (!hasDates) return;
  auto left = ToDateTime(event.EndDate) - ServerTime::NowDateTime();
  auto time = ToRemainingTimeString(left, {.Second = false});
  _eventTimeText->text = left > TimeSpan() ? Localize::Get("UI_EVENT_TIMER_DESC") + " " +
                                                 Localize::Get("UI_EVENT_TIMER_NUMBER", {time})
                                           : Localize::Get("UI_EVENT_TIMER_CLOSE");
}

Task<Ptr<PopupAttendanceItemView>> PopupAttendance::FillAsync(Row<EventMaster> event,
                                                              AttendancePacket attendance, bool isOnlyShow) {
  auto block = InputBlockController::BlockWithUsing();
  _eventName->text = Localize::Get(event->EventNameKey);
  _eventDesc->text = Localize::Get(event->EventDescKey);
  ShowTime(*event);
  auto picture = co_await CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("Banner", event->BgImage);
  if (picture && _bg) _bg->sprite = picture;

  Ptr<PopupAttendanceItemView> stamped;
  for (size_t i = 0; i < _itemList.size(); ++i) {
    auto& view = _itemList[i];
    view->Host().SetActive(i < attendance.RewardInfo.size());
    if (i >= attendance.RewardInfo.size()) continue;
    auto row = RewardMaster::First<&RewardMaster::GroupKey>(attendance.RewardInfo[i].RewardGroupKey);
    auto reward = row ? RewardMasterExtension::ToRewardBase(row) : nullptr;
    if (co_await view->InitializeAsync(static_cast<int>(i) + 1, isOnlyShow, attendance.NowStep, reward))
      stamped = view;
  }
  co_return stamped;
}

Task<> PopupAttendance::RunAsync(AttendancePacket attendance, bool isOnlyShow) {
  Row<EventMaster> event;
  for (auto& row : EventMaster::Where<&EventMaster::EventTargetID>(attendance.Id)) {
    if (!event && (row->EventType == EnumName(EventType::EventAttendance) ||
                   row->EventType == EnumName(EventType::DefaultAttendance)))
      event = row;
  }
  if (!event) co_return co_await HideAsync();
  auto stamped = co_await FillAsync(event, attendance, isOnlyShow);
  Show(true);
  if (stamped) stamped->Show();
  co_await WaitInputAsync();
  co_await HideAsync();
}

}  // namespace Korvane
