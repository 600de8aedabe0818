#include "userdata/shop/product_steps.h"

namespace Korvane {

bool IsStepBeforeBought(const ShopProductPacket& product, const UserDataModel& account) {
  if (product.PurchaseLimitType != PurchaseLimitType::Step || product.PurchaseLimitValue < 1) return true;
  auto before = ShopUseCase().GetModel(product.PurchaseLimitValue);
  if (!before) return true;  // the server leaves it out once it is sold out
  return before->Product->PurchaseLimitType != PurchaseLimitType::None && before->IsBought(&account);
}

}  // namespace Korvane
