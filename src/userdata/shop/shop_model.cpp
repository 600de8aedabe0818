/*
 * Decides whether a product can still be bought, and filters or ranks the products of a menu by
 * that. IsOver holds the end of the sale against the server's clock; IsBought looks at the buying
 * limit and, if it is given an account, at the memberships held. GetOffers and GetModel pass no
 * account, so there a held membership counts only through its limit.
 */
#include "userdata/shop/shop_model.h"

#include "framework/data/config/server_time.h"

namespace Korvane {

bool ShopModel::IsBought(const UserDataModel* account) const {
  if (!Product) return false;
  if (account && Product->PurchaseLimitType == PurchaseLimitType::Membership &&
      std::ranges::find(account->Memberships, Product->ProductId,
                        [](auto& held) { return held->ProductId; }) != account->Memberships.end())
    return true;
  // A MaxBuyCount of 0 sets no limit. With 3, the product is bought up at a count of 3, not at 2.
  return Product->PurchaseLimitType != PurchaseLimitType::None && Product->MaxBuyCount != 0 &&
         Product->BoughtCount >= Product->MaxBuyCount;
}

// An end that is no date never comes.
bool ShopModel::IsOver() const {
  auto end = ToDateTime(Product ? Product->SaleEndTime : 0);
  return end > DateTime() && end <= ServerTime::NowDateTime();
}

std::vector<ShopUseCase::ModelPtr> ShopUseCase::GetOffers(ShopMenuType menu) const {
  auto offers = GetAll(menu);
  std::erase_if(offers, [](auto& product) { return product->IsOver() || product->IsBought(nullptr); });
  return offers;
}

ShopUseCase::ModelPtr ShopUseCase::GetModel(ShopMenuType menu) const {
  auto products = GetAll(menu);
  // False sorts before true and IsOver is compared first: on offer, then sold out, then over.
  // Among equals the earliest wins.
  auto first = std::ranges::min_element(
      products, {}, [](auto& product) { return std::pair(product->IsOver(), product->IsBought(nullptr)); });
  return first == products.end() ? nullptr : *first;
}

void ShopUseCase::CountPurchase(int productId, int count) {
  if (auto held = _repository->Get(productId))
    held->Product->BoughtCount = static_cast<uint8_t>(held->Product->BoughtCount + count);
}

}  // namespace Korvane
