/*
 * Runs a board game in which a die moves a marker over tiles, whose rewards gather in a strip
 * until they are paid out. The presenter sees to it that a game is held, finds its event and
 * master row, and hands both to the view. The view keeps no copy of the game but reads the stored
 * one through HeldMarble. A roll changes that stored game first, and the screen then plays the way
 * from the old marker to the new. The board may be gone after an await, and the next read then
 * cancels what is left of the walk.
 */
#include "scenes/minigames/sc_event_marble_presenter.h"

#include "api/mini_game/mini_game_use_cases.h"
#include "api/mission/mission_use_cases.h"
#include "core/badges/game_red_dot_manager.h"
#include "scenes/minigames/number_list.h"
#include "scenes/minigames/shown_reward.h"
#include "ui/menu/scene_header_view.h"

namespace Korvane {
namespace {

// A walk that is still staged ends where the lobby, on its way, has dropped the board of an event that is over.
const MarbleGamePacket& HeldMarble() {
  auto& game = GameDataManager::Instance().MarbleGameData;
  if (!game) throw Cancelled();
  return *game;
}

std::vector<Row<MarbleRewardMaster>> MarbleTiles() {
  auto rows = MarbleRewardMaster::Where<&MarbleRewardMaster::RewardGroupID>(HeldMarble().RewardGroupId);
  std::vector<Row<MarbleRewardMaster>> tiles(rows.begin(), rows.end());
  // Stable, so tiles that share an Index keep the order of the table.
  std::ranges::stable_sort(tiles, {}, [](auto& tile) { return tile->Index; });
  return tiles;
}

// Finds a tile by its Index, not by its place in MarbleTiles. The result may be null, and the
// callers test for that.
Row<MarbleRewardMaster> MarbleTileAt(int position) {
  return MarbleRewardMaster::First<&MarbleRewardMaster::RewardGroupID, &MarbleRewardMaster::Index>(
      HeldMarble().RewardGroupId, position);
}

}  // namespace

REGISTER_COMPONENT(ScEventMarbleView);
REGISTER_SCENE(ScEventMarblePresenter);

Task<> ScEventMarbleView::InitializeAsync(Shared<DataEvent> event, Row<MarbleMaster> master) {
  auto whole = EventTerms::Of(*event, master->MissionGroupID, ShopMenuType::Marble);
  // The game may end before its event does. The shorter terms stop the dice, while `whole.End`
  // goes on to serve the header's exchange time and the tabs.
  _terms = whole.Until(HeldMarble().EndTime);
  _header->ShowHelp(E_GuideType::Marble);
  _header->ShowItem(master->ItemID);
  // Subscribed before the header learns the end time further down, so an end that it tells from
  // then on finds its listener.
  _header->OnEnded
      .Subscribe([this, end = whole.End] {
        _header->ShowExchangeTime(end);
        ShowDice();
        _tabs->UpdateRedDots();
      })
      .AddTo(*this);
  _tabs->OnChanged.Subscribe([this] { ShowDice(); }).AddTo(*this);
  OnTap(_diceButton, this, &ScEventMarbleView::RollAsync);
  ShowBoard();
  ShowGathered();
  ShowDice();
  co_await _header->InitializeAsync(event, _terms.End);
  if (_terms.HasEnded()) _header->ShowExchangeTime(whole.End);
  co_await _tabs->InitializeAsync(_terms, whole.End);
}

void ScEventMarbleView::ShowBoard() {
  _boardView->Initialize(MarbleTiles(), ReadNumberList(HeldMarble().TilesOpened), HeldMarble().MarkerIdx);
}

void ScEventMarbleView::ShowGathered(int newestPosition) {
  std::vector<Row<MarbleRewardMaster>> tiles;
  for (int position : ReadNumberList(HeldMarble().TilesReward)) {
    // A position without a tile or a reward is logged and left out, so the strip and the sign for
    // an empty one go by what can be drawn.
    if (auto tile = MarbleTileAt(position); tile && ShownRewardOf(tile->RewardGroupKey))
      tiles.push_back(tile);
    else
      LogError("The marble board has no reward on tile {}", position);
  }
  Ui::FillCopies(_gathered, tiles, [newestPosition](RewardIconView& slot, const auto& tile) {
    if (auto* icon = slot.Initialize(ShownRewardOf(tile->RewardGroupKey)))
      icon->SetRedDot(tile->Index == newestPosition);
  });
  Ui::Show(_nothingGathered, tiles.empty());
}

void ScEventMarbleView::ShowDice() {
  GameRedDotManager::Instance().UpdateItem(E_ItemType::MarbleDice);
  _header->UpdateItemCount();
  bool canRoll = _header->ItemCount() > 0 && !_terms.HasEnded();
  _tabs->SetMainRedDot(canRoll);
  _diceButton->SetButtonType(canRoll ? E_ButtonType::Enable : E_ButtonType::Disable);
}

Task<> ScEventMarbleView::RollAsync() {
  if (_terms.RefuseAfterEnd() || _header->RefuseWithoutItem("UI_SHOP_TXT_0086")) co_return;
  // Copied before the request, because the reply moves the stored marker and the walk needs both
  // ends.
  int from = HeldMarble().MarkerIdx;
  // Holds the header's counts until the marker has arrived, or they would give away the outcome
  // during the walk.
  auto counts = SceneHeaderView::HoldCounts();
  auto roll = co_await Api::MiniGame::RollDiceMarble::UseCase::ConnectAsync();
  if (!roll) co_return;
  int to = HeldMarble().MarkerIdx;
  ShowDice();

  auto block = HoldInput();
  co_await ThrowDieAsync(roll->DiceNum);
  co_await _boardView->MoveMarker(from, to);
  counts.Dispose();
  // A marker that went from 18 to 3 has passed the start and begun a lap; from 3 to 7 it is still
  // in the same one.
  if (to < from) {
    block.Release();
    // The exchange leaves the list empty, so what the lap paid is not shown a second time below.
    co_await PayOutAsync(std::exchange(roll->Rewards, {}));
    co_await BeginLapAsync();
  }
  ShowBoard();
  auto tile = MarbleTileAt(to);
  // A position without a tile counts as the start, which is neither trap nor rest, and so takes
  // the ordinary way below.
  auto type = tile ? TileTypeOf(*tile) : MarbleTileType::Start;
  if (type == MarbleTileType::Trap || type == MarbleTileType::Rest)
    co_return ShowCardOf(type, std::move(roll->Rewards));
  ShowGathered(to);
  co_await NextFrame();  // the strip has its new length
  _rewardItemsScroll->SetHorizontalPosition(1);
  block.Release();
  co_await Ui::ShowRewardsAsync(roll->Rewards);  // of a lap that a lost reply has hidden
}

Task<> ScEventMarbleView::ThrowDieAsync(int number) {
  // Leaves out just the animation. The walk goes on, since it follows the stored positions and not
  // the number thrown.
  if (number < 1 || number > 6) co_return LogError("The marble's die has no face {}", number);
  Ui::Text(_diceNum, number);
  Ui::Picture(_diceNumImage, {"Atlas_EventMarble", fmt::format("Dice_{}", number)});
  Ui::Show(_diceAnimation);
  co_await _diceAnimation->PlayAsync();
  Ui::Hide(_diceAnimation);
}

// The roll has told the new board already, so a request that fails here leaves the screen right.
Task<> ScEventMarbleView::BeginLapAsync() {
  auto block = HoldInput();
  // Draws a fresh ring with nothing opened and the marker on 1, then walks the part of the roll
  // that lies beyond the start.
  _boardView->Initialize(MarbleTiles(), {}, 1);
  co_await _boardView->MoveMarker(1, HeldMarble().MarkerIdx);
  ShowBoard();
  ShowGathered();
  block.Release();
  co_await Api::MiniGame::GetMarbleGame::UseCase::ConnectAsync();
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Event);
  _tabs->UpdateRedDots();
}

