/*
 * Shows an event that is a chain of missions and lets the player claim its steps. InitializeAsync
 * finds the running event, keeps its terms, reads the missions and calls ShowSteps, which takes
 * the steps from the terms and draws progress and rows. A claim goes through the reward popup,
 * whose callback runs ShowSteps again. The pickup and combine variants differ in how a row shows
 * its goal, in the progress line and in where the summons button leads.
 */
#include "scenes/events/step_events.h"

#include "api/mission/mission_use_cases.h"
#include "master/hero_masters.h"
#include "popups/missions/mission_reward_popup_use_case.h"

namespace Korvane {
namespace {

// Gives steps.end() when no step is in that state, so callers compare before they use it.
EventMissions::const_iterator FirstStepIn(const EventMissions& steps, MissionStateType state) {
  return std::ranges::find(steps, state, [](auto& step) { return step->State; });
}

// The index of the first step to be claimed, or else the first under way, or else the last.
int StepThatMatters(const EventMissions& steps) {
  // The whole list is searched for one state before the next: with the second step under way and
  // the third to be claimed, the result is 2, not 1.
  for (auto state : {MissionStateType::Complete, MissionStateType::Progress})
    if (auto step = FirstStepIn(steps, state); step != steps.end())
      return static_cast<int>(step - steps.begin());
  // Five steps with nothing to claim or do give 4; an empty list gives 0 instead of -1.
  return std::max(0, static_cast<int>(steps.size()) - 1);
}

}  // namespace

REGISTER_COMPONENT(ScEventPickupListViewItem);
REGISTER_COMPONENT(ScEventCombineListViewItem);
REGISTER_COMPONENT(ScEventPickupView);
REGISTER_COMPONENT(ScEventCombineView);
REGISTER_SCENE(ScEventPickupPresenter);
REGISTER_SCENE(ScEventCombinePresenter);

void StepEventRow::UpdateData(const MissionModel& step, int number) {
  Ui::Text(_textDescription, step.Data->Name());
  Ui::Look(_typeSetting, step.State);
  _rewardButton->SetRedDot(step.IsGetReward());
  Ui::Rewards(_reward, step.RewardItems());
  ShowGoal(*step.Data, number);
}

void ScEventPickupListViewItem::ShowGoal(const DataMission& mission, int) {
  Ui::Text(_textIndex, mission.GetTargetValue());
}

void ScEventCombineListViewItem::ShowGoal(const DataMission& mission, int number) {
  Ui::Text(_textIndex, number);
  auto& condition = mission.ConditionMaster;
  // Without a condition the id stays 0; the target is shown only if a hero's row is found for it.
  int heroId = condition ? FromJsonToInt(condition->ConditionTypeValue, "TargetRevenantID") : 0;
  auto hero = RevenantMaster::GetOrDefault(heroId);
  Ui::Show(_target, hero != nullptr);
  if (!hero) return;
  _rarityIconView->InitializeAsync(*hero).Forget();
  Ui::Text(_gradeText, hero->Grade);
}

Task<> StepEventView::InitializeAsync(EventType type) {
  auto event = FindEvent(type);
  if (!event) co_return _header->ShowClosed();
  // Must be set before ShowSteps and GetReward, which both work from these terms.
  _terms = EventTerms::Of(*event, event->EventTargetId);
  co_await _header->InitializeAsync(event);
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Event);
  ShowSteps();
}

void StepEventView::ShowSteps() {
  _steps = _terms.Missions();
  ShowProgress(_steps);
  ShowRows();
}

void StepEventView::RemoveMissionItem(int missionId) {
  // Only the view's own list shrinks; the progress line is not redrawn, and the next ShowSteps
  // takes the steps from the terms again.
  std::erase_if(_steps, [&](auto& step) { return step->MissionId == missionId; });
  ShowRows();
}

void StepEventView::ShowRows() {
  auto fill = [this](StepEventRow& row, const Shared<MissionModel>& step, int index) {
    row.UpdateData(*step, index + 1);
    // The id is kept rather than the step, since a refill replaces the models.
    OnTap(row._rewardButton, this, [this, id = step->MissionId] { return GetReward(id); });
  };
  int shown = StepThatMatters(_steps);
  // The first fill opens right at the step that matters; later ones exchange the rows and glide
  // there.
  if (_listView->Count() == 0) return _listView->Show<StepEventRow>(_steps, fill, shown);
  _listView->Replace<StepEventRow>(_steps, fill);
  _listView->ScrollTo(shown, {ScrollSnapMode::TopLeft, 0.1f, Ease::Linear});
}

Task<> StepEventView::GetReward(int missionId) {
  if (_terms.RefuseAfterEnd()) co_return;
  // The popup may outlast the view, so the callback holds a pointer it can test.
  auto fill = [view = Ptr(*this)] {
    if (view) view->ShowSteps();
  };
  co_await MissionRewardPopupUseCase::ShowPopupAsync(MissionType::Event, {missionId}, fill);
}

void ScEventPickupView::ShowProgress(const EventMissions& steps) {
  Ui::Show(_accumTypeSetting, !steps.empty());
  if (steps.empty()) return;
  // The last step's target serves as the total. With a last target of 50 and a count of 12 on the
  // first step under way, the text is 12/50; with none under way it is 50/50, even if rewards are
  // still to be claimed.
  int target = steps.back()->Data->GetTargetValue();
  auto open = FirstStepIn(steps, MissionStateType::Progress);
  bool isUnderWay = open != steps.end();
  Ui::Text(_accumText,
           fmt::format("{}<style=counttotal>/{}</style>", isUnderWay ? (*open)->Count : target, target));
  Ui::Look(_accumTypeSetting, isUnderWay);
}

Task<> ScEventPickupPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  OnTap(_view->_moveToSummonsButton, this, [] { SceneMove::ToGacha(); });
  co_await _view->InitializeAsync(EventType::EventRevenantGacha);
}

Task<> ScEventCombinePresenter::InitializeAsync(Shared<DataEvent>) {
  ShowBackButton();
  InitializeSceneMenu();
  OnTap(_view->_moveToSummonsButton, this, [] { SceneMove::ToCharacterCombine(); });
  co_await _view->InitializeAsync(EventType::EventRevenantCombine);
}

}  // namespace Korvane
