#pragma once

#include <gmock/gmock.h>

#include "api/user/user_endpoints.h"
#include "data/enums/error_code.h"
#include "framework/data/util/device_calendar.h"
#include "master/config_masters.h"
#include "server/game_server.h"
#include "support/http_server.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"

// The real game server beside a test, with the master tables that the test fills. Its answers come from an
// account that survives Restart.
//
//   TEST_F(ShopTest, …) {
//     SignIn();
//     account().Goods.Coin = 100;
//     Api::Shop::Buy::Request purchase{.ProductId = 5, .BuyCount = 1};
//     EXPECT_EQ(Call(purchase)->GoodsBag->Coin, 40);
//     EXPECT_EQ(RefusalOf(purchase), Korvane::ErrorCode::ERROR_NOT_ENOUGHT_GOLD);
class GameServerTest : public testing::Test {
 protected:
  GameServerTest() {
    SetClock(Tarsel::DateTime::Of(2026, 3, 4, 12));  // so that no new day begins meanwhile
    Restart();
  }
  ~GameServerTest() override {
    Tarsel::DeviceCalendar = nullptr;
    Tarsel::BaseRequest::GetCommonRequest() = {};
    Tarsel::Config::SetInstance(nullptr);
  }

  void Restart() {
    server.reset();
    server = std::make_unique<Sandbox::GameServer>(Sandbox::GameServer::Settings{
        .contentFolder = folder / "web", .accountFile = folder / "account.json", .seed = 1});
    auto config = std::make_shared<Tarsel::Config>();
    config->Network.BaseURL = server->Address() + "api/";
    Tarsel::Config::SetInstance(config);
  }

  // The computer's.
  static void SetClock(Tarsel::DateTime time) {
    Tarsel::DeviceCalendar = [time] { return time; };
  }

  // As the title screen does it.
  void SignIn(const std::string& memberId = "member") {
    Api::User::GetAuthInfo::Request request;
    request.VID = memberId;
    request.SessionKey = "token of " + memberId;
    auto& common = Tarsel::BaseRequest::GetCommonRequest();
    common.Uuid = engine::Await(request.ConnectAsync())->AccountIdx;
    common.SessionToken = request.SessionKey;
  }
  Sandbox::Account& account() { return server->CurrentAccount(); }

  template <class Request>
  static auto Call(const Request& request) {
    return engine::Await(request.ConnectAsync());
  }
  // SUCCESS for a call that is granted.
  template <class Request>
  static Korvane::ErrorCode RefusalOf(const Request& request) {
    try {
      Call(request);
    } catch (const Tarsel::CompletedException& error) {
      return static_cast<Korvane::ErrorCode>(error.Inner().Code());
    }
    return Korvane::ErrorCode::SUCCESS;
  }

  void SetConfig(const std::string& key, const std::string& text, int number = 0) {
    rows.Add<Korvane::GlobalConfigMaster>({.Key = key, .ValueString = text, .ValueInt = number});
  }

  engine::TempFolder folder;
  MasterRows rows;
  std::unique_ptr<Sandbox::GameServer> server;
};
