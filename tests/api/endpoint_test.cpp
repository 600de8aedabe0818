/*
 * Sends requests through their endpoints to a stubbed game server and checks both directions:
 * fields arrive as they were set, and the answer comes back with its type. The second test sets
 * the last lobby entry two days back and checks which calls still get their reply and which end in
 * Cancelled after MoveToLobby. The hooks and times it changes are global, so it puts them back at
 * its end.
 */
#include "api/common/endpoint.h"

#include <gmock/gmock.h>

#include "api/adventure/adventure_endpoints.h"
#include "api/battle/battle_endpoints.h"
#include "api/durirude/durirude_endpoints.h"
#include "api/equip/equip_endpoints.h"
#include "api/event/event_endpoints.h"
#include "api/gacha/gacha_use_cases.h"
#include "api/hero/hero_endpoints.h"
#include "api/item/item_endpoints.h"
#include "api/karma/karma_endpoints.h"
#include "api/mail/mail_endpoints.h"
#include "api/mini_game/mini_game_endpoints.h"
#include "api/mission/mission_endpoints.h"
#include "api/shop/shop_use_cases.h"
#include "api/team/team_endpoints.h"
#include "api/user/user_endpoints.h"
#include "api/world/world_endpoints.h"
#include "framework/data/config/server_time.h"
#include "framework/upward.h"
#include "support/game_server_stub.h"

namespace Api {
namespace {

TEST(EndpointTest, ACallGoesThereAndBack) {
  GameServerStub server;
  Battle::ClearRoom::Request request;
  request.GainStars = {true, false};
  Battle::ClearRoom::Response answer;
  answer.ClearType = RoomClearType::WorldClear;
  answer.UseTicket = std::make_shared<AdmissionTicketPacket>();
  answer.UseTicket->Amount = 7;
  server.Answer<Battle::ClearRoom::Request>(answer);

  auto response = Await(request.ConnectAsync());
  EXPECT_EQ(response->ClearType, RoomClearType::WorldClear);
  EXPECT_EQ(response->UseTicket->Amount, 7);
  // NewTeam was not set in the answer, so it has to come back as null and not as an empty record.
  EXPECT_EQ(response->NewTeam, nullptr);
  EXPECT_THAT(server.Last<Battle::ClearRoom::Request>().GainStars, testing::ElementsAre(true, false));
}

// A run goes on past the daily reset, and an advert that was watched pays. Most other calls send the player
// to the lobby first.
TEST(EndpointTest, AfterTheDailyReset) {
  GameServerStub server;
  server.Answer<Battle::End::Request>({});
  server.Answer<User::Lobby::Request>({});
  server.Answer<Shop::RecoveryBuy::Request>({});
  server.Answer<Gacha::Buy::Request>({});
  bool toLobby = false;
  MoveToLobby = [&] { toLobby = true; };
  GlobalConfigText = [](const std::string&, const std::string&) { return "00:00:00"; };
  ServerTime::SetNow(DateTime::LocalNow().Ticks);
  // Two days back, so that a midnight lies between the lobby entry and now at whatever hour the
  // test runs.
  ServerTime::EnterLobbyTime = ServerTime::NowDateTime().AddDays(-2);

  EXPECT_NE(Await(Battle::End::Request().ConnectAsync()), nullptr);
  EXPECT_NE(Await(User::Lobby::Request().ConnectAsync()), nullptr);
  Await(Shop::RecoveryBuy::UseCase::ConnectAsync(nullptr, nullptr, SpecificActionType::Ad));
  Await(Gacha::Buy::UseCase::ConnectAsync(1, 1, nullptr, InventoryType::Revenant, true));
  EXPECT_FALSE(toLobby);
  // No answer is registered for this request, since it is expected to end in Cancelled and not in
  // a reply.
  EXPECT_THROW(Await(Mail::GetMail::Request().ConnectAsync()), Cancelled);
  EXPECT_TRUE(toLobby);

  // The EXPECT checks above don't leave the test when they fail, so these lines are reached then
  // too, and later tests in the same process start with plain hooks.
  ServerTime::EnterLobbyTime = {};
  MoveToLobby = [] {};
  GlobalConfigText = [](const std::string&, const std::string& fallback) { return fallback; };
}

}  // namespace
}  // namespace Api
