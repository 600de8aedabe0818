/*
 * Runs the bingo board: it draws the cells and line rewards, and handles picks, claims and resets.
 * Each of these sends a request, writes the reply into the game held by GameDataManager and then
 * calls Show, which reads that game anew into _shown. A pick is the exception in between: its two
 * cells are staged one after the other on _shown, while the held game already has the result.
 * Handlers decide by _shown, so it has to match the held game again when staging ends.
 */
#include "scenes/minigames/bingo_board.h"

#include "api/common/reply_steps.h"
#include "api/mini_game/mini_game_endpoints.h"
#include "engine/core/delay_while_alive.h"
#include "scenes/minigames/shown_reward.h"
#include "ui/menu/scene_header_view.h"

namespace Korvane {
namespace {

using BingoCells = BingoGamePacketData::Cells;

constexpr int PicksBeforeReset = 8;

// What is still staged ends where the lobby, on its way, has dropped the board of an event that is over.
BingoGamePacket& HeldBingo() {
  auto& game = GameDataManager::Instance().BingoGameData;
  if (!game) throw Cancelled();
  return *game;
}

Task<> FlashAsync(Ptr<TweenAnimation> effect) {
  if (!effect) co_return;
  Ui::Show(effect);
  co_await Delay(effect->FullDuration());
  Ui::Hide(effect);
}

// The items are stored before HeldBingo is asked, because that call throws when the board is gone
// and the player's rewards must not depend on it. The line count is worked out from the opened
// tiles, so TileOpened has to be set first.
Api::RewardList StorePick(const Api::MiniGame::SelectBingoNumber::Response& pick) {
  Api::StoreItem(pick.UsedItem);
  auto rewards = Api::Common::UseCase::ProcessIncomingItems(pick.Rewards);
  auto& game = HeldBingo();
  game.TileOpened = pick.TileOpened;
  auto lines = BingoGamePacketData::CompleteLines(BingoGamePacketData(game).TileOpened);
  game.LinesBingo = static_cast<int>(lines.size());
  return rewards;
}

}  // namespace

REGISTER_COMPONENT(ScEventBingoViewItemBoardItem);
REGISTER_COMPONENT(ScEventBingoViewItemBoardReward);
REGISTER_COMPONENT(ScEventBingoViewItemBoard);

void ScEventBingoViewItemBoardItem::Initialize(int rewardGroupKey, bool isOpen, bool isInLine) {
  _reward->Initialize(ShownRewardOf(rewardGroupKey));
  Ui::Show(_reward, isOpen);
  Ui::Show(_cover, !isOpen);
  Ui::Show(_inLine, isInLine);
}

// This is no coroutine: the cover is swapped at the call itself, and the returned task covers just
// the flash.
Task<> ScEventBingoViewItemBoardItem::OpenFlow(bool isBonus) {
  if (isBonus) SoundExtension::Play(E_Se::Event_Bingo_Bonus_01);
  Ui::Hide(_cover);
  Ui::Show(_reward);
  return FlashAsync(isBonus ? _vfxBonus : _vfx);
}

// The line mark appears at the call, so a caller that starts several cells in a loop marks them
// together and then waits for their effects.
Task<> ScEventBingoViewItemBoardItem::SetBingo() {
  Ui::Show(_inLine);
  return FlashAsync(_vfxBingo);
}

// The highlight is set even when there is no reward to show; the null return then tells the caller
// that there is nothing to bind.
IconViewBase* ScEventBingoViewItemBoardReward::Initialize(const Reward& reward, BoardRewardState state) {
  bool isWaiting = state == BoardRewardState::CanReceive;
  Ui::Show(_activeObj, isWaiting);
  auto* icon = _reward->Initialize(reward);
  if (!icon) return nullptr;
  icon->SetRedDot(isWaiting);
  icon->SetComplete(state == BoardRewardState::Received);
  icon->SetEnable(state == BoardRewardState::NotEnough ? E_ButtonType::Disable : E_ButtonType::Enable);
  return icon;
}

// Subscribe to UpdateRedDot before calling this, since the closing Show already publishes it. It
// also needs a held game, and 25 bound cells, as at() throws for a missing one.
void ScEventBingoViewItemBoard::Initialize(EventTerms exchange, int maxPicks, Ptr<EventHeaderView> header) {
  _exchange = exchange;
  _maxPicks = maxPicks;
  _header = header;
  for (size_t cell = 0; cell < BingoGamePacketData::CellCount; ++cell)
    OnTap(_boardItems.at(cell)->_cover, this, [this, cell] { return PickAsync(cell); });
  OnTap(_resetButton, this, &ScEventBingoViewItemBoard::ResetAsync);
  Show();
}

void ScEventBingoViewItemBoard::Show() {
  _shown = BingoGamePacketData(HeldBingo());
  // The union of all complete lines, so a cell where two lines cross is marked once.
  BingoCells inLines;
  for (auto line : BingoGamePacketData::CompleteLines(_shown.TileOpened)) inLines |= line;
  for (size_t cell = 0; cell < BingoGamePacketData::CellCount; ++cell)
    _boardItems[cell]->Initialize(_shown.TileRewards[cell], _shown.TileOpened[cell], inLines[cell]);
  ShowLineRewards();
  // With 12 picks allowed and 6 cells open, 3 picks are used and the text reads "9/12".
  Ui::Text(_resetRemainText, fmt::format("{}/{}", _maxPicks - _shown.Picks(), _maxPicks));
  // The reset is offered from the 8th pick on, or from the last one if fewer are allowed: with a
  // maximum of 5 it appears at 5.
  Ui::Show(_resetPanel, _shown.Picks() >= std::min(PicksBeforeReset, _maxPicks));
  UpdateRedDot.Publish();
}

void ScEventBingoViewItemBoard::ShowLineRewards() {
  Ui::FillSlots(_bingoRewards, _shown.LineRewards, [this](auto& slot, int groupKey, int index) {
    auto state = _shown.StateOfLineReward(static_cast<size_t>(index));
    auto* icon = slot.Initialize(ShownRewardOf(groupKey), state);
    // Just the rewards that are due get the claim as their tap.
    if (icon && state == BoardRewardState::CanReceive)
      OnTap(icon, this, &ScEventBingoViewItemBoard::ClaimLinesAsync);
  });
}

// The refusals that need no server come first: end of the exchange, no picks left, no item. After
// the reply everything is stored before the first effect, so leaving the scene during the staging
// loses nothing.
Task<> ScEventBingoViewItemBoard::PickAsync(size_t cell) {
  if (_exchange.RefuseAfterEnd()) co_return;
  if (_shown.Picks() >= _maxPicks) co_return Ui::Toast("UI_EVENT_BINGO_NO_PICKS");
  if (_header->RefuseWithoutItem("SYSTEM_ERROR_NETWORK_CODE_1007")) co_return;
  // The server counts cells from 1, so cell 0 is sent as 1.
  Api::MiniGame::SelectBingoNumber::Request request{.SelectIdx = static_cast<int>(cell) + 1};
  auto pick = co_await request.ConnectAsync();
  if (!pick) co_return;
  // Taken before the items are stored and disposed after the staging, so the new counts don't give
  // the result away early.
  auto counts = SceneHeaderView::HoldCounts();
  auto rewards = StorePick(*pick);
  UpdateRedDot.Publish();

  auto block = HoldInput();
  // CellOf logs a number outside the board and returns nothing, so that cell is not staged; Show
  // below still draws what was stored.
  if (auto chosen = BingoGamePacketData::CellOf(pick->SelectIdx)) co_await StageOpeningAsync(*chosen, false);
  if (auto bonus = BingoGamePacketData::CellOf(pick->AdditionalIdx)) co_await StageOpeningAsync(*bonus, true);
  Show();
  // Dividing by 1000.0 keeps the fraction: 300 gives 0.3 seconds, where an integer division would
  // give 0.
  co_await DelayWhileAlive(_waitTime / 1000.0);
  block.Release();
  counts.Dispose();
  co_await Ui::ShowRewardsAsync(rewards);
}

// Opens one cell in _shown, plays its effect and then celebrates the lines that this cell has
// completed. As the cell was closed before, every complete line through it is new. The centre,
// cell 12, can finish four at once: its row, its column and both diagonals.
Task<> ScEventBingoViewItemBoard::StageOpeningAsync(size_t cell, bool isBonus) {
  _shown.TileOpened.set(cell);
  co_await _boardItems[cell]->OpenFlow(isBonus);
  auto lines = BingoGamePacketData::CompleteLines(_shown.TileOpened);
  BingoCells completed;
  for (auto line : lines)
    if (line[cell]) completed |= line;
  if (completed.none()) co_return;

  // All complete lines count here, not just the new ones, because the line rewards are due by the
  // total.
  _shown.LinesBingo = static_cast<int>(lines.size());
  ShowLineRewards();
  SoundExtension::Play(E_Se::Event_Bingo_Result_01);
  std::vector<Task<>> effects;
  for (size_t other = 0; other < completed.size(); ++other)
    if (completed[other]) effects.push_back(_boardItems[other]->SetBingo());
  co_await WhenAll(effects);
}

// One claim takes all that are due.
Task<> ScEventBingoViewItemBoard::ClaimLinesAsync() {
  if (_exchange.RefuseAfterEnd()) co_return;
  // Sends the number of complete lines, from which the reply lists the rewards received so far.
  Api::MiniGame::GetBingoReward::Request request{.LineRewardCount = _shown.LinesBingo};
  auto claim = co_await request.ConnectAsync();
  if (!claim) co_return;
  auto rewards = Api::Common::UseCase::ProcessIncomingItems(claim->Rewards);
  HeldBingo().LineRewardsReceived = claim->LineRewardsReceived;
  Show();
  co_await Ui::ShowRewardsAsync(rewards);
}

// A line reward that is due must be claimed first, since a reset replaces the whole game. With
// picks left the player is asked; with none left the reset goes ahead directly.
Task<> ScEventBingoViewItemBoard::ResetAsync() {
  if (_shown.HasLineReward()) co_return Ui::Toast("UI_EVENT_BINGO_TOAST_MSG");
  if (_shown.Picks() < _maxPicks && !co_await Ui::AskAsync("UI_EVENT_BINGO_RESET_ASK")) co_return;
  Api::MiniGame::ResetBingoGame::Request request{.EventId = _exchange.EventId};
  auto fresh = co_await request.ConnectAsync();
  if (!fresh || !fresh->Data) co_return;
  GameDataManager::Instance().BingoGameData = fresh->Data;
  Show();
}

}  // namespace Korvane
