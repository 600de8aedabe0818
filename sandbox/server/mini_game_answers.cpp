/*
 * Runs four small event games: bingo, a marble board, a spin and a collection. The state of each
 * lies in the player's account, with lists kept as text that Numbers and List convert. Bingo and
 * the marble board are made by their Get calls, so PickTile, ClaimLines and RollDice refuse a
 * player who has none yet. SpinOf and CollectionOf make or renew their state on demand, for
 * showing and playing alike. Chance goes through Dice, and Thrown can put numbers from the
 * account's LoadedDice in its place.
 */
#include "answers.h"
#include "api/mini_game/mini_game_endpoints.h"
#include "dice.h"
#include "engine/core/text.h"
#include "master/event_masters.h"

namespace Sandbox {
namespace {

// Covers both a board that hasn't been fetched yet and a master table without a row to start from.
constexpr ErrorCode NotOpen = ErrorCode::SYSTEM_NOT_YET_OPEN_CONTENT;

// ── Lists as the games write them: "3;17;5" ──

std::vector<int> Numbers(const std::string& text) {
  // Empty parts are skipped, so an empty text gives an empty list instead of a single 0. Text that
  // isn't a number reads as 0.
  std::vector<int> numbers;
  for (auto& part : Split(text, ';'))
    if (!part.empty()) numbers.push_back(std::atoi(part.c_str()));
  return numbers;
}
std::string List(const std::vector<int>& numbers) {
  std::string text;
  for (int number : numbers) text += (text.empty() ? "" : ";") + std::to_string(number);
  return text;
}
// Appends without looking for duplicates; callers that need a number just once check that
// themselves.
void AddTo(std::string& list, int number) { list += (list.empty() ? "" : ";") + std::to_string(number); }

// Picks with equal chances. The upper bound of Range has to be exclusive, since the result is used
// as an index; an empty list is refused before that.
int OneOf(const std::string& list) {
  auto numbers = Numbers(list);
  Demand(!numbers.empty(), ErrorCode::SYSTEM_NOT_FOUND_MASTER_DATA);
  return numbers[static_cast<size_t>(Dice::Range(0, static_cast<int>(numbers.size())))];
}

// What chance has decided, unless a journey has loaded the dice.
int Thrown(Player& player, int byChance) {
  // Loaded numbers are used up from the front: "3;5" returns 3 and leaves "5". Callers work out
  // `byChance` beforehand, so the dice are thrown even when a loaded number replaces the result.
  auto loaded = Numbers(player.account.LoadedDice);
  if (loaded.empty()) return byChance;
  player.account.LoadedDice = List({loaded.begin() + 1, loaded.end()});
  return loaded.front();
}

// Gives 0 for an unknown event, which IsOfAnotherEvent reads as a board without an end.
int64_t EndOf(int eventId) {
  auto event = EventMaster::GetOrDefault(eventId);
  return event ? ToDateTime(event->EndDate).Ticks : 0;
}

// An event that follows on another has a board of its own; one that is prolonged keeps it. The sample's events are
// prolonged each Monday.
template <class Game>
bool IsOfAnotherEvent(const Player& player, const Game& game, int64_t end) {
  // The end must have changed and the old one must have passed. A board that ends at 100 is kept
  // when the new end of 200 is seen at 90, but replaced when it is first seen at 110.
  return game.EndTime != 0 && game.EndTime != end && player.now.Ticks >= game.EndTime;
}

// ── Bingo ──

std::string BingoRewards(const std::string& groups) {
  // One group is drawn from the list and its rows are put in order of Index, because the place in
  // the resulting text is what ties a reward to its tile or line.
  auto rows = BingoRewardMaster::Where<&BingoRewardMaster::RewardGroupID>(OneOf(groups));
  std::vector<Row<BingoRewardMaster>> sorted(rows.begin(), rows.end());
  std::ranges::sort(sorted, {}, [](auto& row) { return row->Index; });
  std::vector<int> rewards;
  for (auto& row : sorted) rewards.push_back(row->RewardGroupKey);
  return List(rewards);
}

std::shared_ptr<BingoGamePacket> NewBingo(int eventId) {
  auto event = EventMaster::GetOrDefault(eventId);
  auto master = event ? BingoMaster::GetOrDefault(event->EventTargetID) : nullptr;
  // An unknown event, or one whose target has no bingo, falls back to the first board in the
  // table. Only an empty table is refused.
  if (!master && !BingoMaster::GetList().empty()) master = BingoMaster::GetList().front();
  auto& bingo = Existing(master, NotOpen);
  return std::make_shared<BingoGamePacket>(
      BingoGamePacket{.BingoId = bingo.Id,
                      .TileRewards = BingoRewards(bingo.TileRewardGroupID),
                      .LineRewards = BingoRewards(bingo.LineRewardGroupID),
                      .EndTime = EndOf(eventId)});
}

void GetBingo(Player& player, const Api::MiniGame::GetBingoGame::Request& request,
              Api::MiniGame::GetBingoGame::Response& response) {
  auto& game = player.account.Bingo;
  auto end = EndOf(request.EventId);
  if (!game || IsOfAnotherEvent(player, *game, end)) game = NewBingo(request.EventId);
  // Set after the check above, which needs the old end to compare with the new one. This is also
  // how a prolonged event carries its board along.
  game->EndTime = end;
  response.Data = game;
}

void ResetBingo(Player& player, const Api::MiniGame::ResetBingoGame::Request& request,
                Api::MiniGame::ResetBingoGame::Response& response) {
  // Draws both reward lists again; opened tiles and claimed lines aren't carried over.
  response.Data = player.account.Bingo = NewBingo(request.EventId);
}

// Rows, columns and both diagonals of five by five.
int CountLines(const std::vector<int>& opened) {
  // Tiles count from 1, row by row: row 2 and column 3, both from 0, make tile 14.
  auto isOpen = [&](int row, int column) { return std::ranges::count(opened, row * 5 + column + 1) > 0; };
  int lines = 0;
  for (int i = 0; i < 5; ++i) {
    bool isRow = true, isColumn = true;
    for (int j = 0; j < 5; ++j) {
      isRow &= isOpen(i, j);
      isColumn &= isOpen(j, i);
    }
    lines += isRow + isColumn;
  }
  // The falling diagonal is 1, 7, 13, 19, 25 and the rising one 5, 9, 13, 17, 21. With five rows
  // and five columns, a full board has 12 lines.
  bool isFalling = true, isRising = true;
  for (int i = 0; i < 5; ++i) {
    isFalling &= isOpen(i, i);
    isRising &= isOpen(i, 4 - i);
  }
  return lines + isFalling + isRising;
}

// Every pick opens another tile by chance, and the last one all that is left of the odd number.
void PickTile(Player& player, const Api::MiniGame::SelectBingoNumber::Request& request,
              Api::MiniGame::SelectBingoNumber::Response& response) {
  auto& game = player.account.Bingo;
  Demand(game != nullptr, NotOpen);
  auto opened = Numbers(game->TileOpened), rewards = Numbers(game->TileRewards);
  // Holds the tiles still closed apart from the chosen one, which leaves the candidates for the
  // second tile.
  std::vector<int> closed;
  for (int tile = 1; tile <= std::ssize(rewards); ++tile)
    if (std::ranges::count(opened, tile) == 0 && tile != request.SelectIdx) closed.push_back(tile);
  bool isClosed = request.SelectIdx >= 1 && request.SelectIdx <= std::ssize(rewards) &&
                  std::ranges::count(opened, request.SelectIdx) == 0;
  // Checked before the item is paid. `closed` must not be empty, or there would be no second tile
  // to draw.
  Demand(isClosed && !closed.empty(), ErrorCode::SYSTEM_INVALID_ARGUMENT);
  auto& master = Existing(BingoMaster::Get(game->BingoId));
  response.UsedItem = std::make_shared<ItemPacket>(player.PayItem(master.ItemID, 1));
  response.SelectIdx = request.SelectIdx;
  response.AdditionalIdx =
      Thrown(player, closed[static_cast<size_t>(Dice::Range(0, static_cast<int>(closed.size())))]);
  std::erase(closed, response.AdditionalIdx);
  std::vector picked{response.SelectIdx, response.AdditionalIdx};
  // On a board of 25, eleven picks open 22 tiles. The twelfth takes the chosen tile and a drawn
  // one, finds a single tile left and opens that too, since no later pick could find a partner for
  // it.
  if (closed.size() == 1) picked.push_back(closed.front());
  for (int tile : picked) {
    // A loaded number may lie off the board; it is still reported as AdditionalIdx but opens and
    // pays nothing.
    if (tile < 1 || tile > std::ssize(rewards)) continue;
    opened.push_back(tile);
    player.GiveSet(response.Rewards, CauseType::MiniGame, rewards[static_cast<size_t>(tile) - 1]);
  }
  game->TileOpened = response.TileOpened = List(opened);
  // Kept in the account, because ClaimLines goes by this number and doesn't look at the tiles
  // again.
  game->LinesBingo = CountLines(opened);
}

void ClaimLines(Player& player, const Api::MiniGame::GetBingoReward::Request&,
                Api::MiniGame::GetBingoReward::Response& response) {
  auto& game = player.account.Bingo;
  Demand(game != nullptr, NotOpen);
  auto rewards = Numbers(game->LineRewards);
  // The length of the received list says how many lines are paid, so line rewards go out strictly
  // in order. With 3 lines and 1 reward taken, this call pays the second and third.
  auto taken = Numbers(game->LineRewardsReceived).size();
  // A board can have more lines than rewards, so the smaller number bounds the index.
  auto reached = std::min(static_cast<size_t>(game->LinesBingo), rewards.size());
  Demand(taken < reached, ErrorCode::ERROR_MISSION_NOT_COMPLETE);
  for (; taken < reached; ++taken) {
    player.GiveSet(response.Rewards, CauseType::MiniGame, rewards[taken]);
    AddTo(game->LineRewardsReceived, rewards[taken]);
  }
  response.LineRewardCount = game->LinesBingo;
  response.LineRewardsReceived = game->LineRewardsReceived;
}

// ── The marble board ──

void GetMarble(Player& player, const Api::MiniGame::GetMarbleGame::Request& request,
               Api::MiniGame::GetMarbleGame::Response& response) {
  auto& game = player.account.Marble;
  // The event's last day is left for its shop.
  auto end = EndOf(request.EventId);
  // An end of 0 means there is none and must stay 0. The shifted end is also what the board
  // stores, so the comparison below sets like against like.
  if (end != 0) end = ToDateTime(end).AddDays(-1).Ticks;
  if (!game || IsOfAnotherEvent(player, *game, end)) {
    auto event = EventMaster::GetOrDefault(request.EventId);
    auto master = event ? MarbleMaster::GetOrDefault(event->EventTargetID) : nullptr;
    if (!master && !MarbleMaster::GetList().empty()) master = MarbleMaster::GetList().front();
    auto& marble = Existing(master, NotOpen);
    game = std::make_shared<MarbleGamePacket>(MarbleGamePacket{
        .MarbleId = marble.Id, .RewardGroupId = OneOf(marble.TileRewardGroupID), .MarkerIdx = 1});
  }
  game->EndTime = end;
  response.Data = game;
}

// The rewards of the tiles gather until a rest or the end of the board pays them out.
void RollDice(Player& player, const Api::MiniGame::RollDiceMarble::Request&,
              Api::MiniGame::RollDiceMarble::Response& response) {
  auto& game = player.account.Marble;
  Demand(game != nullptr, NotOpen);
  auto& master = Existing(MarbleMaster::Get(game->MarbleId));
  response.UsedItem = std::make_shared<ItemPacket>(player.PayItem(master.ItemID, 1));
  // The upper bound is exclusive, so this throws 1 to 6.
  response.DiceNum = Thrown(player, Dice::Range(1, 7));

  // Reads the group from the game at each call, so after a change of board it finds the new tiles.
  auto tile = [&](int index) {
    return MarbleRewardMaster::First<&MarbleRewardMaster::RewardGroupID, &MarbleRewardMaster::Index>(
        game->RewardGroupId, index);
  };
  auto payOut = [&] {
    // The list is emptied as it is read, so the same tiles can't be paid a second time.
    for (int index : Numbers(std::exchange(game->TilesReward, "")))
      if (auto row = tile(index)) player.GiveSet(response.Rewards, CauseType::MiniGame, row->RewardGroupKey);
  };
  int length = static_cast<int>(
      MarbleRewardMaster::Where<&MarbleRewardMaster::RewardGroupID>(game->RewardGroupId).size());
  game->MarkerIdx += response.DiceNum;
  // On 22 tiles, a 4 thrown from tile 20 leads to 24 and so to tile 2 of the next board. Landing
  // on 22 itself stays on the old one.
  if (game->MarkerIdx > length) {
    // Must come before the new group is drawn, because the gathered indexes belong to the old
    // board's tiles.
    payOut();
    game->MarkerIdx -= length;
    game->TilesOpened.clear();
    game->RewardGroupId = OneOf(master.TileRewardGroupID);
  }
  auto reached = tile(game->MarkerIdx);
  // Worked out before either list changes, as the second line below adds the tile to TilesOpened.
  bool isNew = std::ranges::count(Numbers(game->TilesOpened), game->MarkerIdx) == 0;
  if (reached && isNew && reached->TileType == "Reward") AddTo(game->TilesReward, game->MarkerIdx);
  if (reached && isNew && reached->TileType != "Start") AddTo(game->TilesOpened, game->MarkerIdx);
  if (reached && reached->TileType == "Rest") payOut();

  response.RewardGroupId = game->RewardGroupId;
  response.MarkerIdx = game->MarkerIdx;
  response.TilesOpened = game->TilesOpened;
  response.TilesReward = game->TilesReward;
}

// ── The spin ──

// The running event's, or else the first. The calls name no event.
Row<SpinMaster> RunningSpin(const Player& player) {
  // Events are tried in table order; one counts only if it has a spin of its own and is running
  // for this player.
  for (auto& event : EventMaster::Where<&EventMaster::EventType>("Spin"))
    if (auto own = SpinMaster::GetOrDefault(event->EventTargetID); own && player.Runs(*event)) return own;
  auto spins = SpinMaster::GetList();
  return spins.empty() ? nullptr : spins.front();
}

std::shared_ptr<SpinGamePacket> SpinOf(Player& player) {
  // A new day or another spin replaces the whole packet, so the free spins are back in full,
  // unused ones don't add up and the waiting time is gone.
  auto& game = player.account.Spin;
  auto& master = Existing(RunningSpin(player), NotOpen);
  // `InitRemainTime` keeps the day whose free spins these are.
  if (!game || game->SpinId != master.Id || game->InitRemainTime != player.account.NextDay)
    game =
        std::make_shared<SpinGamePacket>(SpinGamePacket{.SpinId = master.Id,
                                                        .FreeCount = static_cast<uint8_t>(master.FreeCount),
                                                        .InitRemainTime = player.account.NextDay});
  return game;
}

std::shared_ptr<SpinGamePacket> Shown(const Player& player, const SpinGamePacket& game) {
  // The account keeps points in time, while the game is sent the time remaining. The change is
  // made on a copy, or SpinOf would no longer recognise the day.
  auto shown = std::make_shared<SpinGamePacket>(game);
  shown->PlayRemainTime = player.Remaining(game.PlayRemainTime);
  shown->InitRemainTime = player.Remaining(game.InitRemainTime);
  return shown;
}

void GetSpin(Player& player, const Api::MiniGame::GetSpinGame::Request&,
             Api::MiniGame::GetSpinGame::Response& response) {
  response.Data = Shown(player, *SpinOf(player));
}

void PlaySpin(Player& player, const Api::MiniGame::PlaySpinGame::Request& request,
              Api::MiniGame::PlaySpinGame::Response& response) {
  auto game = SpinOf(player);
  auto& master = Existing(SpinMaster::Get(game->SpinId));
  if (request.IsFree) {
    // A free spin needs both a spin left for the day and the cool time of the last one to be over.
    // Paid spins touch neither.
    Demand(game->FreeCount > 0 && player.Remaining(game->PlayRemainTime) == 0,
           ErrorCode::ERROR_NOT_ENOUGHT_DAILY_CHARGE_COUNT);
    --game->FreeCount;
    game->PlayRemainTime = player.now.AddSeconds(master.CoolTime).Ticks;
  } else {
    response.UsedItem = std::make_shared<ItemPacket>(player.PayItem(master.ItemID, 1));
  }
  auto result = Dice::Pick(SpinResultMaster::GetList(), [](auto& row) { return row.Rate; });
  Demand(result != nullptr, ErrorCode::SYSTEM_NOT_FOUND_MASTER_DATA);
  response.SpinResult = {result->FirstSlot, result->SecondSlot, result->ThirdSlot};
  auto& symbols = response.SpinResult;
  // Each loaded number replaces one symbol from the left; with two of them, the third symbol stays
  // as drawn.
  for (auto& symbol : symbols)
    if (!player.account.LoadedDice.empty()) symbol = std::to_string(Thrown(player, 0));
  // Replaced symbols need the reward of their own row, so the row that shows all three is looked
  // up. If there is none, the one drawn by chance stays.
  for (auto& row : SpinResultMaster::GetList())
    if (row->FirstSlot == symbols[0] && row->SecondSlot == symbols[1] && row->ThirdSlot == symbols[2])
      result = row;
  response.RewardData = player.GiveSet(CauseType::MiniGame, result->RewardGroupKey);
  response.SpinData = Shown(player, *game);
}

// ── The collection ──

// The rows of the event's number, or else all.
std::vector<Row<EventCollectMaster>> SlotsOf(int eventId) {
  auto event = EventMaster::GetOrDefault(eventId);
  auto own = EventCollectMaster::Where<&EventCollectMaster::Group>(event ? event->EventTargetID : 0);
  auto rows = own.empty() ? EventCollectMaster::GetList() : own;
  return {rows.begin(), rows.end()};
}

std::shared_ptr<CollectGameDataPacket> CollectionOf(Player& player, int eventId) {
  auto& game = player.account.Collection;
  // The album belongs to one event and is begun anew for another. Three slots start as "-1;-1;-1",
  // where -1 marks an empty one.
  if (!game || game->CollectionId != eventId)
    game = std::make_shared<CollectGameDataPacket>(CollectGameDataPacket{
        .CollectionId = eventId, .SlotsCollected = List(std::vector<int>(SlotsOf(eventId).size(), -1))});
  game->EndTime = EndOf(eventId);
  return game;
}

void GetCollection(Player& player, const Api::MiniGame::GetCollect::Request& request,
                   Api::MiniGame::GetCollect::Response& response) {
  response.Data = CollectionOf(player, request.EventId);
}

// A slot takes its item; the number of slots stands for the reward of the whole.
void ClaimSlot(Player& player, const Api::MiniGame::GetCollectReward::Request& request,
               Api::MiniGame::GetCollectReward::Response& response) {
  // CollectId is used as the event's number, just as GetCollection uses EventId.
  auto game = CollectionOf(player, request.CollectId);
  auto rows = SlotsOf(request.CollectId);
  auto filled = Numbers(game->SlotsCollected);
  std::vector<int> slots;  // in the order of the rows, which may have changed since the album was begun
  // If "-1;1;-1" was saved for slots 0, 1, 2 and the rows now run 1, 0, 2, this gives 1, -1, -1.
  for (auto& entry : rows)
    slots.push_back(std::ranges::count(filled, entry->CollectSlotID) > 0 ? entry->CollectSlotID : -1);
  auto row = std::ranges::find(rows, request.SlotIdx, [](auto& entry) { return entry->CollectSlotID; });
  // With slots 0 to 2, a SlotIdx of 3 asks for the reward of the whole. A row that matches goes
  // first, so no CollectSlotID may equal the number of rows.
  if (row == rows.end()) {
    Demand(!rows.empty() && request.SlotIdx == std::ssize(rows), ErrorCode::SYSTEM_INVALID_ARGUMENT);
    Demand(std::ranges::count(slots, -1) == 0, ErrorCode::ERROR_MISSION_NOT_COMPLETE);
    Demand(game->ClearRewardId == 0, ErrorCode::ERROR_ALREADY_GOT_STAGE_CLEAR_REWARD);
    // Doubles as the mark that the reward of the whole has been taken, which is why the check
    // above compares it with 0.
    game->ClearRewardId = rows.front()->ClearReward;
    player.Give(response.Rewards, CauseType::MiniGame,
                GiftOf(Existing(RewardMaster::Get(game->ClearRewardId))));
  } else {
    auto& slot = slots.at(static_cast<size_t>(row - rows.begin()));
    Demand(slot == -1, ErrorCode::ERROR_ALREADY_GOT_STAGE_CLEAR_REWARD);
    player.PayItem((*row)->CollectItemID, 1);
    slot = request.SlotIdx;
    // Saves the rebuilt list, so the album takes on the current order of the rows.
    game->SlotsCollected = List(slots);
    player.GiveSet(response.Rewards, CauseType::MiniGame, (*row)->RewardGroupKey);
    response.UsedItems = {player.Item((*row)->CollectItemID)};
  }
  response.Data = game;
}

}  // namespace

void AddMiniGameAnswers(Answers& answers) {
  answers.Add(&GetBingo);
  answers.Add(&ResetBingo);
  answers.Add(&PickTile);
  answers.Add(&ClaimLines);
  answers.Add(&GetMarble);
  answers.Add(&RollDice);
  answers.Add(&GetSpin);
  answers.Add(&PlaySpin);
  answers.Add(&GetCollection);
  answers.Add(&ClaimSlot);
}

}  // namespace Sandbox
