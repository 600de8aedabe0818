#pragma once

#include "api/common/reward_intake.h"
#include "api/shop/shop_endpoints.h"
#include "data/equipment/data_item.h"
#include "data/equipment/data_membership.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/shop/shop_model.h"

// The products are read by ShopUseCase.
namespace Api::Shop {

// As it is on the day of its purchase; null for a product that is no membership.
std::shared_ptr<DataMembership> NewMembership(int productId);

// Offers to make up with onyx for the moonstones that are missing of a price. True once there are enough.
// `gotoShop` leads to more onyx.
Task<bool> ExchangeForMissing(int64_t price, AccountPtr account, std::function<void(GoodsType)> gotoShop);

namespace Info {
struct UseCase {
  // Reads one tab, or with All the regular ones. False where the request's ErrorHandler took the error.
  static Task<bool> ConnectAsync(ShopMenuType type);
};
}  // namespace Info

namespace Popup {
struct UseCase {
  // Reads the offers that pop up.
  static Task<bool> ConnectAsync();
};
}  // namespace Popup

namespace Buy {
struct UseCase {
  // Rewards are what was credited, to be shown; nothing where the request's ErrorHandler took the error.
  // Without an account the header's is credited.
  static Task<std::optional<RewardList>> ConnectAsync(int productId, AccountPtr account, int buyCount);

  // The way by which the player buys a product: asks how many where that is allowed, offers to get more of
  // what it costs where that is short, and buys. Nothing where nothing was bought, and an empty list where it comes by
  // mail, as after a purchase for money. `gotoShop` leads to more of a currency.
  static Task<std::optional<RewardList>> BuyAsync(AccountPtr account, Shared<ShopModel> shopModel,
                                                  std::function<void(GoodsType)> gotoShop,
                                                  bool isShowBuyPopup);
};
}  // namespace Buy

namespace RecoveryBuy {
struct UseCase {
  // Buys points of a ticket with moonstones or for watching an advert. Returns what was gained, to be shown;
  // nothing where the request's ErrorHandler took the error.
  static Task<std::optional<DataItem>> ConnectAsync(std::shared_ptr<UserRecoveryModel> recovery,
                                                    AccountPtr account, SpecificActionType payment);
};
}  // namespace RecoveryBuy

}  // namespace Api::Shop
