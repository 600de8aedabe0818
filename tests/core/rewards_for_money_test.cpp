/*
 * Checks when money or a watched advert leads to a reward. The purchase tests send orders through
 * IAPManager to a server stub, a failing server or a silent one, and count successes, payments and
 * server calls. An order that was paid but not accepted is kept, and AnnouncePaidOrdersAsync
 * offers it to the server again. The advert tests set the outcome of an advert and compare it with
 * what AdManager returns and reports. Both managers are singletons with static hooks, so what a
 * test replaces has to be put back.
 */
#include <future>

#include "api/shop/shop_endpoints.h"
#include "core/ads/ad_manager.h"
#include "core/store/iap_manager.h"
#include "data/enums/error_code.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/upward.h"
#include "master/config_masters.h"
#include "master/shop_masters.h"
#include "service_test.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// ── Purchases ──

class StoreTest : public ServiceTest {
 protected:
  StoreTest() {
    watching = IAPManager::Instance().OnPurchaseSuccessEvent().Subscribe([this] { ++successes; });
  }
  ~StoreTest() override { IAPManager::IsPaymentRefused = false; }
  // The refusal is an ordinary reply with an error code in it, so the call itself succeeds and
  // just the order is turned down.
  void RefuseWith(ErrorCode code) {
    Api::Shop::BuyIAP::Response refusal;
    refusal.ErrorCode = static_cast<uint32_t>(code);
    server.Answer<Api::Shop::BuyIAP::Request>(refusal);
  }
  // The names of what the event analytics heard.
  std::vector<std::string> Buy() {
    // Drops earlier events, so that the list returned belongs to this purchase alone.
    OutsideServices::Forget();
    auto task = IAPManager::Instance().PurchaseAsync({.ProductId = 7, .Price = 5, .Currency = "usd"});
    // The order may already have ended inside the call, and then nothing needs to be blocked any
    // more.
    EXPECT_TRUE(InputBlockController::IsBlocking() || task.Done());
    FramesUntil([&] { return task.Done(); });
    // Some orders here are meant to fail. The outcome is marked as seen instead of being fetched,
    // and the tests judge by events and counters.
    task.MarkObserved();
    EXPECT_FALSE(InputBlockController::IsBlocking());
    std::vector<std::string> told;
    for (auto& event : OutsideServices::Sent())
      if (event.service == "event-analytics") told.push_back(event.name);
    return told;
  }
  ScopedSubscription watching;
  int successes = 0;
};

TEST_F(StoreTest, OnlyWhatWasPaidAndAcceptedCounts) {
  server.Answer<Api::Shop::BuyIAP::Request>({});
  IAPManager::IsPaymentRefused = true;
  EXPECT_THAT(Buy(), ElementsAre("init_order", "payment_fail"));
  // A payment refused by the store must not reach the game server at all.
  EXPECT_EQ(server.Calls().size(), 0u);
  IAPManager::IsPaymentRefused = false;
  RefuseWith(ErrorCode::ERROR_NOT_PURCHASE_PRODUCT);
  // Here the store took the payment and the server said no. Analytics hears the same two events as
  // for a refused payment.
  EXPECT_THAT(Buy(), ElementsAre("init_order", "payment_fail"));
  EXPECT_EQ(successes, 0);
  server.Answer<Api::Shop::BuyIAP::Request>({});
  EXPECT_THAT(Buy(), ElementsAre("init_order", "in_app_pay"));
  EXPECT_EQ(server.Last<Api::Shop::BuyIAP::Request>().ProductId, 7);
  EXPECT_EQ(successes, 1);
}

// The first order is paid but can't be delivered. Buying the same product again must not charge a
// second time, so payments stays at 1. Of the two logins that follow, the first delivers the order
// and the second finds nothing left, which makes one server call and one success.
TEST_F(StoreTest, WhatWasPaidWhileTheServerWasAwayIsPaidOnceAndToldLater) {
  server.Answer<Api::Shop::BuyIAP::Request>({});
  // Nothing answers at this address, so the call fails without a reply from a server.
  auto address = std::exchange(Config::Instance()->Network.BaseURL, "http://127.0.0.1:1/");
  int payments = 0;
  auto store = std::exchange(IAPManager::PayInStore, [&](const ShopProductPacket&) {
    return Task<std::string>::FromResult(std::to_string(++payments));
  });
  Buy();
  Buy();
  IAPManager::PayInStore = store;
  EXPECT_EQ(payments, 1);
  Config::Instance()->Network.BaseURL = address;
  for (int login = 0; login < 2; ++login) Await(IAPManager::Instance().AnnouncePaidOrdersAsync());
  EXPECT_EQ(server.Calls().size(), 1u);
  EXPECT_EQ(successes, 1);
}

