#include "api/mini_game/mini_game_use_cases.h"

#include "api/common/reply_steps.h"
#include "userdata/state/game_data_manager.h"

namespace Api::MiniGame {
namespace {

std::optional<int> RunningEvent(EventType type) {
  auto account = UserDataUseCase().GetModel();
  auto event = account ? account->GetEvent(type) : nullptr;
  return event ? std::optional(event->id) : std::nullopt;
}

}  // namespace

Task<> GetBingoGame::UseCase::ConnectAsync() {
  auto event = RunningEvent(EventType::Bingo);
  if (!event) co_return;
  Request request;
  request.EventId = *event;
  if (auto response = co_await request.ConnectAsync())
    GameDataManager::Instance().BingoGameData = response->Data;
}

Task<> GetMarbleGame::UseCase::ConnectAsync() {
  auto event = RunningEvent(EventType::Marble);
  if (!event) co_return;
  Request request;
  request.EventId = *event;
  if (auto response = co_await request.ConnectAsync())
    GameDataManager::Instance().MarbleGameData = response->Data;
}

Task<std::optional<RollDiceMarble::Result>> RollDiceMarble::UseCase::ConnectAsync() {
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
  auto event = RunningEvent(EventType::EventCollect);
  if (!event) co_return nullptr;
  Request request;
  request.EventId = *event;
  co_return co_await request.ConnectAsync();
}

Task<std::optional<RewardList>> GetCollectReward::UseCase::ConnectAsync(int slot) {
  auto event = RunningEvent(EventType::EventCollect);
  if (!event) co_return std::nullopt;
  Request request;
  request.CollectId = *event;
  request.SlotIdx = slot;
  auto response = co_await request.ConnectAsync();
  if (!response) co_return std::nullopt;
  auto rewards = Common::UseCase::ProcessIncomingItems(response->Rewards);
  StoreItems(response->UsedItems);
  co_return rewards;
}

Task<> GetEventShop::UseCase::ConnectAsync(int eventId, ShopMenuType type) {
  Request request;
  request.StoreType = StoreType::Google;
  request.EventId = eventId;
  if (auto response = co_await request.ConnectAsync()) StoreProducts(response->ShopProducts, type, false);
}

}  // namespace Api::MiniGame
