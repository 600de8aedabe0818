#pragma once

#include "api/common/reward_intake.h"
#include "api/gacha/gacha_endpoints.h"

namespace Api::Gacha {

namespace Info {
struct UseCase {
  // Reads the banners, for GachaUseCase. False where the request's ErrorHandler took the error.
  static Task<bool> ConnectAsync();
};
}  // namespace Info

namespace Buy {
struct Result {
  RewardList Rewards;  // the summoned ones first
  std::vector<int> PickupIds;
};
struct UseCase {
  // Summons from a banner; `type` is its own. Nothing where the request's ErrorHandler took the error.
  static Task<std::optional<Result>> ConnectAsync(int productId, int count, AccountPtr account,
                                                  InventoryType type, bool isForAdvert = false);
};
}  // namespace Buy

namespace ExchangeOnyx {
struct UseCase {
  // Turns so many onyx into moonstones. False where the request's ErrorHandler took the error.
  static Task<bool> ConnectAsync(int count, AccountPtr account);
};
}  // namespace ExchangeOnyx

}  // namespace Api::Gacha
