/*
 * Turns the replies of the karma shop into local state: the offer goes to KarmaUseCase, balances
 * to the account. Reading and refreshing both end in StoreOffer, which returns what is left to
 * show beside the products. Without a response each method returns before it changes anything.
 */
#include "api/karma/karma_use_cases.h"

#include "framework/data/config/server_time.h"

namespace Api::Karma {
namespace {

RefreshState StoreOffer(const auto& response) {
  std::vector<KarmaEntity> products;
  for (auto& product : response.Products)
    products.push_back({.ProductId = product.ProductId,
                        .BoughtCount = product.BoughtCount,
                        .MaxBuyCount = product.MaxBuyCount});
  // The whole offer is handed over at once, so a reply without products hands over an empty list.
  KarmaUseCase().Set(std::move(products));
  return {response.PaidRefreshCount, ServerTime::RemainTimeToNow(response.RefreshRemainTime)};
}

}  // namespace

Task<std::optional<RefreshState>> Info::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return std::nullopt;
  co_return StoreOffer(*response);
}

Task<std::optional<RefreshState>> Refresh::UseCase::ConnectAsync(AccountPtr account) {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return std::nullopt;
  account->UpdateFreeGem(response->MoonStone);
  UserDataUseCase().Update(*account);
  co_return StoreOffer(*response);
}

Task<std::optional<RewardList>> Buy::UseCase::ConnectAsync(Shared<KarmaModel> product, int count,
                                                           AccountPtr account) {
  // Coroutine parameters live in its frame, so the product and the account handles are still held
  // when the reply comes.
  auto response = co_await Request{.ProductId = product->ProductId, .PurchaseCount = count}.ConnectAsync();
  if (!response) co_return std::nullopt;
  account->UpdateKarma(response->Karma);
  UserDataUseCase().Update(*account);
  product->UpdateCount(response->BoughtCount);
  KarmaUseCase().Update(*product);
  co_return Common::UseCase::ProcessIncomingItems(response->RewardData);
}

}  // namespace Api::Karma