// Days change at 05:00 and the clock is set to 06:00 on March 5. Whoever entered the lobby two
// days ago did so on March 3, before the last change, and isn't charged. Whoever entered just now
// may pay. The day then turns during the payment, and the order must still be delivered because
// the money is already gone.
TEST_F(StoreTest, ANewDayComesBeforeThePaymentOrAfterTheDelivery) {
  server.Answer<Api::Shop::BuyIAP::Request>({});
  rows.Add<GlobalConfigMaster>({.id = 1, .Key = "WorldResetTime", .ValueString = "05:00:00"});
  ServerTime::SetNow(DateTime::Of(2024, 3, 5, 6).Ticks);
  auto enterLobby = [](int daysAgo) {
    ServerTime::EnterLobbyTime = ServerTime::NowDateTime().AddDays(-daysAgo);
  };
  int payments = 0;
  auto store = std::exchange(IAPManager::PayInStore, [&](const ShopProductPacket&) {
    enterLobby(2);  // the player stands at the till as the day begins
    return Task<std::string>::FromResult(std::to_string(++payments));
  });
  enterLobby(2);
  Buy();
  EXPECT_EQ(payments, 0);
  enterLobby(0);
  Buy();
  EXPECT_EQ(payments, 1);
  EXPECT_EQ(successes, 1);
  IAPManager::PayInStore = store;
  // The lobby time is static and would otherwise reach into the next test.
  ServerTime::EnterLobbyTime = {};
}

// As they lie on the device.
struct PaidOrder {
  FIELDS((int, ProductId))
};
// Reads the store's own save from outside. The save name and the field names have to match those
// the store writes, or the orders won't be found.
struct PaidOrders : SaveData<PaidOrders> {
  static constexpr std::string_view SaveName = "Korvane.Core.PaidOrders";
  FIELDS((std::vector<PaidOrder>, Orders))
};

// Two different refusals, one at the purchase and one at a later login, both leave the order in
// place. It counts as a success when a server finally accepts it.
TEST_F(StoreTest, APaidOrderStaysUntilItIsDelivered) {
  RefuseWith(ErrorCode::SYSTEM_MAINTENANCE);
  Buy();
  EXPECT_EQ(PaidOrders::Load().Orders.size(), 1u) << "should the game end now";
  RefuseWith(ErrorCode::ERROR_NOT_YET_SALE_TIME);
  Await(IAPManager::Instance().AnnouncePaidOrdersAsync());
  EXPECT_EQ(successes, 0);
  server.Answer<Api::Shop::BuyIAP::Request>({});
  Await(IAPManager::Instance().AnnouncePaidOrdersAsync());
  EXPECT_EQ(successes, 1);
}

// A status of 500 at the purchase leads to one new login. That login announces paid orders itself,
// so a failure there must not ask for yet another login, or the player would go round in circles.
// The order survives all this and is delivered once the server works again.
TEST_F(StoreTest, AServerThatFailsAtAPaidOrderDoesntKeepThePlayerOut) {
  TestServer failing;
  failing.Post(".*", [](auto&, auto& reply) { reply.status = 500; });
  failing.Start();
  auto address = std::exchange(Config::Instance()->Network.BaseURL, failing.Address());
  int logins = 0;
  LogInAnew = [&] {
    ++logins;
    return Task<>::FromResult();
  };
  Buy();
  EXPECT_EQ(logins, 1);
  Await(IAPManager::Instance().AnnouncePaidOrdersAsync());  // the login does this
  EXPECT_EQ(logins, 1);
  // The callback refers to a local counter, so it must be replaced before the test returns.
  LogInAnew = [] { return Task<>::FromResult(); };
  Config::Instance()->Network.BaseURL = address;
  server.Answer<Api::Shop::BuyIAP::Request>({});
  Await(IAPManager::Instance().AnnouncePaidOrdersAsync());
  EXPECT_EQ(successes, 1);
}

// The first order hangs at a server that holds back its reply, while the second goes to one that
// answers. The second must end first and be the one success.
TEST_F(StoreTest, AnOrderWithoutAReplyKeepsNoOtherWaiting) {
  auto buy = [](int productId) { return IAPManager::Instance().PurchaseAsync({.ProductId = productId}); };
  auto end = [](const auto& task) {
    FramesUntil([&] { return task.Done(); });
    task.MarkObserved();
  };
  TestServer silent;
  std::promise<void> ending;
  auto answering = ending.get_future().share();
  // The shared future is copied into the handler, and each request waits there until the promise
  // is kept.
  silent.Post(".*", [=](auto&, auto& reply) { answering.wait(), reply.status = 500; });
  silent.Start();
  auto address = std::exchange(Config::Instance()->Network.BaseURL, silent.Address());
  auto first = buy(7);
  // Gives the first order time to be sent to the silent server before the address changes for the
  // second.
  Loop::Run(0.1);
  Config::Instance()->Network.BaseURL = address;
  server.Answer<Api::Shop::BuyIAP::Request>({});
  auto second = buy(8);
  FramesUntil([&] { return second.Done() || first.Done(); });
  EXPECT_TRUE(second.Done());
  EXPECT_EQ(successes, 1);
  // Releases the waiting handler. Until then the first order can't end.
  ending.set_value();
  end(first);
  end(second);
}

