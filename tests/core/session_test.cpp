/*
 * Follows a session from its signs of life to the deletion of the account. Session gets its time
 * from the loop and from a clock the fixture sets by hand, and its ways out of a scene are
 * replaced by callbacks that note a word in moves. Tests start the watch with CheckAliveApp, enter
 * a scene, let time pass, and then compare the server calls and the moves.
 */
#include "core/session/session.h"

#include "api/upward.h"
#include "engine/io/device.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/upward.h"
#include "master/config_masters.h"
#include "service_test.h"
#include "userdata/device/user_account.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// These scenes override nothing and are local to this file. What Session can tell them apart by is
// what COMPONENT records about them.
class ScenePresenter : public SceneBase {
  COMPONENT_BASE(ScenePresenter, SceneBase)
};
class ScShopPresenter : public ScenePresenter {
  COMPONENT(ScShopPresenter, ScenePresenter)
};
class ScTitlePresenter : public ScenePresenter {
  COMPONENT(ScTitlePresenter, ScenePresenter)
};
class ScBattlePresenter : public ScenePresenter {
  COMPONENT(ScBattlePresenter, ScenePresenter)
};
class ScDialoguePresenter : public ScenePresenter {
  COMPONENT(ScDialoguePresenter, ScenePresenter)
};
REGISTER_COMPONENT(ScShopPresenter);
REGISTER_COMPONENT(ScTitlePresenter);
REGISTER_COMPONENT(ScBattlePresenter);
REGISTER_COMPONENT(ScDialoguePresenter);

class SessionTest : public ServiceTest {
 protected:
  // The callbacks and the clock refer to this fixture, so the destructor has to replace them all.
  SessionTest() {
    Time::SetRealClock([this] { return now; });
    MoveToLobby = [this] { moves.push_back("lobby"); };
    Session::AbandonBattle = [this] { moves.push_back("give up"); };
    Session::MoveToTitle = [this] { moves.push_back("title"); };
  }
  ~SessionTest() override {
    // Delete comes first, while the callbacks still work, since it calls MoveToTitle. It runs
    // after every test here, so it must also bear a session without an account or one already
    // deleted.
    Session::Delete();
    Session::MoveToTitle = Session::AbandonBattle = MoveToLobby = [] {};
    Time::SetRealClock(nullptr);
  }
  // No frame runs between the two messages. The length of the sleep can therefore come only from
  // the clock, which jumps ahead by the given seconds.
  void Sleep(double seconds) {
    Device::Pauses().Publish(true);
    now += seconds;
    Device::Pauses().Publish(false);
  }
  template <class Presenter>
  void Enter() {
    Scenes::SetActive(Scenes::Create("Next"));  // the one before is unloaded
    auto opening = SceneManager::OnLoadSceneAsync(&Object::Create("Scene").Add<Presenter>(), {});
    while (!opening.Done()) Loop::Frame();
  }

  double now = 0;
  std::vector<std::string> moves;
};

// The watch is started twice and must still send one sign per interval. After 299 s there is none,
// after 301 s one, and after another 298 s, at about 599 s, still one.
TEST_F(SessionTest, TheServerHearsOfThePlayerEveryFiveMinutes) {
  server.Answer<Api::Front::KeepAlive::Request>({});
  Session::CheckAliveApp();
  Session::CheckAliveApp();
  Loop::Run(299, 0.5);
  EXPECT_THAT(server.Calls(), ElementsAre());
  Loop::Run(2, 0.5);
  // The call goes on behind the game, so the player must keep control meanwhile.
  EXPECT_FALSE(InputBlockController::IsBlocking());
  EXPECT_TRUE(FramesUntil([&] { return server.Calls().size() == 1; }));
  Loop::Run(298, 0.5);
  EXPECT_EQ(server.Calls().size(), 1u);
  // Lets the calls under way end before the fixture goes.
  FramesUntil([&] { return detail::CoroutineBase::running == 0; });
}

// The first sign goes to an address where nothing answers. The failure must not end the watch: 300
// s later the next one arrives.
TEST_F(SessionTest, AfterALostSignOfLifeTheNextIsSentAllTheSame) {
  server.Answer<Api::Front::KeepAlive::Request>({});
  auto& address = Config::Instance()->Network.BaseURL;
  auto right = std::exchange(address, "http://127.0.0.1:1/");
  Session::CheckAliveApp();
  Loop::Run(300.5, 0.5);
  EXPECT_TRUE(FramesUntil([&] { return detail::CoroutineBase::running == 0; }));
  EXPECT_THAT(server.Calls(), ElementsAre());
  address = right;
  Loop::Run(300, 0.5);
  EXPECT_TRUE(FramesUntil([&] { return server.Calls().size() == 1; }));
  FramesUntil([&] { return detail::CoroutineBase::running == 0; });
}

