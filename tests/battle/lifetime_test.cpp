/*
 * Checks that work which waits, such as timers, server calls and summons, ends with the thing it
 * was started for. A lifetime, a handle to a character or a handle to the room goes dead when its
 * owner is renewed, reused or cleared, and waits bound to it finish as cancelled instead of going
 * on in the next life. The later tests hold calls open with completions, so that the room can
 * change before the reply comes.
 */
#include "engine/core/lifetime.h"

#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "core/app.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

using LifetimeTest = BattleTest;

TEST_F(LifetimeTest, WaitsAndTimersEndWithIt) {
  LifetimeSource source;
  auto life = source.Current();
  Completion<int> never, soon;
  auto answer = life.Wait(soon.GetTask());
  auto over = life.Delay(0.1);
  std::vector<Task<>> waits{life.Delay(9), life.Until([] { return false; }),
                            AsTask(life.Wait(never.GetTask()))};
  int ticks = 0;
  Interval(0.1).Subscribe([&] { ++ticks; }).AddTo(life);
  soon.Set(7);
  EXPECT_EQ(answer.Get(), 7);
  // The interval ticks at 0.1 and 0.2, which makes the 2 that must still stand a second after the
  // renewal.
  Loop::Run(0.25);
  EXPECT_TRUE(over.Done() && !over.Failed());

  source.Renew();
  // Even a wait of no length is cancelled when it is begun on a life that is already over.
  waits.push_back(life.Delay(0));
  for (auto& wait : waits) EXPECT_TRUE(wait.WasCancelled());
  EXPECT_FALSE(Timer(1).Subscribe([] {}).AddTo(life).Active());
  Loop::Run(1);
  EXPECT_EQ(ticks, 2);
  EXPECT_FALSE(source.Current().IsOver());
}

TEST_F(LifetimeTest, AHandleDoesNotFollowItsBodyIntoTheNextLife) {
  auto& body = AddEnemy();
  LifePtr first(body);
  body.Status()->InstantKill();
  EXPECT_TRUE(first) << "while it dies";
  Loop::Run(2);
  // The dead enemy's object is handed out again, so the address alone can't tell the two lives
  // apart; the handle has to.
  ASSERT_EQ(&AddEnemy(), &body);
  EXPECT_FALSE(first);
  EXPECT_THROW(first->Stop(), Cancelled);

  LifePtr second(body);
  auto room = BattleManager::Instance();
  battle->Clear();
  EXPECT_FALSE(second);
  // A handle taken earlier turns false, while asking for the room anew and using it throws.
  EXPECT_FALSE(room);
  EXPECT_THROW(BattleManager::Instance()->Soul(), MissingObject);
}

TEST_F(LifetimeTest, ACallThatOutlastsItsRunLeadsNowhere) {
  SetRun(std::make_shared<SceneParam>());
  Completion<bool> replies[3], payment;
  std::vector<Task<>> calls;
  // Each lambda refers to an element of the array, not to the loop's own variable, so it stays
  // valid after the loop.
  for (auto& reply : replies) calls.push_back(RunCalls::InsistOnAsync([&reply] { return reply.GetTask(); }));
  auto paid = RunCalls::RepeatAsync([&] { return payment.GetTask(); }, "SYSTEM_POPUP_NO");
  replies[0].Set(true);
  EXPECT_FALSE(calls[0].Failed());
  battle->SetGaveUp();  // after another call that failed
  // Even a reply that succeeds must not resume its caller once the run is given up.
  replies[1].Set(true);
  replies[2].Set(false);
  EXPECT_TRUE(calls[1].WasCancelled());
  payment.Set(false);
  EXPECT_TRUE(calls[2].WasCancelled()) << "and asks nothing";
  EXPECT_TRUE(paid.WasCancelled()) << "nor whether to pay again";
}

TEST_F(LifetimeTest, ACallThatFailsInTheNextRoomOrOnTheWayAsksNothingThere) {
  App::Popup = std::make_unique<PopupManager>(AssetServices::Loader);
  auto first = battle;
  for (bool isOnTheWay : {false, true}) {
    SetRun(std::make_shared<SceneParam>());
    Completion<bool> reply;
    int sent = 0;
    auto call = RunCalls::InsistOnAsync([&] {
      ++sent;
      return reply.GetTask();
    });
    // The reply fails either between the making of the next room and its Enter, or just after it.
    // In both cases the call belongs to the room before, so it is neither sent again nor allowed
    // to stop the new room's time.
    auto next = std::make_shared<BattleManager>();
    next->TimeScale = battle->TimeScale;
    if (isOnTheWay) reply.Set(false);
    next->Enter();
    if (!isOnTheWay) reply.Set(false);
    Loop::Run(0.2);
    EXPECT_TRUE(call.WasCancelled());
    EXPECT_EQ(Time::Scale(), 1) << "and the new fight goes on";
    EXPECT_FALSE(next->GaveUp());
    EXPECT_EQ(sent, 1);
    battle = next;
  }
  battle = first;
  App::Popup = nullptr;
}

TEST_F(LifetimeTest, TimeStandsUntilTheLastQuestionIsAnswered) {
  App::Popup = std::make_unique<PopupManager>(AssetServices::Loader);
  auto wait = [](int frames) {
    while (frames-- > 0) Loop::Frame();
  };
  auto first = RunCalls::HoldWhileToldAsync();
  // Starting 4 frames later makes the second hold outlast the first, which shows that the first
  // one's end doesn't set time going.
  wait(4);
  auto second = RunCalls::HoldWhileToldAsync();
  while (!first.Done()) wait(1);
  ASSERT_FALSE(second.Done());
  EXPECT_EQ(Time::Scale(), 0);
  wait(10);
  EXPECT_TRUE(second.Done());
  EXPECT_EQ(Time::Scale(), 1);
  App::Popup = nullptr;
}

TEST_F(LifetimeTest, SummonsOutliveTheSummonerButNotTheRoom) {
  // The delays are in milliseconds: enemies come at 0.1, 2.1 and 4.1 seconds. Two are there after
  // 3 seconds, and the third would come before 6 if clearing the room didn't cancel it.
  rows.Add<EnemySummonMaster>({.Key = "Pack",
                               .TargetSummonDelay = 100,
                               .MultipleSummonDelay = 2000,
                               .Monster1 = "Slime",
                               .Monster2 = "Slime",
                               .Monster3 = "Slime"});
  auto& summoner = AddEnemy();
  auto summoning = summoner.SummonAsync({{2, 0, 0}, {4, 0, 0}, {6, 0, 0}}, "Pack");
  summoner.Status()->InstantKill();
  Loop::Run(3);
  EXPECT_EQ(battle->EnemyManager->FieldEnemyCount(), 2);
  battle->Clear();
  Loop::Run(3);
  EXPECT_TRUE(summoning.WasCancelled());
  EXPECT_EQ(battle->EnemyManager->FieldEnemyCount(), 2);
}

}  // namespace
}  // namespace Korvane
