/*
 * Tests the server beneath the game rules: sessions, saving, faults on demand, commands, clock
 * changes, files and the turn of the day. Calls go over HTTP as the client sends them, while the
 * tests reach into the same server through account(), trouble, Obey, PassTime and SetClock.
 * Restart ends all sessions, so a test has to sign in again before its next call. Some tests write
 * values into the account in the form in which older data has them, to see that the server copes.
 */
#include "support/game_server_test.h"

#include <regex>

#include "api/env/connect.h"
#include "api/hero/hero_endpoints.h"
#include "engine/io/full_disk.h"
#include "framework/data/assets/file_downloader.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"

namespace Sandbox {
namespace {

using Api::Front::KeepAlive::Request;
using Login = Api::User::Login::Request;
using SetNickname = Api::User::SetNickName::Request;

class ServerTest : public GameServerTest {};

TEST_F(ServerTest, AnAccountSurvivesARestart) {
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
  rows.Add<RevenantMaster>({.id = 11, .GroupKey = 1, .MaxLevel = 10});
  rows.Add<AccountInitialRewardMaster>({.Id = 1, .RewardType = "Revenant", .param1 = "11", .param2 = "1"});
  rows.Add<AccountInitialRewardMaster>({.Id = 2, .RewardType = "Goods", .param1 = "Coin", .param2 = "100"});
  // A new account has 100 coins and a level costs 60. The first level-up leaves 40, and the second
  // has to be refused.
  rows.Add<RevenantLevelTableMaster>(
      {.Id = 1, .GroupKey = 1, .Level = 1, .RewardType = "Goods", .Param1 = "Coin", .Param2 = 60});
  rows.Add<RevenantLevelTableMaster>(
      {.Id = 2, .GroupKey = 1, .Level = 2, .RewardType = "Goods", .Param1 = "Coin", .Param2 = 60});
  SignIn();
  Call(SetNickname{.Nickname = "Mira"});
  auto hero = Call(Api::Hero::GetRevenants::Request())->Revenants.at(0);
  Api::Hero::LevelUp::Request levelUp{.TargetIdx = hero.RevenantIdx, .Count = 1};
  EXPECT_EQ(Call(levelUp)->GoodsBag->Coin, 40);
  EXPECT_EQ(RefusalOf(levelUp), ErrorCode::ERROR_NOT_ENOUGHT_GOLD);

  Restart();
  // The session ends with the server, but the account doesn't: after signing in again the name,
  // level and coins are as before.
  EXPECT_EQ(RefusalOf(Login()), ErrorCode::SYSTEM_INVALID_SESSION_KEY);
  SignIn();
  EXPECT_EQ(Call(Login())->Account.Nickname, "Mira");
  EXPECT_EQ(Call(Api::Hero::GetRevenants::Request())->Revenants.at(0).Level, 2);
  EXPECT_EQ(account().Goods.Coin, 40);

  // Another member gets an account of their own without a name. The names of the others are still
  // taken.
  SignIn("somebody else");
  EXPECT_EQ(Call(Login())->Account.Nickname, "");
  EXPECT_EQ(RefusalOf(SetNickname{.Nickname = "Mira"}), ErrorCode::ERROR_ALREADY_EXIST_NICKNAME);
}

TEST_F(ServerTest, AMembersIdAloneOpensNoAccount) {
  SignIn();
  Api::User::GetAuthInfo::Request stranger{.VID = account().MemberId, .SessionKey = "another"};
  EXPECT_EQ(RefusalOf(stranger), ErrorCode::SYSTEM_INVALID_SESSION_KEY);
  EXPECT_EQ(RefusalOf(Login()), ErrorCode::SUCCESS);
  account().MemberKey.clear();  // as older servers stored it
  // Signing in gives the account a key again, so the id with a wrong key is refused here as well.
  SignIn();
  EXPECT_EQ(RefusalOf(stranger), ErrorCode::SYSTEM_INVALID_SESSION_KEY);
}

TEST_F(ServerTest, KnowsEveryCallThatTheClientDeclares) {
  size_t count = 0;
  // Finds the first quoted text after ENDPOINT. [^"]* also runs over line breaks, so a declaration
  // may be spread over several lines.
  std::regex declaration(R"(ENDPOINT[^"]*"([^"]+)\")");
  // The path is relative, so the test has to run in the root of the source tree.
  for (auto& path : Files::List("src/api", true)) {
    if (!path.ends_with("_endpoints.h")) continue;
    auto text = Files::Read("src/api/" + path).value();
    for (std::sregex_iterator call(text.begin(), text.end(), declaration), end; call != end;
         ++call, ++count) {
      auto apiName = (*call)[1].str();
      SignIn();  // anew, as one of them deletes the account
      try {
        // Sends an empty request under each name. Most other errors are fine here, as the calls
        // lack their arguments: only the code for a call that the server doesn't know counts as a
        // failure.
        Await(BaseRequest::Connect<BaseResponse>(BaseRequest(), apiName));
      } catch (const CompletedException& error) {
        EXPECT_NE(error.Inner().Code(), static_cast<int>(ErrorCode::SYSTEM_NOT_IMPLEMENTED_CLASS)) << apiName;
      }
    }
  }
  // Keeps the test from passing when the search finds no declarations at all.
  EXPECT_GT(count, 80u);
}

