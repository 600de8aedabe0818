/*
 * Buys in the shop, summons, refreshes karma, opens packages and collects mail, and checks that
 * the player's data matches the server's account afterwards. The fixture fills one shop menu and
 * replaces the dialogs for quantity and gem exchange with functions that answer at once and keep a
 * record. Shop::Info has to be called before Buy, which looks the product up among those that were
 * loaded. Karma and mail also check what changes when a day passes or another device was faster.
 */
#include "account_test.h"
#include "api/gacha/gacha_use_cases.h"
#include "api/item/item_use_cases.h"
#include "api/karma/karma_use_cases.h"
#include "api/mail/mail_use_cases.h"
#include "api/shop/shop_use_cases.h"
#include "master/shop_masters.h"
#include "master/summon_masters.h"
#include "support/game_server_stub.h"
#include "support/summon_rows.h"
#include "userdata/device/user_game_save_data.h"

namespace Api {
namespace {

using testing::ElementsAre;

class PurchaseTest : public AccountTest {
 protected:
  // The functions read count when they are called, so a test can change the answer between two
  // purchases.
  PurchaseTest() {
    rows.Add<ShopTapMenuMaster>({.id = 3, .MenuType = "Standard", .Enable = true});
    AddProduct({.id = 30, .GoodsType = "Coin", .Price = 50, .DiscountPrice = 40});
    AddProduct({.id = 31, .BannerType = "Membership", .ConditionType = "Membership.30", .GoodsType = "Coin"});
    AddProduct({.id = 32, .GoodsType = "Moonstone", .Price = 900});
    AddProduct({.id = 33, .GoodsType = "IAP", .Price = 5});
    AddProduct({.id = 34, .ConditionType = "Step.33", .GoodsType = "Coin"});
    AskPurchaseCount = [this](auto&&, auto&&) { return Task<int>::FromResult(count); };
    AskGemExchange = [this](const std::string& text, int64_t, int64_t) {
      asked.push_back(text);
      return Task<bool>::FromResult(true);
    };
    ReportShopBuy = [this](auto& product) { reported.push_back(product.Product->ProductId); };
  }
  // The hooks are global and hold a pointer to this fixture, so they must be replaced before it
  // goes.
  ~PurchaseTest() override {
    ReportShopBuy = [](auto&&) {};
    AskPurchaseCount = [](auto&&, auto&&) { return Task<int>::FromResult(1); };
    AskGemExchange = [](auto&&, auto&&, auto&&) { return Task<bool>::FromResult(false); };
  }
  // Takes the row by value and adds what the products share: the menu with id 3, reward group 10
  // and being enabled.
  void AddProduct(ShopProductInfoMaster row) {
    row.TapMenuID = 3;
    row.RewardGroupID = 10;
    row.Enable = true;
    rows.Add(row);
  }
  std::optional<RewardList> Buy(int productId) {
    auto product = ShopUseCase().GetModel(productId);
    return Await(Shop::Buy::UseCase::BuyAsync(user, product, nullptr, true));
  }

