/*
 * Publishes values into subjects, properties and timers and compares what subscribers hear, and in
 * which order. Much of it is about change in the middle of a call: subscribers that dispose
 * themselves or others, subscribe anew, publish again or throw. Timers move only with Loop::Frame
 * and Loop::Run, so their times are exact steps and not real waiting.
 */
#include "engine/core/stream.h"

#include <gmock/gmock.h>

#include "engine/core/loop.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(Stream, SubscribersMayChangeTheListWhileItIsPublishing) {
  Subject<int> subject;
  std::vector<std::string> heard;
  Subscription second;
  auto first = subject.Subscribe([&](int value) {
    heard.push_back("first" + std::to_string(value));
    // Only the first value goes further; without this the nested Publish would call itself without
    // end.
    if (value != 1) return;
    second.Dispose();
    subject.Subscribe([&](int v) { heard.push_back("new" + std::to_string(v)); });
    subject.Publish(2);
  });
  second = subject.Subscribe([&](int value) { heard.push_back("second" + std::to_string(value)); });
  subject.Subscribe([&](int value) { heard.push_back("third" + std::to_string(value)); });
  subject.Publish(1);
  // The nested 2 is delivered completely before the 1 goes on to the third. The new subscriber
  // hears the 2 but not the 1, whose publishing had begun before it came.
  EXPECT_THAT(heard, ElementsAre("first1", "first2", "third2", "new2", "third1"));
}

TEST(Stream, EverySubscriberHearsOfTheEnd) {
  auto subject = std::make_unique<Subject<int>>();
  std::string ended;
  std::vector<Subscription> subscriptions;
  for (char name : {'a', 'b', 'c'})
    subscriptions.push_back(subject->Subscribe([](int) {}, [&ended, name] { ended += name; }));
  // Destroying the subject ends its subscribers in their order. The subscriptions outlive it, and
  // disposing them later must do nothing.
  subject.reset();
  EXPECT_EQ(ended, "abc");
  for (auto& subscription : subscriptions) {
    EXPECT_FALSE(subscription.Active());
    subscription.Dispose();
  }
}

TEST(Stream, AFailingSubscriberDoesNotSilenceTheOthers) {
  Subject<> subject;
  int heard = 0;
  subject.Subscribe([] { throw std::runtime_error("broken"); });
  subject.Subscribe([&] { ++heard; });
  subject.Publish();
  EXPECT_EQ(heard, 1);
}

TEST(Stream, ASubscriptionEndsItselfAndReleasesWhatItHeld) {
  Subject<> subject;
  auto held = std::make_shared<int>(0);
  Subscription subscription;
  subscription = subject.Subscribe([&subscription, held] {
    // The running function must survive its own disposal, as it still uses what it holds on the
    // next line; only afterwards may it be released, which the use count of 1 shows.
    subscription.Dispose();
    ++*held;
  });
  subject.Publish();
  subject.Publish();
  EXPECT_EQ(*held, 1);
  EXPECT_EQ(held.use_count(), 1);
}

TEST(Stream, Operators) {
  Subject<int> subject;
  std::vector<int> taken, skipped, merged;
  std::vector<std::pair<int, int>> pairs;
  bool completed = false;
  subject.AsStream()
      .TakeWhile([](int v) { return v < 3; })
      .Subscribe([&](int v) { taken.push_back(v); }, [&] { completed = true; });
  subject.AsStream().Skip(3).First().Subscribe([&](int v) { skipped.push_back(v); });
  // Pairs don't overlap, so the 5 is left waiting for a partner.
  subject.AsStream().Pairs().Subscribe([&](auto pair) { pairs.push_back(pair); });
  subject.AsStream()
      .Filter([](int v) { return v % 2 == 0; })
      .Merge(subject.AsStream().Map([](int v) { return v * 10; }))
      .Subscribe([&](int v) { merged.push_back(v); });
  std::vector<int> both;
  // Each value arrives twice, as 1, 1, 2, 2 and so on; after three are skipped the next is the
  // second 2.
  subject.AsStream().Merge(subject).Skip(3).First().Subscribe([&](int v) { both.push_back(v); });
  for (int i = 1; i <= 5; ++i) subject.Publish(i);
  EXPECT_THAT(taken, ElementsAre(1, 2));
  EXPECT_TRUE(completed);
  EXPECT_THAT(skipped, ElementsAre(4));
  EXPECT_THAT(pairs, ElementsAre(Pair(1, 2), Pair(3, 4)));
  EXPECT_THAT(merged, ElementsAre(10, 2, 20, 30, 4, 40, 50));
  EXPECT_THAT(both, ElementsAre(2)) << "those of both are counted together";
}