TEST_F(ServerTest, TroubleComesAsAskedFor) {
  SignIn();
  // A fault is used up by the call it strikes, so the second request goes through.
  server->trouble.ErrorCode = 1004;
  EXPECT_EQ(RefusalOf(Request()), ErrorCode::ERROR_NOT_ENOUGHT_STAMINA);
  EXPECT_EQ(RefusalOf(Request()), ErrorCode::SUCCESS);
  server->trouble.BreakOff = true;
  EXPECT_THROW(Call(Request()), NoReplyException);
  server->trouble.HttpStatus = 503;
  EXPECT_EQ(static_cast<int>(RefusalOf(Request())), 503);
  // The first part of the version that differs decides on the code. A required version below the
  // client's own is no obstacle.
  for (auto [version, code] : {std::pair("2.0.0", ErrorCode::SYSTEM_MISMACH_VERSION_HEIGHT),
                               {"1.8.0", ErrorCode::SYSTEM_MISMACH_VERSION_MIDDLE},
                               {"1.7.1", ErrorCode::SYSTEM_MISMACH_VERSION_LOW},
                               {"1.6.9", ErrorCode::SUCCESS}}) {
    server->trouble.RequiredVersion = version;
    EXPECT_EQ(RefusalOf(Request()), code) << version;
  }
  auto command = [&](std::string words) {
    return Await(SendHttp({.url = server->Address() + "command", .post = std::move(words)}));
  };
  // The commands still get their replies while a broken connection and maintenance are waiting, so
  // these faults are kept for the game's calls.
  EXPECT_TRUE(command(R"(["BreakOff", "true"])").Good());
  EXPECT_TRUE(command(R"(["Maintenance", "true"])").Good());
  EXPECT_TRUE(command(R"(["Delay", "50"])").Good());
  EXPECT_EQ(command(R"(["fail", "No/SuchCall"])").body, "there is no call No/SuchCall");
  // The broken connection comes first and maintenance with the call after it, so each is used up
  // separately.
  EXPECT_THROW(Call(Request()), NoReplyException);
  EXPECT_EQ(RefusalOf(Request()), ErrorCode::SYSTEM_MAINTENANCE);
  EXPECT_EQ(server->trouble.Delay, 50);
}

