#pragma once

#include "api/common/reward_intake.h"
#include "api/item/item_endpoints.h"

// The contents, to be shown; nothing where the request's ErrorHandler took the error.
namespace Api::Item {

namespace UseConsumeItem {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(int itemId, int count);
};
}  // namespace UseConsumeItem

namespace UseSelectConsumeItem {
struct UseCase {
  // A package of which the player has chosen one entry.
  static Task<std::optional<RewardList>> ConnectAsync(int itemId, int selectId, int selectCount);
};
}  // namespace UseSelectConsumeItem

}  // namespace Api::Item
