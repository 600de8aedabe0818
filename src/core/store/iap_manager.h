#pragma once

#include <functional>

#include "data/packets/shop_packets.h"
#include "engine/core/stream.h"
#include "framework/framework.h"

namespace Korvane {

// Buys products for real money.
class IAPManager {
 public:
  static IAPManager& Instance();

  // Whether it was paid and the server knows.
  Task<bool> PurchaseAsync(ShopProductPacket product);
  // After a login and in the lobby: tells the server of what was paid while it couldn't be reached.
  Task<> AnnouncePaidOrdersAsync();
  // After each purchase. The goods come by mail, so screens only refresh.
  Stream<Unit> OnPurchaseSuccessEvent() const { return _purchaseSuccess; }

  inline static bool IsPaymentRefused = false;  // in the absence of a store
  // Takes the money in the device's store. The result is the order's number, or empty where the player
  // didn't pay. A phone's shell sets this; without one nothing has to be paid.
  static std::function<Task<std::string>(ShopProductPacket product)> PayInStore;

 private:
  Subject<> _purchaseSuccess;
};

}  // namespace Korvane
