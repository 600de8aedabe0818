/*
 * Leads the player from the finished battle through two result pages to the next run or another
 * scene. Every button goes through ChooseAsync, which lets one choice run at a time and holds it
 * until a page's entrance is over. Each way out first refreshes the tower data where the run came
 * from there. The button handlers hold the flow through shared_from_this, so it has to be owned by
 * a shared pointer before it is shown.
 */
#include "battle/driver/battle_result_flow.h"

#include "api/durirude/durirude_use_cases.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "battle/popups/next_run.h"
#include "battle/popups/popup_battle_result_world_clear_mission.h"
#include "battle/room/battle_manager.h"
#include "common/navigation/open_popup.h"
#include "common/presenter/scopes.h"
#include "core/app.h"
#include "core/state/tutorials.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {
namespace {

// The answer itself isn't passed on: true only says that the call came through without an
// exception. The lifetime is taken by value, so the coroutine doesn't depend on the flow.
Task<bool> AskForTowersAsync(Lifetime battle) {
  co_await battle.Wait(Api::Durirude::Info::UseCase::ConnectAsync());
  co_return true;
}

}  // namespace

BattleResultFlow::BattleResultFlow(BattleManager& battle, bool isClear, Reward reward)
    : _battle(battle),
      _isClear(isClear),
      _reward(std::move(reward)),
      _returnScene(battle.SceneParam()->ReturnScene) {}

// ── The pages ──

Task<> BattleResultFlow::ShowAsync() { return ShowOrLeaveAsync(ShowFirstPageAsync()); }

// A page that can't be built mustn't leave the player stuck, so he is taken to the return scene. A
// coroutine can't await inside a catch block, which is why leaving comes after it.
Task<> BattleResultFlow::ShowOrLeaveAsync(Task<> page) {
  try {
    co_return co_await page;
  } catch (const MissingObject& error) {
    LogError("The result can't be shown: {}", error.what());
  }
  _battle.Life().Check();  // the player may have been called away
  co_await CloseAsync();
}

Task<> BattleResultFlow::ShowFirstPageAsync() {
  _firstPage = co_await CreatePopupAsync<PopupBattleResult_01>();
  OfferRestart(_firstPage);
  // Connected before the entrance; a tap during it waits in ChooseAsync.
  On(_firstPage->OnClickNext(), [this] { return ShowOrLeaveAsync(ShowSecondPageAsync()); });
  co_await EnterAsync(_firstPage, true);
}

Task<> BattleResultFlow::EnterAsync(Page page, bool playsRankUp) {
  auto entrancePlays = HoldFlag(_isPageEntering);
  auto& counts = *_battle->EventCollector;
  // Bosses count as kills here: 40 enemies and 1 boss are shown as 41.
  auto entrance =
      page->ShowAsync(_isClear, counts.BattleTimeSec, counts.EnemyKillCount + counts.BossKillCount, _reward,
                      _battle->SceneParam()->IsPractice, playsRankUp,
                      Tutorials::IsTutorial(EnumName(E_Scene::ScGloomriftMain)));
  // The page heeds no closing during its entrance, so a battle that is dropped meanwhile takes it along.
  auto isEntering = std::make_shared<bool>(true);
  // The flag is shared because this action can run after the coroutine's frame is gone. Once the
  // entrance is over it is false, and the battle's end leaves the page alone.
  Subscription::FromAction([page, isEntering] {
    if (*isEntering && page && App::Popup) App::Popup->RemovePopup(*page);
  }).AddTo(_battle.Life());
  co_await entrance;
  *isEntering = false;
  // The pointer goes empty when the page is destroyed, and nothing may be connected to it then.
  if (!page) throw Cancelled();
  page->ResultTask().Forget();
  if (!page) throw Cancelled();  // it was closed during its entrance
}

