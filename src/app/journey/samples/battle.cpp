/*
 * Opens the battle scene, its popups and the fork between rooms when a journey asks for them by
 * name. The helpers that need a running battle get it through BeInBattleAsync, then build a popup,
 * fill it from the master tables and show it. They share that battle: while ScBattle is open it is
 * kept, so what one sample leaves behind is there for the next. FightUntilShown goes another way,
 * entering a battle of its own and playing it until the wanted popup appears.
 */
#include "api/shop/shop_use_cases.h"
#include "app/journey/samples/samples.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/battle_player.h"
#include "battle/hud/battle_select_room_view.h"
#include "battle/hud/battle_ui.h"
#include "battle/popups/popup_battle_continue.h"
#include "battle/popups/popup_battle_data.h"
#include "battle/popups/popup_battle_result_world_clear_mission.h"
#include "battle/popups/popup_pause.h"
#include "battle/popups/popup_relic_shop.h"
#include "battle/popups/relic_choice.h"
#include "battle/popups/room_popups.h"
#include "battle/room/battle_manager.h"
#include "core/store/iap_manager.h"
#include "data/run/data_stage_room_event.h"
#include "engine/templates/plain.h"
#include "ui/popups/popup_battle_rank_up.h"

namespace Korvane {
namespace {

Task<> BeInBattleAsync() {
  if (!IsScene("ScBattle")) co_await EnterBattleAsync(SampleWorld()->World);
  // IsExist comes first, as the scene can be there before its manager is; only then is the
  // instance asked whether it is still in transition.
  co_await Until([] { return BattleManager::IsExist() && !BattleManager::Instance()->IsInTransition; });
}

// The arguments are taken by value because this is a coroutine: its frame keeps the copies while
// it waits for the battle, where references to a caller's temporaries would be dead by then.
template <class Popup, class... Args>
Task<> ShowInBattle(Args... args) {
  co_await BeInBattleAsync();
  co_await ShowSample<Popup>(std::move(args)...);
}

Relics SampleRelics() {
  Relics relics;
  // Takes the first three skills that have an icon, in the table's order. It can return fewer, or
  // none, and then the callers that use at(0) throw.
  for (auto& row : HeroSkillMaster::GetList())
    if (relics.size() < 3 && !row->Icon.empty()) relics.push_back(std::make_shared<DataHeroSkill>(row));
  return relics;
}

// Its button that leads on closes it.
template <class Page>
Task<> ShowResultPage() {
  co_await BeInBattleAsync();
  Ptr page = co_await App::Popup->CreateAsync<Page>();
  // The next press of the button is made a close task before the page is shown, and the ResultTask
  // awaited below ends the sample.
  page->AddCloseTask(NextOf(page->OnClickNext()), 1);
  co_await page->ShowAsync(true, 95, 24, {}, false, false, false);
  co_await page->ResultTask();
}

// For those that are filled before they are shown, and speak a line of a script.
template <class Popup, class... Args>
Task<> ShowScriptedOffer(Args... args) {
  co_await BeInBattleAsync();
  // One script serves both calls, so the popup is filled and shown with the same row. The table
  // must have at least one.
  auto script = StageEventScriptMaster::GetList().front();
  Ptr popup = co_await App::Popup->CreateAsync<Popup>();
  co_await popup->InitializeAsync(script, std::move(args)...);
  co_await popup->ShowAsync(script);
}

Task<> ShowInvasionRelics() {
  co_await BeInBattleAsync();
  Ptr popup = co_await App::Popup->CreateAsync<PopupRelicInvasion>();
  co_await popup->InitializeAsync(SampleRelics());
  co_await popup->ShowAsync();
}

// The choice of the next room, with a card of each kind. It leads nowhere.
Task<> ShowFork() {
  co_await BeInBattleAsync();
  auto battle = BattleManager::Instance();
  auto dog = SpecialRoomConfigMaster::GetList().front();
  // The stage is found through the room id of the special room, so that the event gets a row and a
  // stage that belong together.
  auto stage = StageMaster::First<&StageMaster::RoomId>(dog->RoomId);
  auto rooms = battle->DataMap->Rooms();
  auto shop = std::ranges::find(rooms, E_RoomType::Relic, &DataStageRoomBase::RoomType);
  auto event = std::make_shared<DataStageRoomEvent>(dog, stage);
  // The type is set by hand, since this room isn't one of the map's own.
  event->RoomType = E_RoomType::Special;
  // Two cards are certain, the map's first room and the special one; the relic room joins them
  // only if this map has one, so the view must do with two or three.
  std::vector<BattleSelectRoomView::Room> ways{rooms.front(), event};
  if (shop != rooms.end()) ways.push_back(*shop);
  Ptr view = Instantiate(*LoadTemplate("Prefabs/UI/BattleSelectRoomView"), battle->UI->CanvasRoot());
  co_await view->Get<BattleSelectRoomView>()->InitializeAsync(std::move(ways));
  view->Destroy();
}

// An offer that the server has raised by two grades.
Task<> ShowRaisedOffer() {
  co_await BeInBattleAsync();
  auto battle = BattleManager::Instance();
  auto board = std::make_shared<SelectSkillBoardPacket>(SelectSkillBoardPacket{.GradeUp = 3, .PickCount = 1});
  // The board carries ids and not relics, as a server's packet would; with three sample relics it
  // offers three, of which PickCount lets one be taken.
  for (auto& relic : SampleRelics()) board->SelectableSkillIds.push_back(relic->Master->id);
  Ptr shop = co_await App::Popup->CreateAsync<PopupRelicShop>(true, battle->UI->PopupRoot().Get());
  co_await shop->InitializeAsync(
      std::make_shared<DataStageRoomRelic>(battle->DataMap->CurrentRoom->StageMaster, 0), board);
  co_await shop->ShowAsync();
  // The battle goes on after this sample and may serve the next one, so the HUD's raised grade is
  // set to zero here.
  battle->UI->SetGradeUpRelic(0);
}

// The shop has no offers of its own, so gems are bought past it.
Task<> BuyGemsUnderBattleShop() {
  constexpr int onyxHeap = 12;
  // The task is kept and not awaited yet: the purchase has to happen while the popup is open, and
  // awaiting it here would first wait for its end.
  auto closed = OpenPopupAsync<PopupBattleShop>(SampleUser());
  // Gives the popup two seconds to open, on the unscaled clock, so that a slowed or halted game
  // time doesn't lengthen the wait.
  co_await Delay(2, Clock::Unscaled);
  co_await IAPManager::Instance().PurchaseAsync(*ShopUseCase().GetModel(onyxHeap)->Product);
  // The popup itself started no purchase, so a true result means that it noticed the one made past
  // it; false is logged as an error.
  if (!co_await closed) LogError("The battle's shop has missed a purchase");
}

// The relic shops belong to their rooms, so the way to them is fought.
Task<> FightUntilShown(int worldId, std::string popup) {
  // Enters a battle even if one is running, unlike BeInBattleAsync, so that the fight starts in
  // the world asked for.
  co_await EnterBattleAsync(worldId);
  BattlePlayer player(Step{.text = "the fight up to " + popup, .within = 120});
  co_await player.PlayUntilAsync([popup] { return IsPopupShown(popup); });
}

constexpr int invasionWorld = 400101;

// The constant exists for its initialiser, which registers the samples before main runs. Lambdas
// put off calls such as SampleUser() until the sample is opened, after the login; a bare function
// pointer will do where a popup needs no arguments.
[[maybe_unused]] const bool battleSamples = AddSamples({
    {"ScBattle", &BeInBattleAsync},
    {"PopupRelicShop raised", &ShowRaisedOffer},
    {"ScBattle fork", &ShowFork},
    {"PopupBattleShop purchase", &BuyGemsUnderBattleShop},
    {"PopupPause", &ShowInBattle<PopupPause>},
    {"PopupPauseWorldClearMission", &ShowInBattle<PopupPauseWorldClearMission>},
    {"PopupCountdown", &ShowInBattle<PopupCountdown>},
    {"PopupBattleContinue", [] { return ShowInBattle<PopupBattleContinue>(SampleUser(), true, 3); }},
    {"PopupBattleShop", [] { return ShowSample<PopupBattleShop>(SampleUser()); }},
    {"PopupBattleRankUp", [] { return ShowSample<PopupBattleRankUp>(2, SampleRewards()); }},
    {"PopupGloomriftRetry", [] { return ShowSample<PopupGloomriftRetry>(SampleWorld()); }},
    {"PopupBattleResult_01", &ShowResultPage<PopupBattleResult_01>},
    {"PopupBattleResult", &ShowResultPage<PopupBattleResult>},
    {"PopupBattleResultWorldClearMission", &ShowResultPage<PopupBattleResultWorldClearMission>},
    {"PopupBattleData",
     [] { return ShowInBattle<PopupBattleData>(BattleRecord{"1:35", 3, 7, 24, E_WorldType::Gloomrift}); }},
    {"PopupRelicDetail", [] { return ShowSample<PopupRelicDetail>(SampleRelics().at(0)); }},
    {"PopupRelicSelect", [] { return ShowScriptedOffer<PopupRelicSelect>(SampleRelics()); }},
    {"PopupRelicDeathCall",
     [] { return ShowScriptedOffer<PopupRelicDeathCall>(SampleRelics().at(0), "Enemies hit harder."); }},
    {"PopupRelicInvasion", &ShowInvasionRelics},
    {"PopupRelicShop", [] { return FightUntilShown(SampleWorld()->World, "PopupRelicShop"); }},
    {"PopupRelicShopInvasion", [] { return FightUntilShown(invasionWorld, "PopupRelicShopInvasion"); }},
});

}  // namespace
}  // namespace Korvane