// A failed purchase leaves one paid order behind. Login and lobby then announce at the same time,
// and the second has to share the first one's fate instead of sending the order again: one call,
// no success.
TEST_F(StoreTest, TheLobbyDoesntAskAgainForWhatTheLoginGetsNoAnswerTo) {
  auto address = std::exchange(Config::Instance()->Network.BaseURL, "http://127.0.0.1:1/");
  Buy();
  TestServer silent;
  std::promise<void> ending;
  // Atomic because the handler counts on the server's thread while the test reads it between
  // frames.
  std::atomic<int> calls = 0;
  silent.Post(".*", [&, answering = ending.get_future().share()](auto&, auto& reply) {
    ++calls;
    answering.wait();
    reply.status = 500;
  });
  silent.Start();
  Config::Instance()->Network.BaseURL = silent.Address();
  std::vector logins{IAPManager::Instance().AnnouncePaidOrdersAsync(),
                     IAPManager::Instance().AnnouncePaidOrdersAsync()};
  FramesUntil([&] { return calls == 1; });
  ending.set_value();
  for (auto& task : logins) FramesUntil([&] { return task.Done(); });
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(successes, 0);
  Config::Instance()->Network.BaseURL = address;
}

// ── Adverts ──

class AdvertTest : public ServiceTest {
 protected:
  AdvertTest() { ads.Initialize({AdFormat::Rewarded}); }
  // An empty list of formats and the usual result leave the singleton as other tests expect it.
  ~AdvertTest() override {
    AdManager::LocalResult = E_AdMobRewardType::Rewarded;
    ads.Initialize({});
  }
  E_AdMobRewardType Play() {
    auto playing = ads.PlayAsync("Free Adventure");
    // The frames have to run before Get, as the advert goes on with the loop. 0.6 s are enough for
    // it to end.
    Loop::Run(0.6);
    return playing.Get();
  }
  AdManager& ads = AdManager::Instance();
};

TEST_F(AdvertTest, OnlyAWatchedAdvertPays) {
  EXPECT_TRUE(ads.IsReady());
  OutsideServices::Forget();
  EXPECT_EQ(Play(), E_AdMobRewardType::Rewarded);
  std::vector<std::string> told;
  for (auto& event : OutsideServices::Sent()) told.push_back(event.name);
  EXPECT_THAT(told, ElementsAre("ta_ad_request", "ta_ad_show", "ta_ad_response", "ta_ad_close"));
  EXPECT_EQ(OutsideServices::Sent().back().values["ad_placement_name"].AsString(), "Free Adventure");
  for (auto result : {E_AdMobRewardType::Closed, E_AdMobRewardType::Failed}) {
    AdManager::LocalResult = result;
    EXPECT_EQ(Play(), result);
    EXPECT_FALSE(InputBlockController::IsBlocking());
  }
}

// No advert can be loaded here, so playing fails as long as no row grants anything. The membership
// is for product 4. Once a row with RemoveAD exists for that product, the reward comes without an
// advert. AdManager isn't initialized again in between, so it has to look at the rows when it is
// asked.
TEST_F(AdvertTest, WithoutOneTheRewardIsOnlyForMembers) {
  auto load = std::exchange(AdManager::LoadAdvert, [](AdFormat, const std::string&) {
    return Task<std::shared_ptr<Advert>>::FromResult(nullptr);
  });
  auto membership = std::make_shared<DataMembership>();
  membership->ProductId = 4;
  RepositoryMain::Instance().User.Set({.Memberships = {membership}});
  ads.Initialize({AdFormat::RewardedInterstitial});
  EXPECT_FALSE(ads.IsReady());
  EXPECT_EQ(Play(), E_AdMobRewardType::Failed);
  EXPECT_TRUE(Logged("failed to load an ad"));

  rows.Add<ShopProductBuffMaster>({.id = 1, .ProductID = 4, .RemoveAD = true, .Enable = true});
  EXPECT_TRUE(ads.IsReady());
  EXPECT_EQ(Play(), E_AdMobRewardType::Rewarded);
  AdManager::LoadAdvert = load;
}

}  // namespace
}  // namespace Korvane
