/*
 * Shows the steps of the invasion event beside its missions and shop, and the ready screen of one
 * step. The main view makes a row for each Invasion group and publishes its taps, and the
 * presenter checks the step and the event's term before it moves on. Both screens draw their
 * tickets through FollowInvasionTickets, which looks at the number held once a second.
 */
#include "scenes/modes/sc_event_invasion_presenters.h"

#include "data/missions/invasion_missions.h"
#include "master/event_masters.h"
#include "master/mode_masters.h"
#include "scenes/ready/daily_entries.h"

namespace Korvane {

REGISTER_COMPONENT(ScEventInvasionMainViewItem);
REGISTER_COMPONENT(ScEventInvasionMainView);
REGISTER_SCENE(ScEventInvasionMainPresenter);
REGISTER_COMPONENT(ScEventInvasionReadyView);
REGISTER_SCENE(ScEventInvasionReadyPresenter);

namespace {

// At once, and whenever their number changes. Nobody tells when one comes back.
void FollowInvasionTickets(Component& screen, std::function<void()> show) {
  show();
  // `shown` is the number drawn last. With 3 shown and 4 held, the exchange stores 4 and returns
  // 3, so `show` runs; a second later it returns 4 and nothing is drawn.
  auto showChange = [show, shown = Ui::Held(E_ItemType::Invasion)]() mutable {
    if (auto held = Ui::Held(E_ItemType::Invasion); std::exchange(shown, held) != held) show();
  };
  // AddTo ends the polling with the screen, which matters because the callbacks passed in hold a
  // bare `this`. The unscaled clock keeps it going when game time is slowed or stopped.
  Interval(1, Clock::Unscaled).Subscribe(showChange).AddTo(screen);
}

void ShowInvasionTickets(UIButton& button) {
  Ui::Show(button);
  // Without a master row the button keeps its icon but still gets its count.
  if (auto item = ItemMaster::OfType(EnumName(E_ItemType::Invasion))) button.SetIcon(Icon::Of(*item));
  button.SetCount(Ui::Held(E_ItemType::Invasion));
}

}  // namespace

// ── The steps ──

void ScEventInvasionMainViewItem::Initialize(const InvasionData& step, int number) {
  ShowGroup(step);
  Ui::Localized(_stepText, "UI_INVASION_STEP_TXT", {number});
}

Task<> ScEventInvasionMainView::InitializeAsync(Shared<DataEvent> event, EventTerms terms) {
  _header->InitializeAsync(event).Forget();
  _header->ShowHelp(E_GuideType::Invasion);
  FollowInvasionTickets(*this, [this] { UpdateHeader(); });
  Ui::FillCopies(_tempObj, LevelGroup::AllOf(WorldType::Invasion),
                 [this](ScEventInvasionMainViewItem& item, const LevelGroup::Levels& levels, int place) {
                   auto step = std::make_shared<InvasionData>(levels);
                   // `place` counts from 0, so the first group becomes step 1.
                   item.Initialize(*step, place + 1);
                   // Locked steps publish their taps too; EnterStep is where they are turned away.
                   OnTap(item._itemButton, this, [this, step] { OnClickStage.Publish(step); });
                 });
  _header->OnEnded.Subscribe([this] { _eventTabs->UpdateRedDots(); }).AddTo(*this);
  // Subscribed before the tabs are initialized, so that a change raised during that isn't missed.
  _eventTabs->OnChanged.Subscribe([this] { UpdateHeader(); }).AddTo(*this);
  return _eventTabs->InitializeAsync(terms);
}

void ScEventInvasionMainView::UpdateHeader() { ShowInvasionTickets(*_header->_currencyButton); }

Task<> ScEventInvasionMainPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  auto event = FindEvent(EventType::EventBattleContents);
  // With no event running, only the closed header is shown and no step takes taps.
  if (!event) co_return _view->_header->ShowClosed();
  // Set before the taps are wired, since EnterStep asks these terms whether the event has ended.
  _terms = EventTerms::Of(*event, InvasionMissionGroup(*event), ShopMenuType::EventBattleContents);
  OnTap(_view->OnClickStage, this, &ScEventInvasionMainPresenter::EnterStep);
  co_await _view->InitializeAsync(event, _terms);
}

void ScEventInvasionMainPresenter::EnterStep(Shared<InvasionData> step) {
  if (!step->IsOpen() || _terms.RefuseAfterEnd()) return;
  if (step->Selected()->World == 0) return Ui::Toast("UI_STAGE_NO_ENTER");
  SceneMove::ToEventInvasionReady(step);
}

// ── Before the battle ──

void ScEventInvasionReadyView::Initialize(const Shared<UserTeamModel>& currentTeam,
                                          const InvasionData& invasionData) {
  InitializePanel(E_Scene::ScEventInvasionReady, currentTeam);
  // Goes ahead of the texts and the tickets, which all read World().
  ShowWorld(invasionData.Selected());
  Ui::Localized(_title, World()->NameKey);
  Ui::Localized(_desc, World()->DescKey);
  FollowInvasionTickets(*this, [this] { ShowTickets(); });
}

void ScEventInvasionReadyView::ShowTickets() {
  auto tickets = Ui::Held(E_ItemType::Invasion);
  ShowInvasionTickets(*_currencyButton);
  // The tickets held are shown as the entries, next to the daily number.
  Ui::Localized(_entriesText, "UI_ZEDIZEV_ENTER_COUNT_TXT", {tickets, DailyEntries::PerDay()});
  // At a price of 2, two tickets are enough and one leaves the button grey.
  ShowUsable(*_startButton, tickets >= World()->NeedTicketCount);
}

Task<> ScEventInvasionReadyPresenter::InitializeAsync(Shared<InvasionData> selectWorld) {
  ShowBackButton();
  InitializeSceneMenu();
  DailyEntries::LoadAdvert();
  auto team = UserTeamUseCase().GetModel(WorldType::Invasion);
  _view->Initialize(team, *selectWorld);
  OnTap(_view->_startButton, this, [this, team] {
    return BattleDeparture{.World = _view->World(), .Team = team, .Animation = _goChallenge}.StartAsync();
  });
  co_return;
}

}  // namespace Korvane
