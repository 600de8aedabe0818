/*
 * Runs coroutines frame by frame and checks when they go on, who hears of their failures and how
 * long the objects they belong to live. Add and FailAfter are tasks that end after a given number
 * of frames, Log collects log lines while it is in scope, and Dialog is an object that dies while
 * its own coroutines are waiting. No frame passes unless a test runs one.
 */
#include "engine/core/task.h"

#include <gmock/gmock.h>

#include "engine/core/loop.h"

namespace engine {
namespace {

using testing::ElementsAre;

Task<int> Add(int a, int b, int frames) {
  co_await Frames(frames);
  co_return a + b;
}

Task<int> FailAfter(int frames) {
  co_await Frames(frames);
  throw std::runtime_error("no luck");
}

// The listener holds the address of this object, so a Log must stay where it was made.
struct Log {
  std::vector<std::string> lines;
  LogListener listener{[this](LogLevel, std::string_view line) { lines.emplace_back(line); }};
};

TEST(Task, RunsToItsFirstWaitAtOnceAndCanBeAwaitedBySeveral) {
  std::vector<std::string> order;
  auto shared = Launch([&]() -> Task<int> {
    order.push_back("started");
    co_return co_await Add(1, 2, 2);
  });
  order.push_back("caller");
  // The name is read after the wait, when this temporary lambda would be gone, so Launch has to
  // keep it. Those who wait go on in the order in which they came.
  for (std::string name : {"first", "second"})
    Launch([&, name]() -> Task<> {
      int result = co_await shared;
      order.push_back(name + std::to_string(result));
    }).Forget();
  Loop::Frame();
  EXPECT_FALSE(shared.Done());
  Loop::Frame();
  EXPECT_THAT(order, ElementsAre("started", "caller", "first3", "second3"));
  EXPECT_EQ(shared.Get(), 3);
}

TEST(Task, AnEscapedFailureIsLoggedOnceAndReachesWhoeverAwaits) {
  Log log;
  // Nobody awaits this one, so the log is the only place for its failure. The second is caught by
  // its awaiter and adds no line.
  FailAfter(1).Forget();
  Loop::Frame();
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_THAT(log.lines[0], testing::HasSubstr("no luck"));

  std::string caught;
  Launch([&]() -> Task<> {
    try {
      co_await FailAfter(1);
    } catch (const std::runtime_error& e) {
      caught = e.what();
    }
  }).Forget();
  Loop::Frame();
  EXPECT_EQ(caught, "no luck");
  EXPECT_EQ(log.lines.size(), 1u);
}

TEST(Task, WhatFollowsItMayFail) {
  Log log;
  auto task = Add(1, 2, 1);
  bool isTold = false;
  task.Then([] { throw std::runtime_error("no luck"); });
  // A follower that throws must not keep the next one from being called.
  task.Then([&] { isTold = true; });
  Loop::Frame();
  EXPECT_TRUE(isTold);
  EXPECT_THAT(log.lines, ElementsAre(testing::HasSubstr("no luck")));
}

TEST(Task, AllOfFailsAtOnceAndFirstOfLeavesCancelledOnesOut) {
  // The failure after one frame ends the whole at once, though the first task still has two frames
  // to go.
  auto all = WhenAll(Add(1, 1, 3), FailAfter(1), Add(2, 2, 1));
  Loop::Frame();
  ASSERT_TRUE(all.Done());
  EXPECT_THROW(all.Get(), std::runtime_error);

  Completion<int> abandoned;
  auto first = WhenAny(abandoned.GetTask(), Add(1, 1, 2), Add(2, 2, 2));
  abandoned.Cancel();
  EXPECT_FALSE(first.Done());
  Loop::Run(0.1);
  // The result is a position, not a value: the cancelled task at 0 is passed over, and of the two
  // that end in the same frame the earlier argument wins.
  EXPECT_EQ(first.Get(), 1);
}

TEST(Task, ACompletionTakesTheFirstResultAndCancelsWhenDropped) {
  Completion<std::string> completion;
  auto task = completion.GetTask();
  EXPECT_TRUE(completion.Set("one"));
  EXPECT_FALSE(completion.Set("two"));
  EXPECT_EQ(task.Get(), "one");
  auto abandoned = std::make_unique<Completion<>>();
  auto left = abandoned->GetTask();
  // Dropping a completion without a result cancels its task, so nobody waits for it forever.
  abandoned.reset();
  EXPECT_TRUE(left.WasCancelled());
}

TEST(Task, DelaysCountWholeMillisecondsOnTheirClock) {
  Time::SetScale(0.5f);
  // 0.1009 counts as 100 milliseconds: ten frames of 0.01 on the unscaled clock, twenty at half
  // speed.
  auto scaled = AsTask(Delay(0.1009));
  auto unscaled = AsTask(Delay(0.1009, Clock::Unscaled));
  for (int i = 0; i < 9; ++i) Loop::Frame(0.01);
  EXPECT_FALSE(unscaled.Done());
  Loop::Frame(0.01);
  EXPECT_TRUE(unscaled.Done());
  EXPECT_FALSE(scaled.Done());
  for (int i = 0; i < 10; ++i) Loop::Frame(0.01);
  EXPECT_TRUE(scaled.Done());
  // The scale is global and there is no fixture here, so it is put back by hand.
  Time::SetScale(1);
}

// A dialog as the game writes them: it destroys itself and still returns its answer.
class Dialog : public Living {
 public:
  explicit Dialog(int* destroyed) : _destroyed(destroyed) {}
  ~Dialog() override { ++*_destroyed; }
  void Close() { Die(); }

