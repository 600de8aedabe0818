/*
 * Plays the event games for whichever event the account currently lists, and keeps the replies
 * where the screens find them. ListedEvent supplies the id for the bingo, marble and collection
 * calls; without one they send no request. Marble keeps its board between calls and updates it
 * after each roll, while the collection's data goes straight to the caller.
 */
#include "api/mini_game/mini_game_use_cases.h"

#include "api/common/reply_steps.h"
#include "userdata/state/game_data_manager.h"

namespace Api::MiniGame {
namespace {

// Nothing as well while there is no account yet.
std::optional<int> ListedEvent(EventType type) {
  auto account = UserDataUseCase().GetModel();
  auto event = account ? account->GetEvent(type) : nullptr;
  return event ? std::optional(event->id) : std::nullopt;
}

}  // namespace

Task<> GetBingoGame::UseCase::ConnectAsync() {
  auto event = ListedEvent(EventType::Bingo);
  if (!event) co_return;
  if (auto response = co_await Request{.EventId = *event}.ConnectAsync())
    GameDataManager::Instance().BingoGameData = response->Data;
}

Task<> GetMarbleGame::UseCase::ConnectAsync() {
  auto event = ListedEvent(EventType::Marble);
  if (!event) co_return;
  if (auto response = co_await Request{.EventId = *event}.ConnectAsync())
    GameDataManager::Instance().MarbleGameData = response->Data;
}

Task<std::optional<RollDiceMarble::Result>> RollDiceMarble::UseCase::ConnectAsync() {
  // The roll's reply has just the changed fields, so a board must be there to take them. If
  // reading it fails, the roll is still sent and the update below is skipped.
  if (!GameDataManager::Instance().MarbleGameData) co_await GetMarbleGame::UseCase::ConnectAsync();
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return std::nullopt;
  if (auto board = GameDataManager::Instance().MarbleGameData) {
    board->MarkerIdx = response->MarkerIdx;
    board->RewardGroupId = response->RewardGroupId;
    board->TilesOpened = response->TilesOpened;
    board->TilesReward = response->TilesReward;
  }
  StoreItem(response->UsedItem);
  co_return Result{response->DiceNum, Common::UseCase::ProcessIncomingItems(response->Rewards)};
}

Task<std::shared_ptr<GetCollect::Response>> GetCollect::UseCase::ConnectAsync() {
  auto event = ListedEvent(EventType::EventCollect);
  if (!event) co_return nullptr;
  co_return co_await Request{.EventId = *event}.ConnectAsync();
}

Task<std::optional<RewardList>> GetCollectReward::UseCase::ConnectAsync(int slot) {
  auto event = ListedEvent(EventType::EventCollect);
  if (!event) co_return std::nullopt;
  // The event's own id serves as the collection's id.
  auto response = co_await Request{.CollectId = *event, .SlotIdx = slot}.ConnectAsync();
  if (!response) co_return std::nullopt;
  auto rewards = Common::UseCase::ProcessIncomingItems(response->Rewards);
  // Stored after the rewards, as a used item may be among them too.
  StoreItems(response->UsedItems);
  co_return rewards;
}

Task<> GetEventShop::UseCase::ConnectAsync(int eventId, ShopMenuType type) {
  // Without a response the tab keeps the products it had.
  if (auto response = co_await Request{.StoreType = StoreType::Google, .EventId = eventId}.ConnectAsync())
    StoreProducts(response->ShopProducts, type, false);
}

}  // namespace Api::MiniGame