TEST(Stream, APropertyReplaysItsValueAndPublishesOnlyChanges) {
  Property<int> coins(5);
  // Subscribe on the property begins with the present value, Changes doesn't. Setting 5 again is
  // no change, while SetAndPublish tells of the 6 even though it is the same.
  std::vector<int> seen, changes;
  coins.Changes().Subscribe([&](int v) { changes.push_back(v); });
  coins.Subscribe([&](int v) { seen.push_back(v); });
  coins.Set(5);
  coins.Set(6);
  coins.SetAndPublish(6);
  EXPECT_THAT(seen, ElementsAre(5, 6, 6));
  EXPECT_THAT(changes, ElementsAre(6, 6));
}

TEST(Stream, TimersTickAfterTheirPeriodAndStopInsideTheirOwnTick) {
  std::vector<int> ticks;
  Subscription timer = Interval(0.01).Subscribe([&](int count) {
    ticks.push_back(count);
    if (count == 2) timer.Dispose();
  });
  Loop::Frame(0.009);
  EXPECT_TRUE(ticks.empty());
  Loop::Run(1, 0.05);
  EXPECT_THAT(ticks, ElementsAre(0, 1, 2));
}

TEST(Stream, TimersKeepTheirOrderWhileOthersComeAndGo) {
  std::vector<int> heard;
  std::vector<ScopedSubscription> timers;
  auto held = std::make_shared<int>();
  for (int i = 0; i < 40; ++i)
    timers.emplace_back(Timer(0.1).Subscribe([&, i, held] { heard.push_back(i); }));
  for (size_t i = 0; i < timers.size(); ++i)
    if (i % 10 != 3) timers[i].Dispose();
  // Timers 3, 13, 23 and 33 are left and hold one reference each, plus the local one.
  EXPECT_EQ(held.use_count(), 5);
  // Halfway, one waiting timer goes and a hundred come, which must neither lose nor reorder the
  // other three.
  Timer(0.05).Subscribe([&] {
    timers[23].Dispose();
    for (int i = 0; i < 100; ++i) timers.emplace_back(Timer(10).Subscribe([] {}));
  });
  Loop::Run(0.2);
  EXPECT_THAT(heard, ElementsAre(3, 13, 33));
  EXPECT_EQ(held.use_count(), 1);
}

TEST(Stream, ValuesAreGroupedByPauses) {
  Subject<int> clicks;
  std::vector<std::vector<int>> groups;
  // Pauses of 0.2 are below the gap of 0.25 and keep a group together; 0.3 closes it.
  auto grouping = GroupByGap(clicks.AsStream(), 0.25).Subscribe([&](const std::vector<int>& group) {
    groups.push_back(group);
  });
  clicks.Publish(1);
  Loop::Run(0.2, 0.05);
  clicks.Publish(2);
  Loop::Run(0.2, 0.05);
  clicks.Publish(3);
  Loop::Run(0.3, 0.05);
  clicks.Publish(4);
  Loop::Run(0.3, 0.05);
  EXPECT_THAT(groups, ElementsAre(ElementsAre(1, 2, 3), ElementsAre(4)));
  grouping.Dispose();
}

TEST(Stream, ADelayedCallCanRunNowOrNever) {
  int calls = 0;
  DelayedCall early(1, [&] { ++calls; }), cancelled(0.1, [&] { ++calls; });
  early.RunNow();
  // It runs once at most: neither this call nor the time that passes below adds to the count.
  early.RunNow();
  cancelled.Cancel();
  Loop::Run(2);
  EXPECT_EQ(calls, 1);
}

TEST(Stream, AnEndThatThrowsIsLoggedAndTheOthersStillEnd) {
  std::vector<std::string> lines;
  LogListener listener([&](LogLevel, std::string_view line) { lines.emplace_back(line); });
  bool hasEnded = false;
  {
    Subscriptions group;
    Subscription::FromAction([&] { hasEnded = true; }).AddTo(group);
    Subscription::FromAction([] { throw Cancelled(); }).AddTo(group);
    // Goes first, as locals end in reverse order. Its error is logged instead of leaving the
    // destructor; Cancelled counts as no failure and leaves no line.
    ScopedSubscription scope = Subscription::FromAction([] { throw std::runtime_error("too late"); });
  }
  EXPECT_TRUE(hasEnded);
  EXPECT_THAT(lines, ElementsAre(testing::HasSubstr("too late")));
}

TEST(Stream, WaitingForTheNextValue) {
  Subject<int> subject;
  // The coroutine has to wait for the second value by the time the first Publish returns, or the 2
  // would be missed.
  auto next = Launch([&]() -> Task<int> { co_return co_await subject.Next() + co_await subject.Next(); });
  subject.Publish(1);
  subject.Publish(2);
  EXPECT_EQ(next.Get(), 3);

  auto gone = Launch(
      [](Subject<int> own) -> Task<> {
        auto stream = own.AsStream();
        // Ends the subject that the stream came from, so the wait can never get a value and is
        // cancelled.
        own = Subject<int>();
        co_await stream.Next();
      },
      Subject<int>());
  Loop::Frame();
  EXPECT_TRUE(gone.WasCancelled());
}

}  // namespace
}  // namespace engine