  Task<int> ShowAsync() {
    co_await _answer.GetTask();
    // From here on the object counts as gone, yet the coroutine still reads _result after the
    // delay, so its memory must last until the coroutine ends.
    Close();
    co_await Delay(0.1);
    co_return _result;
  }
  void Answer(int result) {
    _result = result;
    _answer.Set();
  }
  Task<> PollAsync() {
    co_await Until([] { return false; });
  }
  Task<> ListenAsync() { co_await events.Next(); }
  Task<std::string> PollGentlyAsync() {
    // Unlike Until, this wait gives false when its object goes, so the coroutine can finish with
    // an answer instead of being cancelled.
    co_return co_await UntilOrGone([] { return false; }) ? "held" : "gone";
  }
  Subject<int> events;

 private:
  int* _destroyed;
  int _result = 0;
  Completion<> _answer;
};

TEST(Lifetime, ADialogDestroysItselfAndStillReturns) {
  int destroyed = 0;
  Task<int> shown;
  Ptr<Dialog> handle;
  {
    Keep<Dialog> dialog(new Dialog(&destroyed));
    handle = dialog.Get();
    shown = dialog->ShowAsync();
    dialog->Answer(7);
  }
  // The handle is empty at once, while the destructor waits for the suspended ShowAsync to return.
  EXPECT_FALSE(handle);
  EXPECT_EQ(destroyed, 0);
  Loop::Run(0.2);
  EXPECT_EQ(shown.Get(), 7);
  EXPECT_EQ(destroyed, 1);
  // Using an empty handle throws instead of touching freed memory.
  EXPECT_THROW(handle->Close(), MissingObject);
}

TEST(Lifetime, ConditionsAndEventsEndWithTheirObjectAndNothingIsLeft) {
  int destroyed = 0;
  // Taken beforehand so that only the coroutines begun here count in the comparison at the end.
  int suspended = detail::CoroutineBase::running;
  Log log;
  Task<> poll, listen;
  Task<std::string> gentle;
  {
    Keep<Dialog> dialog(new Dialog(&destroyed));
    poll = dialog->PollAsync();
    listen = dialog->ListenAsync();
    gentle = dialog->PollGentlyAsync();
    Loop::Frame();
    dialog->Close();
  }
  EXPECT_FALSE(listen.Done());  // never inside the destruction itself
  Loop::Frame();
  EXPECT_TRUE(poll.WasCancelled());
  EXPECT_TRUE(listen.WasCancelled());
  EXPECT_EQ(gentle.Get(), "gone");
  EXPECT_EQ(destroyed, 1);
  EXPECT_EQ(detail::CoroutineBase::running, suspended);
  // Being cancelled with its object is a normal end and isn't logged.
  EXPECT_TRUE(log.lines.empty());
}

TEST(Lifetime, ASharedModelLivesUntilItsCoroutineEnds) {
  struct Model : std::enable_shared_from_this<Model> {
    int value = 5;
    Task<int> LoadAsync() {
      co_await NextFrame();
      co_return value;
    }
  };
  auto model = std::make_shared<Model>();
  std::weak_ptr<Model> watch = model;
  auto task = model->LoadAsync();
  // The last outside reference goes while the coroutine still needs value, so the task has to hold
  // the model. It lets go when the coroutine ends, even though the task itself is still there.
  model.reset();
  EXPECT_FALSE(watch.expired());
  Loop::Frame();
  EXPECT_EQ(task.Get(), 5);
  EXPECT_TRUE(watch.expired());
}

}  // namespace
}  // namespace engine