Task<> BattleResultFlow::ShowSecondPageAsync() {
  auto block = HoldInput();  // until its buttons lead somewhere
  _firstPage->TutorialOff();
  Ptr<PopupBattleResultWorldClearMission> starPage;
  Page page;
  if (_battle->IsWorldClearMissionAvailable())
    page = starPage = co_await CreatePopupAsync<PopupBattleResultWorldClearMission>();
  else
    page = co_await CreatePopupAsync<PopupBattleResult>();
  co_await EnterAsync(page, false);
  // The first page stays until the second has fully entered, and may have been closed by then.
  if (_firstPage) _firstPage->ForceClose();

  // Drops the first page's handlers before the second page fills the same group.
  _buttons.Clear();
  OfferRestart(page);
  On(page->OnClickShop(), [this] { return LeaveAsync(E_Scene::ScGacha); });
  On(page->OnClickMate(), [this] { return LeaveAsync(E_Scene::ScRevenentList); });
  On(page->OnClickNext(), [this, page] { return RunNextAsync(page); });
  On(page->OnClickClose(), [this] { return CloseAsync(); });
  if (starPage) OfferTeamCare(starPage);
}

// The page waits out of sight while the player looks after his team.
void BattleResultFlow::OfferTeamCare(Ptr<PopupBattleResultWorldClearMission> page) {
  // Keep has to come before the leaving, which ends the battle that the page belongs to.
  auto leaveFor = [self = shared_from_this(), page](E_Scene scene, int64_t hero) {
    page->Keep(self->_returnScene);
    return self->LeaveAsync(scene, hero);
  };
  On(page->OnClickTeamEdit(), [leaveFor] { return leaveFor(E_Scene::ScBattleReady, 0); });
  page->SceneMoveToCharacter()
      .Subscribe([this, leaveFor](int64_t hero) {
        // This stream carries a hero, so it can't go through On, which takes plain clicks. Calling
        // ChooseAsync keeps the rule of one choice at a time.
        ChooseAsync([=] { return leaveFor(E_Scene::ScCharacter, hero); }).Forget();
      })
      .AddTo(_battle.Life());
}

void BattleResultFlow::OfferRestart(Page page) {
  On(page->OnClickRestart(), [this, page] { return RunAgainAsync(page); });
}

void BattleResultFlow::On(const Stream<Unit>& clicks, std::function<Task<>()> choice) {
  // The handler ends with whichever comes first, the clearing of the buttons or the end of the
  // battle.
  clicks.Subscribe([self = shared_from_this(), choice] { self->ChooseAsync(choice).Forget(); })
      .AddTo(_buttons)
      .AddTo(_battle.Life());
}

// The choice is taken by value, since it may clear the very buttons whose handler started it.
Task<> BattleResultFlow::ChooseAsync(std::function<Task<>()> choice) {
  // A second tap is dropped, not queued. The flag falls even if the choice throws.
  if (_isChoosing) co_return;
  auto choosing = HoldFlag(_isChoosing);
  // A tap during the first page's entrance counts after it.
  co_await _battle.Life().Until([this] { return !_isPageEntering; });
  co_await choice();
}

// ── The ways on ──

Task<> BattleResultFlow::RunAgainAsync(Page page) {
  // Comes before the next run starts, because that takes the player out of this battle.
  co_await RefreshTowerAsync();
  co_await NextRun::StartAsync(page->World(), page, _returnScene);
}

Task<> BattleResultFlow::RunNextAsync(Page page) {
  co_await RefreshTowerAsync();
  co_await NextRun::GoOnAsync(page, _returnScene);
}

Task<> BattleResultFlow::CloseAsync() { co_await LeaveAsync(_returnScene); }

Task<> BattleResultFlow::LeaveAsync(E_Scene scene, int64_t heroUid) {
  co_await RefreshTowerAsync();
  co_await EndBattleAsync(scene, heroUid);
}

Task<> BattleResultFlow::RefreshTowerAsync() {
  // Tests where the run came from and not where the player goes, so a detour to the shop after a
  // tower run refreshes as well.
  if (_returnScene != E_Scene::ScTowerSelect) co_return;
  // Who is called away meanwhile has left already: he is neither asked to repeat it nor led on.
  co_await RunCalls::InsistOnAsync([life = _battle.Life()] { return AskForTowersAsync(life); },
                                   E_Scene::ScLobby);
}

}  // namespace Korvane
