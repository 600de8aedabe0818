/*
 * Runs the scene of an event around one hero. The presenter follows the event's master row to the
 * event row and on to the hero, wires the buttons for hero info, video and battle, and then lets
 * the view fill itself. If a link of that chain is absent, only the closed header is shown and
 * those buttons stay unwired. The view sets up the links to related events first, then awaits
 * header, portrait and tabs in turn.
 */
#include "scenes/events/sc_event_revenant_regular_presenter.h"

#include "popups/heroes/popup_revenant_info.h"
#include "popups/summons/popup_tag_skill.h"
#include "scenes/battle/battle_start_use_case.h"
#include "scenes/ready/battle_departure.h"
#include "ui/figures/character_spine_view.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(ScEventRevenantRegularMainView);
REGISTER_COMPONENT(ScEventRevenantRegularView);
REGISTER_SCENE(ScEventRevenantRegularPresenter);

void ScEventRevenantRegularMainView::Initialize() {
  auto pickup = EventTerms::OfRunning(EventType::EventRevenantGacha);
  auto combine = EventTerms::OfRunning(EventType::EventRevenantCombine);
  Ui::Countdown(_summonEventTime, pickup.End, {.EndedKey = "UI_EVENT_TIMER_CLOSE"});
  Ui::Countdown(_combineEventTime, combine.End, {.EndedKey = "UI_EVENT_TIMER_CLOSE"});
  // An event without an end has nothing to count down to, so its label is hidden.
  Ui::Show(_summonEventTime, pickup.End != NoEnd);
  Ui::Show(_combineEventTime, combine.End != NoEnd);
  OnTap(_gachaEventButton, this, [pickup] {
    // The terms were copied when the page was set up, but the end is checked at the tap, so a page
    // left open past it no longer leads on.
    if (!pickup.RefuseAfterEnd()) SceneMove::ToPickupEvent();
  });
  OnTap(_combineEventButton, this, [combine] {
    if (!combine.RefuseAfterEnd()) SceneMove::ToCombineEvent(FindEvent(EventType::EventRevenantCombine));
  });
  OnTap(_picupEventButton, this, [] { SceneMove::ToGacha(); });
  Ui::Show(_eventStoryButton, !EventTerms::OfRunning(EventType::EventStory).HasEnded());
  OnTap(_eventStoryButton, this, [] { return ShowEventStoryAsync(); });
}

Task<> ScEventRevenantRegularView::InitializeAsync(Shared<UserCharacterModel> hero,
                                                   Shared<DataEvent> dataEvent,
                                                   Row<RevenantRegularEventMaster> master) {
  _header->ShowHelp(E_GuideType::RevenanstRegular);
  _header->ShowItem(master->ItemID);
  // Both subscriptions come before the first await, so an end during loading already reaches the
  // tabs.
  _header->OnEnded.Subscribe([this] { _tabs->UpdateRedDots(); }).AddTo(*this);
  _tabs->OnChanged.Subscribe([this] { _header->UpdateItemCount(); }).AddTo(*this);
  _mainView->Initialize();
  Ui::Text(_heroName, hero->DataCharacter->Name());
  co_await _header->InitializeAsync(dataEvent);
  co_await ShowPortraitAsync(hero->Skin.Master);
  co_await _tabs->InitializeAsync(
      EventTerms::Of(*dataEvent, master->MissionGroupID, ShopMenuType::RevenantRegular));
}

Task<> ScEventRevenantRegularView::ShowPortraitAsync(Row<HeroSkinMaster> skin) {
  // Without a skin row, or when no figure loads, the portrait is left as it is and the rest of the
  // page still fills.
  if (!skin) co_return;
  if (auto figure = co_await SpineExtension::LoadSpineAsync(_portrait, skin->Spine))
    co_await figure->InitializeAsync(skin->Spine, true, true, nullptr, E_Scene::ScCharacterInfoUIOff);
}

Task<> ScEventRevenantRegularPresenter::InitializeAsync(Shared<DataEvent> dataEvent) {
  ShowBackButton();
  InitializeSceneMenu();
  bool isKnown = dataEvent && dataEvent->Master;
  auto master = isKnown ? RevenantRegularEventMaster::Get(dataEvent->Master->EventTargetID) : nullptr;
  // RevenantID is compared with GroupKey, not with the row's id; the first row of that group
  // stands for the hero.
  auto featured = master ? RevenantMaster::First<&RevenantMaster::GroupKey>(master->RevenantID) : nullptr;
  if (!featured) co_return _view->_header->ShowClosed();

  auto hero = UserCharacterUseCase().GetDefaultModel(featured->id, 1);
  // The button holds a share of the model, so it lasts beyond this coroutine.
  OnTap(_view->_characterInfoButton, this, [hero] { return OpenPopupAsync<PopupRevenantInfo>(hero); });
  OnTap(_view->_pvButton, this,
        [featured] { return PopupTagSkill::PlaySummonVideoAsync(featured->Name, true); });
  OnTap(_view->_battleButton, this, [this, master] { return StartWorldSelect(master); });
  co_await _view->InitializeAsync(hero, dataEvent, master);
}

Task<> ScEventRevenantRegularPresenter::StartWorldSelect(Row<RevenantRegularEventMaster> event) {
  // Checked before anything is left, so a row that names an unknown world keeps the player here.
  if (!WorldMaster::Get(event->WorldID)) co_return;
  co_await LeaveForBattleAsync(_goChallenge, {E_Scene::ScEventRevenantRegular}, [event] {
    return BattleStartUseCase::BattleExperienceBattleStartAsync(event);
  });
}

}  // namespace Korvane
