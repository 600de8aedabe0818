#pragma once

#include "ui/buttons/ui_button.h"
#include "ui/extension/ui_extension.h"
#include "userdata/shop/shop_model.h"

namespace Korvane {

using ShopModelPtr = Shared<ShopModel>;
using ShopModels = std::vector<ShopModelPtr>;

// What every screen that sells says about a product.
namespace ShopProducts {

// "Atlas_Shop/Product_1"
Icon PictureAt(const std::string& path);
// Its limit is renewed every day, week or month.
bool IsLimitedByPeriod(const ShopProductPacket& product);
int PurchasesLeft(const ShopProductPacket& product);
// "2/3", with the period where the limit has one; empty without a limit.
std::string LimitText(const ShopProductPacket& product);

// Counts down to the renewal of the limit or the end of the sale; the block is hidden where there is neither.
void ShowDeadline(const Ptr<Label>& label, const ShopProductPacket& product);

// The mark of what comes on top, on the product's price. Hidden for none, and for a product without a sign
// for it.
void ShowBonus(UIBuyButton& button, const ShopProductPacket& product, int amount);

}  // namespace ShopProducts
}  // namespace Korvane