void ScEventMarbleView::ShowCardOf(MarbleTileType type, std::vector<Reward> rewards) {
  bool isRest = type == MarbleTileType::Rest;
  Ui::Show(_eventCard);
  _eventCard->SetEtc(isRest);
  _eventCard->SetName(
      Localize::Get(isRest ? "UI_EVENT_MARBLE_POPUP_REST_TITLE" : "UI_EVENT_MARBLE_POPUP_BOBM_TITLE"));
  _eventCard->SetDesc(
      Localize::Get(isRest ? "UI_EVENT_MARBLE_POPUP_REST_DESC" : "UI_EVENT_MARBLE_POPUP_BOBM_DESC"));
  // The rewards are captured by value, as the tap comes after this method has returned. The strip
  // keeps its old content until then.
  OnTap(_eventCard, this, [this, rewards] {
    Ui::Hide(_eventCard);
    ShowGathered();
    return Ui::ShowRewardsAsync(rewards);
  });
}

Task<> ScEventMarbleView::PayOutAsync(std::vector<Reward> rewards) {
  co_await Ui::ShowRewardsAsync(std::move(rewards));
  // Emptied by hand rather than through ShowGathered, because the stored game is already that of
  // the new lap.
  Ui::Rewards(_gathered, {});
  Ui::Show(_nothingGathered);
}

Task<> ScEventMarblePresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  // A reference to the manager's own entry, so a game fetched by the request below is seen by the
  // test after it.
  auto& game = GameDataManager::Instance().MarbleGameData;
  if (!game) co_await Api::MiniGame::GetMarbleGame::UseCase::ConnectAsync();
  auto event = FindEvent(EventType::Marble);
  auto master = event && game ? MarbleMaster::Get(game->MarbleId) : nullptr;
  if (!master) co_return _view->_header->ShowClosed();
  co_await _view->InitializeAsync(event, master);
}

}  // namespace Korvane
