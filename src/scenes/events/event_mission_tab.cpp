/*
 * Lists an event's missions and handles the taps on them. Fill draws from the missions already
 * held, and ReadAsync asks the server and fills again, so ShowAsync gives a list at once and a
 * fresh one later. Claiming refills through a callback, and following a mission into a popup reads
 * anew afterwards. Once the event has ended, a notice replaces the list and OnUpdateMission stays
 * silent.
 */
#include "api/mission/mission_use_cases.h"
#include "common/navigation/game_popups.h"
#include "popups/missions/mission_reward_popup_use_case.h"
#include "scenes/events/event_tabs.h"

namespace Korvane {

REGISTER_COMPONENT(EventMissionTab);

void EventMissionTab::Initialize(EventTerms terms) {
  _terms = terms;
  OnTap(_listView->OnClickReward, this, &EventMissionTab::ClaimAsync);
  OnTap(_listView->OnClickMoveTo, this, &EventMissionTab::FollowAsync);
}

Task<> EventMissionTab::ShowAsync() {
  Fill();
  co_await ReadAsync();
}

Task<> EventMissionTab::ReadAsync() {
  if (_terms.HasEnded()) co_return;
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Event);
  Fill();
}

void EventMissionTab::Fill() {
  bool hasEnded = _terms.HasEnded();
  Ui::Show(_end, hasEnded);
  Ui::Show(_listView, !hasEnded);
  if (hasEnded) return;
  auto missions = _terms.Missions();
  // False sorts before true: a claimable mission starts with false, one in progress has (true,
  // false) and a claimed one (true, true). Equal ones go by target id, then keep the order of
  // their table.
  std::ranges::stable_sort(missions, {}, [](auto& mission) {
    return std::tuple(!mission->IsGetReward(), mission->State != MissionStateType::Progress,
                      mission->GetTargetId());
  });
  _listView->Initialize(missions);
  OnUpdateMission.Publish();
}

Task<> EventMissionTab::ClaimAsync(MissionListViewData mission) {
  if (_terms.RefuseAfterEnd()) co_return;
  // The popup may call this after the tab is gone, so it holds a Ptr and checks it instead of
  // using `this`.
  auto fill = [view = Ptr(*this)] {
    if (view) view->Fill();
  };
  co_await MissionRewardPopupUseCase::ShowPopupAsync(MissionType::Event, {mission.missionId}, fill);
}

Task<> EventMissionTab::FollowAsync(MissionListViewData mission) {
  // A scene takes precedence over a popup; a mission with neither does nothing.
  if (mission.moveToTarget != E_Scene::Invalid) co_return SceneMove::Move(mission.moveToTarget);
  if (mission.popupToTarget.empty()) co_return;
  co_await ShowPopupAsync(mission.popupToTarget);
  co_await ReadAsync();  // the mission may have been done there
}

}  // namespace Korvane