  int count = 1;
  std::vector<std::string> asked;
  std::vector<int> reported;
};

TEST_F(PurchaseTest, WhatIsBoughtIsThere) {
  Enter();
  EXPECT_TRUE(Await(Shop::Info::UseCase::ConnectAsync(ShopMenuType::All)));
  // All five products are listed, the ones with a condition included.
  EXPECT_EQ(ShopUseCase().GetCount(ShopMenuType::Standard), 5);
  count = 3;
  EXPECT_EQ(Buy(30)->front()->CauseType, CauseType::PurchaseProduct);
  // The discounted price counts, not the full 50: 1000 - 120 + 15 + 300 gives 1195.
  EXPECT_EQ(user->Gold, 1000 - 3 * 40 + 3 * 5 + 3 * 100) << "the price, the product, and three new levels";
  ExpectSameAccount();
  // A quantity of 0 means that the player gave up: there is no reward list and no report. The
  // purchase of three before it was reported once, not three times.
  count = 0;
  EXPECT_EQ(Buy(30), std::nullopt);
  EXPECT_THAT(reported, ElementsAre(30));

  // The count is still 0 here, so a membership must be bought without regard to the quantity
  // dialog.
  Buy(31);
  ASSERT_EQ(user->Memberships.size(), 1u);
  // The cast compares the part that the server knows and leaves out what the local model adds.
  EXPECT_EQ(ToJson(static_cast<MembershipPacket&>(*user->Memberships[0])),
            ToJson(account().Memberships.at(0)));
  // The product's condition names 30 and the purchase uses up the first step at once, so 29
  // remain.
  EXPECT_EQ(user->Memberships[0]->RemainStep, 29);
  ExpectSameAccount();
}

TEST_F(PurchaseTest, OnyxMakesUpForMissingMoonstones) {
  Enter();
  Await(Shop::Info::UseCase::ConnectAsync(ShopMenuType::All));
  // The first purchase takes 900 of the 1000 moonstones and asks nothing. The second finds 100, is
  // 800 short, asks once, and takes the 800 from PayGem one for one.
  Buy(32);
  EXPECT_THAT(asked, ElementsAre());
  Buy(32);
  EXPECT_EQ(user->PayGem, 1000 - 800);
  EXPECT_EQ(asked.size(), 1u);
  ExpectSameAccount();
}

TEST_F(PurchaseTest, RecordsThatAServerSendsEmptySayNothing) {
  Enter();
  GameServerStub stub;
  // The membership in this reply has nothing but defaults, so its own ProductId says nothing; the
  // model must still end up with 31.
  stub.Answer<Shop::Buy::Request>({.ProductId = 31, .Membership = std::make_shared<MembershipPacket>()});
  Await(Shop::Buy::UseCase::ConnectAsync(31, user, 1));
  EXPECT_EQ(user->Memberships.at(0)->ProductId, 31);
  // A pickup record that is there but empty has to read like none, so the model keeps a null
  // pointer.
  stub.Answer<Gacha::Info::Request>(
      {.Products = {{.GachaID = 1, .PickupTargetInfo = std::make_shared<GachaPickupTargetPacket>()}}});
  Await(Gacha::Info::UseCase::ConnectAsync());
  EXPECT_EQ(GachaUseCase().GetModel(1)->PickupTargetInfo, nullptr) << "no choice among heroes";
}

TEST_F(PurchaseTest, MoreElixir) {
  Enter();
  auto gain = Await(Shop::RecoveryBuy::UseCase::ConnectAsync(elixir, user, SpecificActionType::Moonstone));
  EXPECT_EQ(gain->Count, 6);
  EXPECT_EQ(elixir->BuyRemainCountDayCur, 1);
  // The elixir starts at 12, and the 6 gained are added to it.
  EXPECT_EQ(elixir->GetPointByTimeElapsed(), 12 + 6);
  ExpectSameAccount();
}

TEST_F(PurchaseTest, SummonsKarmaAndPackages) {
  AddSummonBanner(rows, "Standard", 12);
  rows.Add<ShopKarmaMaster>({.id = 8, .TargetGroupKey = 10, .Prob = 1, .Price = 30, .BuyLimitCount = 5});
  SetConfig("KarmaShopConfig", R"({"PaidRefreshLimitCount":2,"DrawProductCount":1})");
  rows.Add<ConsumableApplyMaster>({.Id = 2, .ApplyType = "NormalReward", .ApplyValue = 10});
  Enter();

  EXPECT_TRUE(Await(Gacha::Info::UseCase::ConnectAsync()));
  EXPECT_EQ(GachaUseCase().GetModel(1)->ItemPrice10, 9);
  auto summon = Await(Gacha::Buy::UseCase::ConnectAsync(1, 10, user, InventoryType::Revenant));
  EXPECT_EQ(summon->Rewards.size(), 10u);
  Await(Gacha::Buy::UseCase::ConnectAsync(1, 1, user, InventoryType::Revenant));
  // The summons for heroes have used up their free one, while equipment has a free summon of its
  // own that is still there.
  EXPECT_FALSE(user->IsAvailableFreeGacha({InventoryType::Revenant}));
  EXPECT_TRUE(user->IsAvailableFreeGacha({InventoryType::Equipment}));
  ExpectSameAccount();

  // This number counts the paid refreshes that are left, so it starts at the limit of 2 and falls
  // with each refresh.
  EXPECT_EQ(Await(Karma::Info::UseCase::ConnectAsync())->PaidRefreshCount, 2);
  EXPECT_EQ(Await(Karma::Refresh::UseCase::ConnectAsync(user))->PaidRefreshCount, 1);
  auto product = KarmaUseCase().GetModel(8);
  // Two of the five allowed are bought, which leaves the 3 checked next.
  Await(Karma::Buy::UseCase::ConnectAsync(product, 2, user));
  EXPECT_EQ(KarmaUseCase().GetModel(8)->BoughtCount, 3);  // that are left
  ExpectSameAccount();
  // After a day both the refreshes and the product's limit are full again. The new numbers come
  // with Info, so it has to be asked before the model is read.
  server->PassTime(TimeSpan::FromDays(1));
  EXPECT_EQ(Await(Karma::Info::UseCase::ConnectAsync())->PaidRefreshCount, 2);
  EXPECT_EQ(KarmaUseCase().GetModel(8)->BoughtCount, 5);

  // The package holds others of its kind.
  Await(Item::UseConsumeItem::UseCase::ConnectAsync(2, 3));
  Await(Item::UseSelectConsumeItem::UseCase::ConnectAsync(2, 2, 1));
  ExpectSameAccount();
}

TEST_F(PurchaseTest, MailsAreCollected) {
  Enter();
  std::vector<int64_t> lit;
  // Works out the badge in the same moment as the call, from the newest mail and the rewards still
  // waiting, and keeps each result in order.
  UpdateMailBadge = [&](int64_t newest) {
    bool isLit =
        UserGameSaveData::Instance().LastMailIdx < newest || GameDataManager::Instance().MailRewardCount > 0;
    lit.push_back(isLit);
  };
  for (int i : {1, 2, 3})
    account().Mails.push_back({.MailIdx = 1000 + i,
                               .Title = "Hello",
                               .AttachedItems = R"([{"RewardType":2,"Param1":1,"Param2":7}])"});
  account().Mails.push_back({.MailIdx = 1004, .Title = "News"});
  auto mails = Await(Mail::GetMail::UseCase::ConnectAsync());
  EXPECT_EQ(mails->size(), 4u);
  // Four mails, but the news has nothing attached.
  EXPECT_EQ(GameDataManager::Instance().MailRewardCount, 3);

  // Another device has been faster with the second.
  account().Mails.at(1).ReadTime = server->Now().Ticks;
  // The second mail has been read already. It is returned as failed, and the first is still paid
  // out instead of the whole call being refused.
  auto collected = Await(Mail::RewardGet::UseCase::ConnectAsync({1001, 1002}));
  EXPECT_EQ(collected->Rewards.size(), 1u);
  EXPECT_THAT(collected->FailedIds, ElementsAre(1002));
  ExpectSameAccount();
  // After the collection the badge is still lit, since 1003 has a reward to give.
  EXPECT_THAT(lit, ElementsAre(true, true));

  Await(Mail::RewardGet::UseCase::ConnectAsync({1003}));
  Await(Mail::Delete::UseCase::ConnectAsync({1003}));
  EXPECT_EQ(Await(Mail::GetMail::UseCase::ConnectAsync())->size(), 3u);
  // The badge goes out at the end: no reward is waiting, and no mail is newer than the last one
  // seen.
  EXPECT_THAT(lit, ElementsAre(true, true, true, false));
  // The function refers to the local list lit, so it must not outlive this test.
  UpdateMailBadge = [](int64_t) {};
}

}  // namespace
}  // namespace Api
