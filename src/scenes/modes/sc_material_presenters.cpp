/*
 * Runs the material dungeon list and the ready screen where a level is fought, swept by heroes or
 * swept quickly for one of today's entries. Both screens count down to the daily reset: the list
 * then fetches new counts and starts over, while the ready screen returns to the lobby. A quick
 * sweep goes to the server first, then into DailyEntries, and only then onto the screen.
 */
#include "scenes/modes/sc_material_presenters.h"

#include "api/upward.h"
#include "api/world/world_use_cases.h"
#include "framework/data/config/day_change.h"
#include "popups/help/popup_help.h"
#include "scenes/ready/daily_entries.h"

namespace Korvane {

REGISTER_COMPONENT(ScMaterialMainViewItem);
REGISTER_COMPONENT(ScMaterialMainView);
REGISTER_SCENE(ScMaterialMainPresenter);
REGISTER_COMPONENT(ScMaterialReadyView);
REGISTER_SCENE(ScMaterialReadyPresenter);

// ── The list ──

void ScMaterialMainViewItem::Initialize() {
  OnTap(_button, this, [this] {
    // Looked up at the tap and not at the start, so a list left open past the reset doesn't pass
    // on an old dungeon or reset time.
    auto dungeon = MaterialData::Of(_materialType);
    if (!dungeon || dungeon->Selected()->World == 0) return Ui::Toast("UI_STAGE_NO_ENTER");
    SceneMove::ToMaterialReady(dungeon, MaterialData::ResetTime());
  });
}

void ScMaterialMainView::Initialize() {
  OnTap(_helpButton, this, [] { return OpenPopupAsync<PopupHelpCommon>(E_GuideType::Storehouse); });
  for (auto& item : _items) item->Initialize();
  ShowResetTime();
  // A reset time that has already passed means the counts are from before it, so they are fetched
  // at once.
  if (MaterialData::ResetTime() <= ServerTime::NowDateTime()) ResetAsync().Forget();
}

void ScMaterialMainView::ShowResetTime() {
  Ui::Countdown(_resetTimeText, MaterialData::ResetTime(), {.OnEnd = [this] { ResetAsync().Forget(); }});
}

Task<> ScMaterialMainView::ResetAsync() {
  if (co_await Api::World::GetChallengeCount::UseCase::ConnectAsync()) ShowResetTime();
}

Task<> ScMaterialMainPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  _view->Initialize();
}

// ── Before the battle ──

void ScMaterialReadyView::UpdateInfo() {
  DailyEntries entries(World()->GroupId);
  Ui::Localized(_warningText, World()->WarningDebuffDescKey);
  // A level whose warning has the same key as its description would show that text twice.
  Ui::Show(_warningText, World()->WarningDebuffDescKey != World()->DescKey);
  Ui::Localized(_entriesText, "SWEEP_FAST_LEFT_TXT", {entries.Left(), DailyEntries::PerDay()});
  // With 3 entries left the quick sweep is offered with that number; at 0 the sweep by heroes
  // takes its place. A battle needs stamina alone.
  Ui::Show(_quickSweepButton, entries.Left() > 0);
  Ui::Show(_sweepButton, entries.Left() == 0);
  _quickSweepButton->SetName(Localize::Get("SWEEP_FAST_COUNT_TXT", {entries.Left()}));
  ShowUsable(*_startButton, HasStamina());
  ShowUsable(*_quickSweepButton, CanSweep());
  ShowUsable(*_sweepButton, CanSweep());
}

Task<> ScMaterialReadyPresenter::InitializeAsync(Shared<MaterialData> selectWorld, DateTime resetTime) {
  ShowBackButton();
  InitializeSceneMenu();
  DailyEntries::LoadAdvert();
  auto team = UserTeamUseCase().GetModel(WorldType::Storehouse);
  _view->Initialize(Scene(), team, selectWorld);
  Ui::Countdown(_view->_resetTimeText, resetTime, {.OnEnd = [] { SceneMove::ToLobby(); }});
  OnTap(_view->_startButton, this, [this, team] {
    return BattleDeparture{.World = _view->World(), .Team = team, .Animation = _goChallenge}.StartAsync();
  });
  OnTap(_view->_sweepButton, this, [this] {
    if (!_view->RefuseSweep()) SceneMove::ToSweepClear(Scene(), _view->World());
  });
  OnTap(_view->_quickSweepButton, this, &ScMaterialReadyPresenter::SweepQuicklyAsync);
  co_return;
}

// The reset may have come while the team was changed.
void ScMaterialReadyPresenter::OnCameIn() {
  if (HasDayChangedSinceLobby()) SceneMove::ToLobby();
}

Task<> ScMaterialReadyPresenter::SweepQuicklyAsync() {
  // Kept from before the question, so the payment and the entry belong to the same level whatever
  // the view shows later.
  auto world = _view->World();
  if (_view->RefuseSweep() || !co_await Ui::AskAsync("SWEEP_FAST_POPUP_DESC")) co_return;
  // No heroes are sent for a quick sweep, hence the empty list.
  auto paid = co_await Api::World::WorldSweep::UseCase::ConnectAsync(world->World, {}, GetHeaderUserModel(),
                                                                     Api::GetHeaderRecoveryModel());
  if (!paid) co_return;
  // Booked before UpdateInfo reads the count: the last entry goes from 1 to 0 and the buttons
  // swap.
  DailyEntries(world->GroupId).UseOne();
  if (_view) _view->UpdateInfo();
  co_await Ui::ShowRewardsAsync(paid->Rewards);
}

}  // namespace Korvane