TEST_F(ServerTest, ACallWhoseReplyIsLostHasBeenPaid) {
  rows.Add<RevenantMaster>({.id = 11, .GroupKey = 1, .MaxLevel = 10});
  for (int level = 1; level < 10; ++level)
    rows.Add<RevenantLevelTableMaster>(
        {.Id = level, .GroupKey = 1, .Level = level, .RewardType = "Goods", .Param1 = "Coin", .Param2 = 10});
  // Commands work before anybody has signed in. The hero is there when the account is opened.
  server->Obey({"give", "hero", "11"});
  SignIn();
  Api::Hero::LevelUp::Request levelUp{.TargetIdx = account().Heroes.at(0).RevenantIdx, .Count = 1};
  // A failure "before" leaves the 100 coins alone. One "after" has done the work, so 10 are gone
  // although no reply came. Sending the call again buys another level and isn't taken for a
  // repetition.
  for (auto [when, coinsAfterLoss] : {std::pair("before", 100), {"after", 90}}) {
    server->Obey({"set", "Coin", "100"});
    server->Obey({"fail", levelUp.ApiName, when});
    EXPECT_THROW(Call(levelUp), NoReplyException) << when;
    EXPECT_EQ(account().Goods.Coin, coinsAfterLoss) << when;
    EXPECT_EQ(Call(levelUp)->GoodsBag->Coin, coinsAfterLoss - 10) << when;
  }
}

TEST_F(ServerTest, CommandsShapeTheAccountOrLeaveItAlone) {
  rows.Add<WorldMaster>({.World = 1, .WorldType = "Gloomrift"});
  rows.Add<WorldMaster>({.World = 2, .WorldType = "Gloomrift", .OpenWorldId = 1});
  // World 2 is opened by world 1, so clearing it has to clear world 1 too.
  server->Obey({"clear", "2"});
  server->Obey({"set", "Info.Level", "7"});
  // A misspelt field and a path into a list are both refused with an exception, and the level
  // stays at 7.
  for (std::string path : {"Info.Levle", "Heroes.0.Level"})
    EXPECT_THROW(server->Obey({"set", path, "9"}), std::invalid_argument) << path;
  SignIn();
  EXPECT_EQ(Call(Login())->Account.Level, 7);
  EXPECT_THAT(account().ClearedWorlds, testing::ElementsAre(1, 2));
}

TEST_F(ServerTest, OnAFullDiskPlayGoesOnAndIsSavedOnceThereIsRoom) {
  SignIn();
  // The unsaved change is written in the first turn when the server next answers calls and in the
  // second when it shuts down. The names differ so that the first turn's file can't satisfy the
  // second.
  for (bool isOver : {false, true}) {
    SetDiskFull(true);
    auto name = isOver ? "Mira" : "Nora";
    account().Info.Nickname = "";
    EXPECT_EQ(RefusalOf(SetNickname{.Nickname = name}), ErrorCode::SUCCESS);
    EXPECT_TRUE(Await(SendHttp({.url = server->Address() + "pictures/Event/Icon_1.png"})).Good());
    SetDiskFull(false);
    if (isOver)
      Restart();
    else
      server->AnswerCalls();
    EXPECT_THAT(Files::Read(folder / "account.json").value(), testing::HasSubstr(name));
  }
  // A name of 300 characters is longer than common file systems allow, so this picture can't be
  // stored under it, but it has to be served.
  EXPECT_TRUE(
      Await(SendHttp({.url = server->Address() + "pictures/" + std::string(300, 'a') + ".png"})).Good());
}

TEST_F(ServerTest, PagesInABrowserAndEndlessCallsAreRefused) {
  SignIn();
  account().Goods.Coin = 5;
  // Browsers add Origin to a page's posts, and Host holds the name under which the server was
  // called. The coins below show that the refused command wasn't carried out.
  for (auto [header, value] : {std::pair("Origin", "https://a.page"), {"Host", "a.page:80"}}) {
    auto reply = Await(SendHttp({.url = server->Address() + "command",
                                 .headers = {{header, value}},
                                 .post = R"(["set", "Coin", "0"])"}));
    EXPECT_EQ(reply.status, 403) << header;
  }
  EXPECT_EQ(account().Goods.Coin, 5);

  constexpr size_t most = 64 << 20;
  size_t sent = 0;
  httplib::Client client(server->Address().substr(0, server->Address().size() - 1));
  // Offers 1 MiB at a time without announcing a length. It stops by itself at 64 MiB, so the test
  // ends even if the server goes on reading. The server has to hang up earlier.
  auto goOn = [&, piece = std::string(1 << 20, ' ')](size_t, httplib::DataSink& sink) {
    sent += piece.size();
    if (sent >= most) sink.done();
    return sink.write(piece.data(), piece.size());
  };
  client.Post("/command", goOn, "text/plain");
  EXPECT_LT(sent, most);
}

