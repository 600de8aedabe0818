/*
 * Fills the boss dungeon list and the ready screen behind its rows, and starts a battle or a sweep
 * from there. A tap on a row hands its shared group to the ready screen, where the view's current
 * World() decides what is fought, what it costs and whose entries count. Entries are read anew
 * from DailyEntries by group id, so the ready screen shows a change only once UpdateInfo has run.
 */
#include "scenes/modes/sc_abadon_presenters.h"

#include "popups/help/popup_help.h"
#include "scenes/ready/daily_entries.h"

namespace Korvane {

REGISTER_COMPONENT(ScAbadonMainViewItem);
REGISTER_COMPONENT(ScAbadonMainView);
REGISTER_SCENE(ScAbadonMainPresenter);
REGISTER_COMPONENT(ScAbadonReadyView);
REGISTER_SCENE(ScAbadonReadyPresenter);

// ── The list ──

void ScAbadonMainViewItem::Initialize(const Shared<ZedizevData>& dungeon) {
  ShowGroup(*dungeon);
  Ui::Text(_enableCountText,
           fmt::format("{}/{}", DailyEntries(dungeon->GroupId()).Left(), DailyEntries::PerDay()));
  OnTap(_itemButton, this, [dungeon] {
    // A locked group ignores the tap without a word, while an open one whose selected level has
    // world 0 gets a toast.
    if (!dungeon->IsOpen()) return;
    if (dungeon->Selected()->World == 0) return Ui::Toast("UI_STAGE_NO_ENTER");
    SceneMove::ToAbadonReady(dungeon);
  });
}

void ScAbadonMainView::Initialize() {
  OnTap(_helpButton, this, [] { return OpenPopupAsync<PopupHelpCommon>(E_GuideType::Zedizev); });
  Ui::FillCopies(_tempObj, LevelGroup::AllOf(WorldType::Zedizev),
                 [](ScAbadonMainViewItem& item, const LevelGroup::Levels& levels, int place) {
                   auto dungeon = std::make_shared<ZedizevData>(levels);
                   dungeon->RememberProgress(place);
                   item.Initialize(dungeon);
                 });
}

Task<> ScAbadonMainPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  _view->Initialize();
}

// ── Before the battle ──

void ScAbadonReadyView::UpdateInfo() {
  DailyEntries entries(World()->GroupId);
  Ui::Text(_entriesText, entries.Text());
  Ui::Text(_startAdsCountText, entries.AdvertText());
  Ui::Show(_startAdsButton, entries.OffersAdvert());
  // The two start buttons take turns: while an advert is on offer, its button stands in for the
  // normal one.
  Ui::Show(_startButton, !entries.OffersAdvert());
  ShowUsable(*_startButton, entries.Left() > 0 && HasStamina());
  ShowUsable(*_sweepButton, entries.Left() > 0 && CanSweep());
}

Task<> ScAbadonReadyPresenter::InitializeAsync(Shared<ZedizevData> selectWorld) {
  ShowBackButton();
  InitializeSceneMenu();
  DailyEntries::LoadAdvert();
  auto team = UserTeamUseCase().GetModel(WorldType::Zedizev);
  _view->Initialize(Scene(), team, selectWorld);
  // The world is read at the tap, as the player may have picked another level since.
  OnTap(_view->_startButton, this, [this, team] {
    return BattleDeparture{.World = _view->World(), .Team = team, .Animation = _goChallenge}.StartAsync();
  });
  OnTap(_view->_startAdsButton, this, &ScAbadonReadyPresenter::ChargeEntryAsync);
  OnTap(_view->_sweepButton, this, &ScAbadonReadyPresenter::GoToSweep);
  co_return;
}

Task<> ScAbadonReadyPresenter::ChargeEntryAsync() {
  co_await DailyEntries::ChargeByAdvertAsync(_view->World()->GroupId, this);
  // The screen may be gone by the time the advert is over.
  if (_view) _view->UpdateInfo();
}

void ScAbadonReadyPresenter::GoToSweep() {
  // Grey buttons still take taps, so both conditions are checked again here.
  if (_view->RefuseSweep()) return;
  if (DailyEntries(_view->World()->GroupId).Left() == 0)
    return Ui::ToastUsedUp("SYSTEM_ERROR_NETWORK_CODE_6019");
  SceneMove::ToSweepClear(Scene(), _view->World());
}

}  // namespace Korvane
