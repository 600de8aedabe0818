/*
 * Draws one step of the starter guide: rows for its missions and a separate block for the mission
 * that closes the step. Initialize splits that last mission off, sorts the rest and passes them to
 * ShowMissions, which turns them into the row data kept in _shownMissions. ShowRows draws from
 * that data, also after a row has been removed. Taps change nothing here; they go out through the
 * subjects for the owner to act on.
 */
#include "popups/missions/guide_mission_list_view.h"

namespace Korvane {

REGISTER_COMPONENT(GuideMissionListViewItem);
REGISTER_COMPONENT(GuideMissionListView);

void GuideMissionListViewItem::UpdateData(const GuideMissionListViewData& data) {
  Ui::Text(_textIndex, data.listIndex);
  Ui::Text(_textDescription, data.description);
  Ui::Text(_textCount, data.progress);
  Ui::Look(_typeSetting, data.curState);
  _rewardButton->SetRedDot(data.state == MissionStateType::Complete);
  _firstReward->Initialize(data.rewardItems.empty() ? nullptr : data.rewardItems.front());
}

void GuideMissionListView::Initialize(int groupNo, MissionList models, ToggleView& toggleView) {
  // The list must not be empty, as back() and pop_back() are undefined on an empty vector. The
  // last one is taken before sorting, so its place in the given list decides, not its Order.
  auto last = models.back();
  models.pop_back();
  std::ranges::stable_sort(models, {}, [](auto& model) { return model->Data->Order; });
  auto received =
      std::ranges::count(models, MissionStateType::ReceivedReward, [](auto& m) { return m->State; });
  toggleView.Initialize(Localize::Get(fmt::format("UI_GUIDE_MISSION_MENU_STEP_0{}", groupNo)), false,
                        fmt::format("{}/{}", received, models.size()), false);
  ShowStepReward(*last, received == std::ssize(models));
  ShowMissions(models);
}

void GuideMissionListView::ShowMissions(const MissionList& missions) {
  std::vector<GuideMissionListViewData> rows;
  // A mission is open once the one before it is claimed: claimed, under way, under way gives
  // ReceivedReward, Progress, NotOpen.
  for (bool isOpen = true; auto& mission : missions) {
    rows.push_back({MissionListViewData(*mission), static_cast<int>(rows.size()) + 1,
                    isOpen ? static_cast<E_MissionState>(mission->State) : E_MissionState::NotOpen,
                    mission->Progress()});
    isOpen = mission->State == MissionStateType::ReceivedReward;
  }
  auto firstClosed = std::ranges::find(rows, E_MissionState::NotOpen, &GuideMissionListViewData::curState);
  // Starts at the last open row: with the first closed one at index 2, at 1. With none closed,
  // find gives the end and so the last row; an empty list gives -1, raised to 0.
  int current = std::max(static_cast<int>(firstClosed - rows.begin()) - 1, 0);
  _shownMissions = std::move(rows);
  ShowRows(current);
}

void GuideMissionListView::RemoveMissionItem(int missionId) {
  std::erase_if(_shownMissions, [&](auto& mission) { return mission.missionId == missionId; });
  ShowRows(0);
}

void GuideMissionListView::ShowRows(int startIndex) {
  auto fill = [this](GuideMissionListViewItem& row, const GuideMissionListViewData& mission) {
    row.UpdateData(mission);
    OnTap(row._rewardButton, this, [this, mission] { OnClickReward.Publish(mission); });
    OnTap(row._moveToButton, this, [this, mission] { OnClickMoveTo.Publish(mission); });
  };
  _list->Show<GuideMissionListViewItem>(_shownMissions, fill, startIndex);
}

void GuideMissionListView::ShowStepReward(const MissionModel& last, bool isReached) {
  MissionListViewData step(last);
  bool isClaimed = step.state == MissionStateType::ReceivedReward;
  Ui::Text(_lastStepText, step.description);
  Ui::Look(_lastGetRewardTypeSetting, !isClaimed);
  Ui::FillCopies(_stepReward, step.rewardItems, [&](RewardIconView& slot, const Reward& reward) {
    if (auto* icon = slot.Initialize(reward)) icon->SetComplete(isClaimed);
  });
  Ui::Show(_lastGetRewardBtn, isReached && !isClaimed);
  _lastGetRewardBtn->SetButtonType(last.IsGetReward() ? E_ButtonType::Enable : E_ButtonType::Disable);
  OnTap(_lastGetRewardBtn, this, [this, step] {
    if (step.state == MissionStateType::Complete) OnClickStepReward.Publish(step);
  });
}

}  // namespace Korvane
