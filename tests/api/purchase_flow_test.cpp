/*
 * Buys products with real popups on the screen and a stubbed server, to see what happens before a
 * purchase is sent. Buy starts the purchase and leaves it waiting at its dialog, Answer runs
 * frames until the dialog is there and taps a button, and the test then looks at the task's result
 * and at the currency in wanted. The second test covers products that can be bought only after
 * another one.
 */
#include "api/shop/shop_use_cases.h"
#include "engine/io/files.h"
#include "framework/presentation/popup/popup_manager.h"
#include "support/game_server_stub.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"

namespace Api {
namespace {

// Who can't pay is asked what to do, and buys nothing.
class PurchaseFlowTest : public InterfaceTest {
 protected:
  PurchaseFlowTest() {
    Files::SetFolders(folder / "own", "sandbox/content");
    popups = std::make_unique<PopupManager>(std::make_shared<ResourcesAssetLoader>());
    popups->InitializeAsync().Get();
    account = std::make_shared<UserDataModel>(UserDataEntity{.Gold = 10, .FreeGem = 10, .PayGem = 10});
  }
  // The shop entries live in a shared repository and would otherwise still be there in the next
  // test.
  ~PurchaseFlowTest() override { RepositoryMain::Reset(); }

  void Frames(int count) {
    for (int i = 0; i < count; ++i) Loop::Frame();
  }
  // The answer to the dialog that is there now.
  void Answer(const std::string& button) {
    // The dialog needs some frames to open before its button can be found, and the tap a few more
    // to reach the waiting purchase.
    Frames(20);
    ASSERT_TRUE(popups->IsOpenedPopup());
    Tap(*popups->OpenPopups().back()->Host().Find("Window/Buttons/" + button));
    Frames(2);
  }
  // The callback notes which currency the player agreed to go and get, so wanted stays at its
  // default when the shop isn't opened.
  Task<std::optional<RewardList>> Buy(ShopProductPacket product) {
    ShopEntity entity{.Product = std::make_shared<ShopProductPacket>(std::move(product))};
    return Shop::Buy::UseCase::BuyAsync(
        account, std::make_shared<ShopModel>(entity), [this](GoodsType type) { wanted = type; }, false);
  }

  TempFolder folder;
  MasterRows rows;
  GameServerStub server;
  std::unique_ptr<PopupManager> popups;
  AccountPtr account;
  GoodsType wanted{};
};

TEST_F(PurchaseFlowTest, AShortageLeadsToTheShop) {
  for (auto currency : {GoodsType::Coin, GoodsType::Onyx}) {
    // The account holds 10 gold, so the discounted price of 11 is one too much.
    auto purchase = Buy({.PaymentType = currency, .Price = 500, .DiscountPrice = 11});
    Answer("Yes");
    EXPECT_EQ(purchase.Get(), std::nullopt);
    EXPECT_EQ(wanted, currency);
  }
  wanted = {};
  // Memory shards don't lead to a shop: even after Yes the callback isn't called, and the purchase
  // must still come to its end.
  auto purchase = Buy({.PaymentType = GoodsType::MemoryShard, .Price = 1});
  Answer("Yes");
  EXPECT_TRUE(purchase.Done());
  purchase = Buy({.PaymentType = GoodsType::Coin, .Price = 11});
  Answer("No");
  EXPECT_TRUE(purchase.Done());
  EXPECT_EQ(wanted, GoodsType());
  // A shortage is found before anything is sent, so the server has had no call at all.
  EXPECT_TRUE(server.Calls().empty());
}

TEST_F(PurchaseFlowTest, AStepWaitsForTheOneBefore) {
  ShopProductPacket step{
      .ProductId = 2, .PurchaseLimitType = PurchaseLimitType::Step, .PurchaseLimitValue = 1};
  ShopProductPacket first{
      .ProductId = 1, .MaxBuyCount = 1, .PurchaseLimitType = PurchaseLimitType::OnlyCount};
  server.Answer<Shop::Buy::Request>({});
  // BoughtCount becomes 0 and then 1, with 1 as the limit of the first product. The step can be
  // bought in the second round alone.
  for (bool isBought : {false, true}) {
    first.BoughtCount = isBought;
    ShopUseCase().Update(ShopEntity{.Product = std::make_shared<ShopProductPacket>(first)});
    EXPECT_EQ(Await(Buy(step)).has_value(), isBought);
  }
  ShopUseCase().Remove(1);
  EXPECT_TRUE(Await(Buy(step))) << "the server may list no more what is sold out";
  Frames(200);  // the toast goes
}

}  // namespace
}  // namespace Api
