#pragma once

#include "api/common/reward_intake.h"
#include "api/karma/karma_endpoints.h"
#include "userdata/shop/shop_model.h"

// The products are read by KarmaUseCase. Results are nothing where the request's ErrorHandler took the error.
namespace Api::Karma {

struct RefreshState {
  int PaidRefreshCount = 0;  // that are left
  DateTime NextChange;       // of the products by themselves
};

namespace Info {
struct UseCase {
  static Task<std::optional<RefreshState>> ConnectAsync();
};
}  // namespace Info

namespace Refresh {
struct UseCase {
  // New products, for moonstones.
  static Task<std::optional<RefreshState>> ConnectAsync(AccountPtr account);
};
}  // namespace Refresh

namespace Buy {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(Shared<KarmaModel> product, int count,
                                                      AccountPtr account);
};
}  // namespace Buy

}  // namespace Api::Karma
