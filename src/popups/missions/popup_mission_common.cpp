/*
 * Runs the mission popup with its daily, weekly and achievement tabs. ShowAsync reads the karma
 * shop's next change, binds the tabs and buttons, waits until the popup closes and returns the
 * scene to go to. Claims go through MissionRewardPopupUseCase, and UpdateList then redraws the
 * current tab from the local mission data. As most actions wait on the server or on another popup,
 * the components may be gone when they resume, which is why _toggle is tested before the list is
 * drawn.
 */
#include "popups/missions/popup_mission_common.h"

#include "api/karma/karma_use_cases.h"
#include "api/mission/mission_use_cases.h"
#include "common/missions/mission_manager.h"
#include "core/badges/game_red_dot_manager.h"
#include "popups/help/popup_help.h"
#include "popups/missions/mission_reward_popup_use_case.h"
#include "popups/shop/popup_karma_shop.h"

namespace Korvane {

REGISTER_COMPONENT(PopupMissionCommon);

namespace {

// Badge keys join kind and repeat type, as in "Mission_Daily" for missions or "Reward_Daily" for
// the boxes.
bool HasMissionBadge(std::string_view kind, E_MissionRepeatType repeat) {
  return GameRedDotManager::Instance().Has(E_AlertType::Mission,
                                           fmt::format("{}_{}", kind, EnumName(repeat)));
}

std::string WeeklyResetNotice() {
  auto day =
      Localize::Get(fmt::format("SYSTEM_DAY_OF_WEEK_{}", GlobalConfigMaster::GetInt("WorldResetDay", 0)));
  std::string time = GlobalConfigMaster::GetString(E_GlobalConfig::WorldResetTime, "");
  // Keeps the hour alone: "04:00" gives "04". Without a colon, find returns npos and the whole
  // text stays.
  return Localize::Get("UI_MISSION_WEEKLY_MISSION_RESET_NOTICE", {day, time.substr(0, time.find(':'))});
}

}  // namespace

Task<E_Scene> PopupMissionCommon::ShowAsync(std::shared_ptr<UserDataModel> userDataModel) {
  _user = std::move(userDataModel);
  auto shop = co_await Api::Karma::Info::UseCase::ConnectAsync();
  // Without the shop data the popup isn't shown at all, and the caller gets no scene.
  if (!shop) co_return E_Scene::Invalid;
  _karmaChange = shop->NextChange;

  // Needs _karmaChange, set just above. The direct call fills in the times without waiting for the
  // timer below.
  ShowTimes();
  Interval(1, Clock::Unscaled).Subscribe([this] { ShowTimes(); }).AddTo(*this);
  Ui::Text(_remainingWeeklyTime, WeeklyResetNotice());
  BindTabs();
  OnTap(_getAllButton, this, &PopupMissionCommon::GetAllRewards);
  OnTap(_karma, this, &PopupMissionCommon::OpenKarmaShop);
  OnTap(_infoButton, this, [] { return OpenPopupAsync<PopupHelpCommon>(E_GuideType::Mission); });
  co_await ShowAndWaitAsync();
  co_return _target;
}

void PopupMissionCommon::BindTabs() {
  // The toggle's index selects from this list and from _pages alike, so the order must be the same
  // in all three.
  _tabs = {{MissionType::Mission, E_MissionRepeatType::Daily, _dailyListView, _dailyMissionRewardView},
           {MissionType::Mission, E_MissionRepeatType::Weekly, _weeklyListView, _weeklyMissionRewardView},
           {MissionType::Achievement, E_MissionRepeatType::Achievement, _achievementListView, {}}};
  for (auto& tab : _tabs) {
    OnTap(tab.list->OnClickReward, this, &PopupMissionCommon::GetReward);
    OnTap(tab.list->OnClickMoveTo, this, &PopupMissionCommon::MoveTo);
    if (tab.track) OnTap(tab.track->OnClick, this, &PopupMissionCommon::GetBoxReward);
  }
  Ui::Tabs(_toggle, 0, [this](int tab) {
    Ui::ShowOnly(_pages, tab);
    UpdateList();
  });
}

void PopupMissionCommon::ShowTimes() {
  // A change that is already past counts as zero, not as a negative time. Minutes are asked for
  // only when less than a full day is left.
  auto untilChange = std::max(_karmaChange - ServerTime::NowDateTime(), TimeSpan());
  Ui::Text(_remainingChangeKarma,
           ToRemainingTimeString(untilChange, {.Minute = untilChange.Days() == 0, .Second = false}, 4));
  auto untilReset = MissionManager::GetRemainingTime();
  Ui::Localized(_remainingDailyTime, "UI_MISSION_DAILY_MISSION_RESET_TIME",
                {fmt::format("{:02}:{:02}", untilReset.Hours(), untilReset.Minutes())});
}

std::vector<int> PopupMissionCommon::ClaimableIds() const {
  return MissionUseCase().GetRewardMissionList(CurrentTab().type, _toggle->ToggleIndex());
}

void PopupMissionCommon::UpdateList() {
  if (!_toggle) return;  // an offer or a link has led to another scene
  auto& tab = CurrentTab();
  // The toggle's index doubles as the target id: 0 asks for the daily missions, 1 for the weekly
  // ones.
  tab.list->Initialize(MissionUseCase().GetAllWithMissionType(tab.type, _toggle->ToggleIndex()));
  if (tab.track) tab.track->Initialize(tab.repeat, _toggle->ToggleIndex());
  _getAllButton->SetButtonType(ClaimableIds().empty() ? E_ButtonType::Disable : E_ButtonType::Enable);
  Ui::Text(_currentKarma, _user->Karma);
  SetRedDot();
}

void PopupMissionCommon::SetRedDot() {
  // A tab's dot stands for missions or boxes to claim. The button's dot looks at missions alone,
  // since GetAllRewards claims no boxes.
  for (int index = 0; auto& tab : _tabs)
    _toggle->SetRedDot(index++,
                       HasMissionBadge("Mission", tab.repeat) || HasMissionBadge("Reward", tab.repeat));
  _getAllButton->SetRedDot(HasMissionBadge("Mission", CurrentTab().repeat));
}

Task<> PopupMissionCommon::GetReward(MissionListViewData mission) {
  co_await MissionRewardPopupUseCase::ShowPopupAsync(mission.missionType, {mission.missionId},
                                                     [this] { UpdateList(); });
  // The claim has read just the claimed mission's own type anew, so achievements and guide
  // missions are fetched here before the list is drawn again.
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Achievement);
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Guide);
  UpdateList();
}

