/*
 * Runs the starter guide, where a step opens once the missions of the steps before it are claimed.
 * Progress isn't stored: WorkingStep works it out from the mission states on each call, so it is
 * right again as soon as a claim has updated them. SelectStep guards the tabs and ShowSteps
 * redraws them all. GetReward compares the working step before and after a claim to tell whether a
 * new one has opened.
 */
#include "popups/missions/popup_starter_guide.h"

#include "popups/help/popup_help.h"
#include "popups/missions/mission_reward_popup_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(PopupStarterGuide);
REGISTER_COMPONENT(PopupStarterGuideUnlock);

namespace {

// In the table's order, without those that the server hasn't told of.
MissionList MissionsOfStep(int index) {
  auto held = MissionUseCase().GetAllWithMissionType(MissionType::Guide);
  MissionList step;
  // Steps count from 0 here and groups from 1, so index 0 reads group 1.
  for (auto& row : GuideMissionMaster::Where<&GuideMissionMaster::GroupNo>(index + 1)) {
    auto mission = std::ranges::find(held, row->id, [](auto& model) { return model->MissionId; });
    if (mission != held.end()) step.push_back(*mission);
  }
  return step;
}

bool IsStepDone(int index) {
  // all_of is true for an empty list, so a step without known missions counts as done and
  // WorkingStep passes over it.
  return std::ranges::all_of(MissionsOfStep(index), [](auto& mission) {
    return mission->State == MissionStateType::ReceivedReward;
  });
}

}  // namespace

Task<PopupStarterGuide::Target> PopupStarterGuide::ShowAsync() {
  for (auto& step : _guideMissionListViews) {
    OnTap(step->OnClickReward, this, &PopupStarterGuide::GetReward);
    OnTap(step->OnClickStepReward, this, &PopupStarterGuide::GetReward);
    OnTap(step->OnClickMoveTo, this, [this](const MissionListViewData& mission) {
      _target = {mission.moveToTarget, mission.popupToTarget};
      Close(Confirmed);
    });
  }
  OnTap(help, this, [] { return OpenPopupAsync<PopupHelpCommon>(E_GuideType::GuideMission); });
  int working = WorkingStep();
  // When all steps are done, WorkingStep equals StepCount(), which is no tab, so the first one is
  // opened.
  Ui::Tabs(_toggleController, working < StepCount() ? working : 0, [this](int tab) { SelectStep(tab); });
  co_await ShowAndWaitAsync();
  co_return _target;
}

int PopupStarterGuide::WorkingStep() const {
  int index = 0;
  while (index < StepCount() && IsStepDone(index)) ++index;
  return index;
}

void PopupStarterGuide::SelectStep(int index) {
  if (index > WorkingStep()) {
    Ui::Toast("UI_GUIDE_MISSION_TOAST_MSG");
    // The tap has already moved the toggle, so it is set back to the step still on display.
    return _toggleController->ToggleWithoutNotify(_curIndex);
  }
  _curIndex = index;
  Ui::ShowOnly(_guideMissionListViews, index);
  ShowSteps();
}

void PopupStarterGuide::ShowSteps() {
  if (!_toggleController) return;  // an offer has led to the shop
  constexpr int selected = 0, open = 1, locked = 2;
  int working = WorkingStep();
  for (int index = 0; index < StepCount(); ++index) {
    auto place = static_cast<size_t>(index);
    auto missions = MissionsOfStep(index);
    Ui::Show(_toggleViews[place], !missions.empty());
    // Such a step has its tab hidden and must be skipped, because the list view's Initialize needs
    // at least one mission.
    if (missions.empty()) continue;
    _guideMissionListViews[place]->Initialize(index + 1, missions, *_toggleViews[place]);
    // With four steps, step 2 working and step 1 selected, the looks are open, selected, open,
    // locked.
    int look = index > working ? locked : index == _curIndex ? selected : open;
    _toggleController->SetToggleTypeSetting(index, look, index >= working);
  }
}

Task<> PopupStarterGuide::GetReward(MissionListViewData mission) {
  // Must be read before the claim, which changes the states it is worked out from.
  int before = WorkingStep();
  co_await MissionRewardPopupUseCase::ShowPopupAsync(mission.missionType, {mission.missionId},
                                                     [this] { ShowSteps(); });
  int opened = WorkingStep();
  // Stops if the popup is gone, the step isn't finished yet, or the last step was finished and
  // none follows.
  if (!_toggleController || opened == before || opened == StepCount()) co_return;
  // If the working index goes from 0 to 1, the notice names step 2 and the toggle moves to index
  // 1.
  co_await OpenPopupAsync<PopupStarterGuideUnlock>(opened + 1);
  if (_toggleController) _toggleController->Toggle(opened);
}

Task<> PopupStarterGuideUnlock::ShowAsync(int step) {
  Ui::Localized(_openTitleText, "UI_GUIDE_MISSION_TXT_UNLOCK_TITLE", {step});
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
