#include "core/store/iap_manager.h"

#include "api/shop/shop_endpoints.h"
#include "core/analytics/analytics.h"
#include "core/session/session.h"
#include "core/util/project_util.h"
#include "engine/core/loop.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/popup_manager.h"
#include "userdata/device/held_save_data.h"
#include "userdata/shop/shop_model.h"

namespace Korvane {
namespace {

struct PaidOrder {
  FIELDS((int64_t, Account), (int, ProductId), (std::string, Order))
  friend bool operator==(const PaidOrder&, const PaidOrder&) = default;
};

// What the store has taken money for, and the server hasn't delivered.
struct PaidOrders : HeldSaveData<PaidOrders> {
  static constexpr std::string_view SaveName = "Korvane.Core.PaidOrders";
  FIELDS((std::vector<PaidOrder>, Orders))

  std::vector<PaidOrder> OfThisAccount() const {
    auto own = Orders;
    std::erase_if(own, [](auto& order) { return order.Account != BaseRequest::GetCommonRequest().Uuid; });
    return own;
  }
  void Settle(const PaidOrder& order) {
    if (std::erase(Orders, order)) Save();
  }
};

// An order that is paid already isn't paid again. Its number is empty where the player didn't pay, also since the device
// has no room to note that he did.
Task<PaidOrder> PayAsync(ShopProductPacket product) {
  for (auto& order : PaidOrders::Instance().OfThisAccount())
    if (order.ProductId == product.ProductId) co_return order;
  Session::EndWithTheDay();
  if (!PaidOrders::Instance().Save()) {
    PopupManager::Current()->ShowToastMessage("UI_SHOP_NO_ROOM");
    co_return PaidOrder();
  }
  PaidOrder order{BaseRequest::GetCommonRequest().Uuid, product.ProductId,
                  co_await IAPManager::PayInStore(product)};
  if (order.Order.empty()) co_return order;
  PaidOrders::Instance().Orders.push_back(order);
  PaidOrders::Instance().Save();
  co_return order;
}

// None is announced again while its answer is on the way. Who has waited for it in the background doesn't ask once more
// where none comes. What the server refuses, it may deliver later.
Task<bool> AnnounceAsync(PaidOrder order, bool isInBackground) {
  static std::vector<PaidOrder> announced;
  auto isUnderWay = [order] { return std::ranges::count(announced, order) > 0; };
  bool wasUnderWay = isUnderWay();
  co_await While(isUnderWay);
  if (std::ranges::count(PaidOrders::Instance().Orders, order) == 0) co_return true;
  if (wasUnderWay && isInBackground) co_return false;
  announced.push_back(order);
  ScopedSubscription end = Subscription::FromAction([order] { std::erase(announced, order); });
  Api::Shop::BuyIAP::Request request{.ProductId = order.ProductId, .Order = order.Order};
  request.IsInBackground = isInBackground;
  request.ErrorHandler = [=](uint32_t code) {
    LogWarning("The server refuses the paid order {} with {}", order.Order, code);
    return isInBackground;
  };
  if (!co_await request.ConnectAsync()) co_return false;
  PaidOrders::Instance().Settle(order);
  ShopUseCase().CountPurchase(order.ProductId, 1);
  co_return true;
}

}  // namespace

std::function<Task<std::string>(ShopProductPacket)> IAPManager::PayInStore = [](const ShopProductPacket&) {
  auto order = fmt::format("local-{}", DateTime::LocalNow().Ticks);
  return Task<std::string>::FromResult(IsPaymentRefused ? "" : order);
};

IAPManager& IAPManager::Instance() {
  static IAPManager instance;
  return instance;
}

Task<bool> IAPManager::PurchaseAsync(ShopProductPacket product) {
  InputBlock block;
  if (BaseRequest::GetHeaderData().OS != E_OsType::Editor) block = InputBlockController::BlockWithUsing();
  auto loading = ProjectUtil::ShowLoading();
  Analytics::ThinkingDataEventLogger.ShopStartBuyIAP(product);
  auto paid = co_await PayAsync(product);
  auto& order = paid.Order;
  std::string problem = order.empty() ? "not paid" : "";
  try {
    if (problem.empty() && !co_await AnnounceAsync(paid, false)) problem = "no reply";
  } catch (const std::exception& error) {
    Analytics::ThinkingDataEventLogger.ShopFailBuyIAP(product, order, error.what());
    throw;
  }
  if (!problem.empty()) {
    Analytics::ThinkingDataEventLogger.ShopFailBuyIAP(product, order, problem);
    co_return false;
  }
  Analytics::FirebaseEventLogger.ShopBuyIAP(product, order);
  Analytics::AdjustEventLogger.ShopBuyIAP(product, order);
  Analytics::ThinkingDataEventLogger.ShopBuyIAP(product, order);
  _purchaseSuccess.Publish();
  co_return true;
}

Task<> IAPManager::AnnouncePaidOrdersAsync() {
  auto announce = [](IAPManager* self, PaidOrder order) -> Task<> {
    if (co_await AnnounceAsync(order, true)) self->_purchaseSuccess.Publish();
  };
  std::vector<Task<>> all;
  for (auto& order : PaidOrders::Instance().OfThisAccount()) all.push_back(Launch(announce, this, order));
  // The others go on where one gets no reply.
  co_await Until([all] { return std::ranges::all_of(all, &Task<>::Done); });
}

}  // namespace Korvane
