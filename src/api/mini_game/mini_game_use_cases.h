#pragma once

#include "api/common/reward_intake.h"
#include "api/mini_game/mini_game_endpoints.h"

// A game is read only while the account lists its event, which may be over. The boards of bingo and marble
// are kept in the GameDataManager.
namespace Api::MiniGame {

namespace GetBingoGame {
struct UseCase {
  static Task<> ConnectAsync();
};
}  // namespace GetBingoGame

namespace GetMarbleGame {
struct UseCase {
  static Task<> ConnectAsync();
};
}  // namespace GetMarbleGame

namespace RollDiceMarble {
struct Result {
  int DiceNum = 0;
  RewardList Rewards;
};
struct UseCase {
  // Nothing where the request's ErrorHandler took the error.
  static Task<std::optional<Result>> ConnectAsync();
};
}  // namespace RollDiceMarble

namespace GetCollect {
struct UseCase {
  // Null without such an event.
  static Task<std::shared_ptr<Response>> ConnectAsync();
};
}  // namespace GetCollect

namespace GetCollectReward {
struct UseCase {
  // Of one slot by its id; the number of slots stands for the whole collection. Nothing without an event.
  static Task<std::optional<RewardList>> ConnectAsync(int slot);
};
}  // namespace GetCollectReward

namespace GetEventShop {
struct UseCase {
  // Reads an event's products into that tab of the shop.
  static Task<> ConnectAsync(int eventId, ShopMenuType type);
};
}  // namespace GetEventShop

}  // namespace Api::MiniGame
