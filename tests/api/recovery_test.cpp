/*
 * Buys recovery points by watching an ad, with a stubbed server reply, and follows that reply into
 * the returned gain, the ticket model, the repository and the stored user data.
 */
#include "api/shop/shop_use_cases.h"
#include "engine_test.h"
#include "framework/data/config/server_time.h"
#include "support/game_server_stub.h"
#include "support/master_rows.h"

namespace Api::Shop {
namespace {

class RecoveryTest : public EngineTest {};

TEST_F(RecoveryTest, BoughtPointsAreStoredAndShown) {
  MasterRows rows;
  // The two buy values differ so that the gain shows which one was used: an ad gives 10, not 20.
  rows.Add<AdmissionTicketMaster>({.Id = 1,
                                   .TicketType = "Elixir",
                                   .MaxCount = 30,
                                   .ChargingTime = 300,
                                   .BuyChargeValue = 20,
                                   .BuyChargeValueAD = 10});
  rows.Add<ItemMaster>({.id = 9, .ItemType = "Elixir"});
  UserRecoveryUseCase().Set({.RecoveryType = AdmissionTicketType::Elixir, .CurrentPoint = 5});
  auto elixir = UserRecoveryUseCase().GetModel(AdmissionTicketType::Elixir);
  auto account = std::make_shared<UserDataModel>(UserDataEntity{.FreeGem = 90});
  GameServerStub server;
  RecoveryBuy::Response answer;
  answer.Target = std::make_shared<AdmissionTicketPacket>(
      AdmissionTicketPacket{.Type = AdmissionTicketType::Elixir, .Amount = 25});
  answer.DailyUseLimit = std::make_shared<DailyUseLimitPacket>(
      DailyUseLimitPacket{.ElixirChargeByGem = 2, .ElixirChargeByAd = 1});
  answer.GoodsBag = std::make_shared<GoodsBagPacket>(GoodsBagPacket{.MoonStone = 40});
  server.Answer<RecoveryBuy::Request>(answer);

  auto gain = Await(RecoveryBuy::UseCase::ConnectAsync(elixir, account, SpecificActionType::Ad));
  EXPECT_EQ(9, gain->ItemId);
  EXPECT_EQ(10, gain->Count);
  // The reply's Amount replaces the old points. Adding the gain to them would give 5 + 10 = 15.
  EXPECT_EQ(25, elixir->GetPointByTimeElapsed());
  auto stored = RepositoryMain::Instance().Recovery.Get(AdmissionTicketType::Elixir);
  EXPECT_EQ(25, stored->CurrentPoint);
  // The remaining count comes from ElixirChargeByGem (2) even though this purchase was by ad.
  EXPECT_EQ(2, stored->BuyRemainCountDayCur);
  EXPECT_EQ(40, UserDataUseCase().GetModel()->FreeGem);
  // The repository is a singleton, so what was stored here would otherwise reach later tests.
  RepositoryMain::Reset();
}

}  // namespace
}  // namespace Api::Shop
