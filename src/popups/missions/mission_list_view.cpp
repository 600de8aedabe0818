/*
 * Turns mission models into rows that show progress, rewards and buttons. MissionListView copies
 * each model into a MissionListViewData, keeps the copies in _missions and redraws from them, so
 * removing a row needs no models. The row item then picks its look, its slider values and its side
 * rewards from that copy. Button taps are published with the row's data.
 */
#include "popups/missions/mission_list_view.h"

namespace Korvane {

REGISTER_COMPONENT(MissionSlider);
REGISTER_COMPONENT(MissionListViewItem);
REGISTER_COMPONENT(MissionListView);

namespace {

// The value goes straight to Ui::Look, so the order here has to match the looks set up in
// _typeSetting.
enum class MissionLook { UnderWay, WithPlaceToGo, ToClaim, Claimed };

MissionLook LookOf(const MissionListViewData& mission) {
  if (mission.state == MissionStateType::Complete) return MissionLook::ToClaim;
  if (mission.state == MissionStateType::ReceivedReward) return MissionLook::Claimed;
  return mission.isMoveButtonOn ? MissionLook::WithPlaceToGo : MissionLook::UnderWay;
}

// Whether a row shows the count against the goal, and not merely 0/1 or 1/1.
bool IsCounted(const MissionListViewData& mission) {
  // A mission without a table row counts as not counted, and so shows 0/1 or 1/1.
  auto counts = [](const auto& row) { return row && row->ProgessUse; };
  if (mission.missionType == MissionType::Event) return true;
  if (mission.missionType == MissionType::Achievement)
    return counts(AchievementMaster::GetOrDefault(mission.missionId));
  return counts(MissionMaster::GetOrDefault(mission.missionId));
}

// Gives the first match, not a sum: two rewards of the type with 10 and 5 give 10. The 0 for no
// match makes ShowSideReward hide the label's block.
int AmountAmong(const std::vector<Reward>& rewards, E_ItemType type) {
  for (auto& reward : rewards) {
    auto item = RewardExtension::GetDataItem(reward);
    if (item && item->ItemType == type) return item->Count;
  }
  return 0;
}

// The label's parent holds it and its icon.
void ShowSideReward(const Ptr<Label>& label, int amount) {
  Ui::Text(label, amount);
  Ui::ShowBlockOf(label, amount > 0);
}

}  // namespace

// Reads through mission.Data without a check, so the mission must have its table row;
// MissionListView::Initialize tests for that first.
MissionListViewData::MissionListViewData(const MissionModel& mission)
    : missionId(mission.MissionId),
      description(mission.Data->Name()),
      currentCount(mission.Count),
      maxCount(mission.Data->GetTargetValue()),
      isMoveButtonOn(mission.Data->UseMoveButton()),
      state(mission.State),
      moveToTarget(mission.Data->MoveToTarget()),
      popupToTarget(mission.Data->PopupToTarget()),
      rewardItems(mission.RewardItems()),
      missionType(mission.MissionType) {}

void MissionSlider::UpdateValues(int currentValue, int maxValue) {
  Ui::Text(_pregressText, fmt::format("{}/{}", currentValue, maxValue));
  // 3 of 4 sets 0.75. A goal of 0 sets an empty bar instead of dividing by zero.
  _slider->SetSilently(maxValue > 0 ? static_cast<float>(currentValue) / static_cast<float>(maxValue) : 0);
}

void MissionListViewItem::UpdateData(const MissionListViewData& data) {
  Ui::Text(_textDescription, data.description);
  // The count is capped at the goal, so 7 of 5 shows as 5/5.
  if (IsCounted(data))
    _missionSlider->UpdateValues(std::min(data.currentCount, data.maxCount), data.maxCount);
  else
    _missionSlider->UpdateValues(data.state == MissionStateType::Progress ? 0 : 1, 1);
  Ui::Look(_typeSetting, LookOf(data));
  ShowSideReward(_rewardKarma, AmountAmong(data.rewardItems, E_ItemType::Karma));
  ShowSideReward(_rewardSPExp, AmountAmong(data.rewardItems, E_ItemType::SeasonPassExp));
  _rewardButton->SetRedDot(data.state == MissionStateType::Complete);
  _firstReward->Initialize(data.rewardItems.empty() ? nullptr : data.rewardItems.front());
}

void MissionListView::Initialize(const MissionList& models) {
  _missions.clear();
  for (auto& model : models)
    if (model->Data) _missions.emplace_back(*model);
  ShowMissions();
}

void MissionListView::RemoveMissionItem(int missionId) {
  std::erase_if(_missions, [&](auto& mission) { return mission.missionId == missionId; });
  ShowMissions();
}

void MissionListView::ShowMissions() {
  Show<MissionListViewItem>(_missions, [this](MissionListViewItem& row, const MissionListViewData& mission) {
    row.UpdateData(mission);
    // The handlers hold their own copy of the mission, so they don't depend on _missions, which
    // may be changed or refilled later.
    OnTap(row._rewardButton, this, [this, mission] { OnClickReward.Publish(mission); });
    OnTap(row._moveToButton, this, [this, mission] { OnClickMoveTo.Publish(mission); });
  });
}

}  // namespace Korvane