Task<> PopupMissionCommon::GetAllRewards() {
  auto ids = ClaimableIds();
  // The ids are collected afresh on the tap, and with none the server isn't called.
  if (ids.empty()) co_return Ui::ToastUsedUp("TOASTMSG_COMMON_NO_AVAILABLE_REWARD");
  co_await MissionRewardPopupUseCase::ShowPopupAsync(CurrentTab().type, ids, [this] { UpdateList(); });
}

Task<> PopupMissionCommon::GetBoxReward(uint8_t step) {
  // This overload takes no `fill`, so the boxes and karma are redrawn here once the rewards have
  // been seen.
  co_await MissionRewardPopupUseCase::ShowPopupAsync(CurrentTab().repeat, step, _user);
  UpdateList();
}

Task<> PopupMissionCommon::MoveTo(MissionListViewData mission) {
  if (mission.moveToTarget != E_Scene::Invalid) {
    // A scene goes before a popup if the mission names both. The target must be stored before
    // closing, because ShowAsync returns it once its wait ends. The branch below leaves out this
    // popup's own name, so that it doesn't open itself on top.
    _target = mission.moveToTarget;
    Close(Confirmed);
  } else if (!mission.popupToTarget.empty() && mission.popupToTarget != IPopupMissionCommon::Name) {
    co_await ShowPopupAsync(mission.popupToTarget);
    co_await ReadAnewAsync();
  }
}

// What was done in another popup may have finished a mission, and a new level an achievement.
Task<> PopupMissionCommon::ReadAnewAsync() {
  if (!_toggle) co_return;
  // The list is drawn twice: at once from local data, then again when both reads have ended.
  UpdateList();  // the karma that was spent is known already
  co_await Api::Mission::Info::UseCase::ConnectAsync();
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Achievement);
  UpdateList();
}

Task<> PopupMissionCommon::OpenKarmaShop() {
  auto shop = co_await Api::Karma::Info::UseCase::ConnectAsync();  // its goods may have changed meanwhile
  if (!shop) co_return;
  // Moves the countdown in ShowTimes to the new date, in case the shop has changed since this
  // popup opened.
  _karmaChange = shop->NextChange;
  co_await OpenPopupAsync<PopupKarmaShop>(KarmaUseCase().GetAll(), shop->PaidRefreshCount, shop->NextChange,
                                          _user);
  co_await ReadAnewAsync();
}

}  // namespace Korvane
