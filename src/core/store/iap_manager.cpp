#include "core/store/iap_manager.h"

#include "api/shop/shop_endpoints.h"
#include "core/analytics/analytics.h"
#include "core/util/project_util.h"
#include "framework/presentation/input/input_block_controller.h"

namespace Korvane {
namespace {

// The server delivers what it hears of here.
Task<bool> AnnounceAsync(int productId) {
  co_return co_await Api::Shop::BuyIAP::Request{.ProductId = productId}.ConnectAsync() != nullptr;
}

}  // namespace

IAPManager& IAPManager::Instance() {
  static IAPManager instance;
  return instance;
}

Task<> IAPManager::PurchaseAsync(ShopProductPacket product) {
  InputBlock block;
  if (BaseRequest::GetHeaderData().OS != E_OsType::Editor) block = InputBlockController::BlockWithUsing();
  auto loading = ProjectUtil::ShowLoading();
  Analytics::ThinkingDataEventLogger.ShopStartBuyIAP(product);
  auto order = co_await PayInStore(product);
  std::string problem = order.empty() ? "not paid" : "";
  try {
    if (problem.empty() && !co_await AnnounceAsync(product.ProductId)) problem = "no reply";
  } catch (const std::exception& error) {
    Analytics::ThinkingDataEventLogger.ShopFailBuyIAP(product, order, error.what());
    throw;
  }
  if (!problem.empty()) {
    Analytics::ThinkingDataEventLogger.ShopFailBuyIAP(product, order, problem);
    co_return;
  }
  Analytics::FirebaseEventLogger.ShopBuyIAP(product, order);
  Analytics::AdjustEventLogger.ShopBuyIAP(product, order);
  Analytics::ThinkingDataEventLogger.ShopBuyIAP(product, order);
  _purchaseSuccess.Publish();
}

}  // namespace Korvane
