#pragma once

#include "data/rewards/reward_extension.h"
#include "popups/shop/shop_products.h"

// The way from a tap on a price to the player's "thank you".
namespace Korvane::ShopPurchase {

enum class Confirmation { Ask, Given };

// The shop will open where more of that is sold.
void PointShopAt(GoodsType lacking);
// The same, and goes there.
void GoToShop(GoodsType lacking);

// Asks before so many moonstones are spent, unless the player wants no more such questions today.
Task<bool> ShowBuyConfirmPopup(int needCount);

// For goods or in the store. Gives what was credited, which is an empty list where that comes by mail, and
// nothing where nothing was bought.
Task<std::optional<std::vector<Reward>>> BuyAsync(std::shared_ptr<UserDataModel> user, ShopModelPtr shopModel,
                                                  Confirmation confirmation,
                                                  std::function<void(GoodsType)> gotoShop = GoToShop);
// The rewards; where there are none, a dialog with that text.
Task<> ShowResultAsync(std::vector<Reward> rewards,
                       std::string textKey = "SHOP_PRODUCT_BUY_COMPLETE_SUCCESS");

}  // namespace Korvane::ShopPurchase