// He may be fighting, and would lose behind the notice.
TEST_F(SessionTest, ThePlayerIsntToldThatTheServerFailsAtASignOfLife) {
  TestServer failing;
  int calls = 0, notices = 0;
  failing.Post(".*", [&](auto&, auto& reply) {
    ++calls;
    reply.status = 503;
  });
  failing.Start();
  Config::Instance()->Network.BaseURL = failing.Address();
  ShowNetworkError = [&](const Error&) {
    ++notices;
    return Task<>::FromResult();
  };
  Session::CheckAliveApp();
  Loop::Run(300.5, 0.5);
  // Waits for the call to end completely, as a notice could come as late as that.
  EXPECT_TRUE(FramesUntil([&] { return detail::CoroutineBase::running == 0; }));
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(notices, 0);
  // The callback before counted in a local variable and may not outlive the test.
  ShowNetworkError = [](const Error&) { return Task<>::FromResult(); };
}

// The lobby was entered at 04:00 and it is now 06:00, so the change at 05:00 lies between. In the
// battle and in the story the signs of life still go out, as the call counts of 1 and 2 show, but
// the player stays. The move comes with the next interval in the shop.
TEST_F(SessionTest, ANewDayLeadsToTheLobbyButNotFromABattleOrAStory) {
  rows.Add<GlobalConfigMaster>({.id = 1, .Key = "WorldResetTime", .ValueString = "05:00:00"});
  server.Answer<Api::Front::KeepAlive::Request>({});
  ServerTime::SetNow(DateTime::Of(2024, 3, 5, 6).Ticks);
  ServerTime::EnterLobbyTime = DateTime::Of(2024, 3, 5, 4);
  Session::CheckAliveApp();
  Enter<ScBattlePresenter>();
  Loop::Run(301, 0.5);
  EXPECT_TRUE(FramesUntil([&] { return server.Calls().size() == 1; }));
  EXPECT_TRUE(FramesUntil([&] { return detail::CoroutineBase::running == 0; }));
  Enter<ScDialoguePresenter>();
  Loop::Run(300, 0.5);
  EXPECT_TRUE(FramesUntil([&] { return server.Calls().size() == 2; }));
  EXPECT_TRUE(FramesUntil([&] { return detail::CoroutineBase::running == 0; }));
  EXPECT_THAT(moves, ElementsAre());
  Enter<ScShopPresenter>();
  Loop::Run(300, 0.5);
  EXPECT_THAT(moves, ElementsAre("lobby"));
  ServerTime::EnterLobbyTime = {};
}

// Three long sleeps lead nowhere: before any scene, in a battle while TutorialIds is empty, and at
// the title. In the shop, a sleep of exactly 3600 s is still allowed and 3601 s is too long. A
// battle once TutorialIds is filled is given up first and then left for the lobby, in that order.
TEST_F(SessionTest, ALongPauseLeadsToTheLobbyButNotFromTheFirstBattle) {
  Session::CheckAliveApp();
  Sleep(5000);
  Enter<ScBattlePresenter>();
  Sleep(5000);
  GameDataManager::Instance().TutorialIds = {1010};
  Enter<ScTitlePresenter>();
  Sleep(5000);
  EXPECT_THAT(moves, ElementsAre());
  Enter<ScShopPresenter>();
  Sleep(3600);
  EXPECT_THAT(moves, ElementsAre());
  Sleep(3601);
  EXPECT_THAT(moves, ElementsAre("lobby"));
  Enter<ScBattlePresenter>();
  Sleep(3601);
  EXPECT_THAT(moves, ElementsAre("lobby", "give up", "lobby"));
}

// Fills the save, the repository, the game data and the badges, so that each can be seen to be
// emptied by Delete.
TEST_F(SessionTest, AForgottenAccountLeavesNothing) {
  UserAccount account;
  account.Uuid = 5;
  account.Save();
  RepositoryMain::Instance().User.Set({.Level = 3});
  GameDataManager::Instance().LastClearGloomriftWorldId = 9;
  GameRedDotManager::Instance().Add(E_AlertType::CharacterNew, "1");
  Session::CheckAliveApp();
  Session::Delete();
  EXPECT_FALSE(UserAccount::IsExist());
  EXPECT_EQ(RepositoryMain::Instance().User.Get(), nullptr);
  EXPECT_EQ(GameDataManager::Instance().LastClearGloomriftWorldId, 0);
  EXPECT_FALSE(GameRedDotManager::Instance().Has({E_AlertType::CharacterNew}));
  EXPECT_THAT(Told("attribution"), ElementsAre("forget_device"));
  EXPECT_THAT(moves, ElementsAre("title"));
  // The watch was running when the account was deleted. More than one interval passes without a
  // call, so Delete has ended it as well.
  Loop::Run(301, 0.5);
  EXPECT_THAT(server.Calls(), ElementsAre());
}

}  // namespace
}  // namespace Korvane