TEST_F(ServerTest, AClockThatIsChangedHoldsNobodyUp) {
  rows.Add<AdmissionTicketMaster>({.Id = 1, .TicketType = "Elixir", .MaxCount = 5, .ChargingTime = 60});
  auto today = server->Now(), nextYear = today.AddDays(365);
  // The server keeps to its own time while it runs, and takes over the changed clock only with the
  // restart.
  SetClock(nextYear);
  EXPECT_LT(server->Now(), today.AddDays(1)) << "the game's clock doesn't follow it either";
  Restart();
  SignIn();
  EXPECT_GE(server->Now(), nextYear);
  account().Tickets.at(0).Amount = 1;
  // The field holds the moment at which the time is up, not a span, and becomes 0 once it has
  // passed.
  account().Heroes.push_back({.SweepReturnRemainTime = server->Now().AddSeconds(100).Ticks});
  account().Mails = {{.ExpireTime = nextYear.AddDays(7).Ticks}};
  account().Offers[1] = nextYear.AddDays(3).Ticks;
  Call(Api::User::Lobby::Request());
  Call(SetNickname{.Nickname = "Mira"});

  // Everything stored above now lies a year ahead. Unless it is moved back, tickets, sweeps and
  // the next day would be waited for that long.
  SetClock(today);
  Restart();
  SignIn();
  Call(Api::User::Lobby::Request());
  // Two charges of 60 seconds fit into 121, which makes 1 + 2 = 3 tickets, and the sweep's 100
  // seconds are over as well.
  server->PassTime(TimeSpan::FromSeconds(121));
  EXPECT_EQ(Call(Api::User::Lobby::Request())->AdmissionTickets.at(0).Amount, 3);
  EXPECT_EQ(Call(Api::Hero::GetRevenants::Request())->Revenants.at(0).SweepReturnRemainTime, 0);
  server->PassTime(TimeSpan::FromDays(1));
  EXPECT_TRUE(Call(Api::User::Lobby::Request())->TodayFirstLogin);

  account().LastVisit = 0;  // as older servers stored it
  account().NextDay = nextYear.Ticks;
  Call(Api::User::Lobby::Request());
  server->PassTime(TimeSpan::FromDays(1));
  EXPECT_TRUE(Call(Api::User::Lobby::Request())->TodayFirstLogin);

  SetClock(nextYear);
  Restart();
  SignIn();
  Call(Api::User::Lobby::Request());
  // The letter must not have been lost on the way back and forth, nor the offer have run out.
  EXPECT_EQ(account().Mails.size(), 1u) << "the clock is right again";
  EXPECT_GT(account().Offers[1], server->Now().Ticks);
}

TEST_F(ServerTest, OffersTheListOfEnvironmentsAndFiles) {
  Config::Instance()->ConnectionInfoUrl = server->Address() + "ConnectionInfo.json";
  auto urls = Await(Api::Env::Connect::UseCase().ConnectAsync());
  SignIn();
  Files::Write(folder / "web/master/dev/a.bin", "bytes");
  // Lies outside the served folder but does exist, so an empty answer below isn't due to a wrong
  // name.
  Files::Write(folder / "secret", "bytes");
  auto fetch = [](const std::string& url) {
    return Await(FileDownloader::DownloadBytesAsync(url, nullptr, false));
  };
  EXPECT_EQ(fetch(urls.Master + "a.bin"), "bytes");
  // %2e is an encoded dot. Three steps up from web/master/dev lead to this file, so the path has
  // to be checked after decoding.
  EXPECT_EQ(fetch(urls.Master + "%2e%2e/%2e%2e/%2e%2e/secret"), std::nullopt);
  server->trouble.BreakOff = true;
  EXPECT_EQ(fetch(urls.Master + "a.bin"), std::nullopt);
}

TEST_F(ServerTest, ANewDayBringsBackWhatIsCountedByDay) {
  SetConfig("WorldResetTime", "05:00:00");
  rows.Add<AdmissionTicketMaster>(
      {.Id = 1, .TicketType = "Elixir", .MaxCount = 5, .ChargingTime = 60, .DailyBuyLimitCountAD = 3});
  // 86400 seconds are a whole day. Such a ticket comes back at the turn of the day and not 24
  // hours after its use.
  rows.Add<AdmissionTicketMaster>({.Id = 2, .TicketType = "Invasion", .MaxCount = 3, .ChargingTime = 86400});
  rows.Add<AttendanceMaster>({.Id = 1, .AttendanceId = 7, .type = "Default", .isRepeat = true});
  rows.Add<AttendanceRewardMaster>({.Id = 1, .AttendanceId = 7, .Index = 10, .RewardGroupKey = 70});
  rows.Add<AttendanceRewardMaster>({.Id = 2, .AttendanceId = 7, .Index = 20, .RewardGroupKey = 71});
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
  rows.Add<RewardMaster>(
      {.Id = 1, .GroupKey = 70, .AssetId = 1, .RewardType = "Goods", .param2 = 10, .param3 = 10});
  rows.Add<RewardMaster>(
      {.Id = 2, .GroupKey = 71, .AssetId = 1, .RewardType = "Goods", .param2 = 20, .param3 = 20});
  SignIn();
  auto enter = [] { return Call(Api::User::Lobby::Request()); };
  EXPECT_TRUE(enter()->TodayFirstLogin);
  // Until the lobby's next call, the answer may have been lost and the game closed.
  SignIn();
  // This call doesn't show that the lobby's answer arrived, so the first login is announced again
  // with its reward. The coins still stand at 10 afterwards: it was paid once.
  Call(Api::User::ItemInfo::Request());
  auto again = enter();
  EXPECT_TRUE(again->TodayFirstLogin);
  EXPECT_EQ(again->RewardData.size(), 1u);
  // This is the call by which the lobby's answer counts as received. From here on the day's first
  // login is over.
  Call(Api::User::SeasonPass::Request());
  account().LeftToday.ElixirChargeByAd = 0;
  for (auto& ticket : account().Tickets) ticket.Amount = 1;
  auto lobby = enter();
  EXPECT_EQ(lobby->AdmissionTickets[1].NextChargeTime, account().NextDay);
  // Changes the loaded row itself, so it holds for the rest of the test. The stored time is
  // cleared to have it worked out anew.
  const_cast<AdmissionTicketMaster&>(*AdmissionTicketMaster::Get(2)).ChargingTime = 60;
  account().Tickets[1].NextChargeTime = 0;
  EXPECT_LT(enter()->AdmissionTickets[1].NextChargeTime, account().NextDay) << "several come in a day";
  EXPECT_FALSE(lobby->TodayFirstLogin);
  EXPECT_EQ(lobby->RewardData.size(), 0u);
  EXPECT_EQ(lobby->GoodsBag.Coin, 10);

  server->PassTime(TimeSpan::FromSeconds(121));
  EXPECT_EQ(enter()->AdmissionTickets[0].Amount, 3);
  // The second day pays 20 on top of 10, gives back the three charges by advertisement and fills
  // the tickets up to their maximum of 5, not beyond.
  server->PassTime(TimeSpan::FromDays(1));
  lobby = enter();
  EXPECT_TRUE(lobby->TodayFirstLogin);
  EXPECT_EQ(lobby->GoodsBag.Coin, 30);
  EXPECT_EQ(lobby->DailyUseLimit.ElixirChargeByAd, 3);
  EXPECT_EQ(lobby->AdmissionTickets[0].Amount, 5);
  // After the second and last reward the row of days starts over, so the third day pays 10 again.
  server->PassTime(TimeSpan::FromDays(1));
  EXPECT_EQ(enter()->GoodsBag.Coin, 40);
}

}  // namespace
}  // namespace Sandbox
