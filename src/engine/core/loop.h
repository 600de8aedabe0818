#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/core/stream.h"
#include "engine/core/task.h"

namespace engine {

// The stations of a frame, in this order. Step and Contacts run once for each physics step.
enum class Phase {
  Input,
  Step,      // fixed-step streams and hooks
  Contacts,  // bodies move and meet
  Start,     // first-frame hooks
  Update,    // per-frame hooks and streams
  Tasks,     // waiting tasks and timers
  Tweens,
  Animators,
  Late,  // late hooks and streams: positions and poses are final
  Layout,
  Draw,
  FrameEnd,  // waits for the end of the frame
  Destruction,
  Count
};

enum class Clock {
  Scaled,  // game time: slows and stops with Time::Scale
  Unscaled,
};

// Time as the game sees it.
struct Time {
  // Seconds since the last frame; inside a physics step, the step.
  static float Delta();
  static float UnscaledDelta();
  static float Delta(Clock clock) { return clock == Clock::Scaled ? Delta() : UnscaledDelta(); }
  // Seconds since start, up to this frame.
  static double Now(Clock clock = Clock::Scaled);
  static int64_t NowNanoseconds(Clock clock);
  static int FrameCount();

  static float Scale();
  static void SetScale(float scale);
  static float StepLength();
  static void SetStepLength(float seconds);
  // Frames a second that whoever runs the loop should aim at: 60 at first.
  static int FrameRate();
  static void SetFrameRate(int frames);

  // Seconds on a clock that goes on inside a frame.
  static double SinceStart();
  // Seconds on a clock that nobody can set and that counts the device's sleep.
  static double Steady();
  // Replaces both of these in tests; null brings the real ones back.
  static void SetRealClock(std::function<double()> clock);
};

// Runs the game frame by frame. Tests call Frame by hand.
class Loop {
 public:
  // One frame in which so many seconds have passed. A long one adds at most 0.1 s of game time.
  static void Frame(double seconds = 1.0 / 60);
  // Frames until `seconds` have passed.
  static void Run(double seconds, double frameLength = 1.0 / 60);

  // Modules of the engine register here what they do in a phase, for the whole life of the program.
  static bool AddStation(Phase phase, std::function<void()> action);

  // Ends every wait with Cancelled, as when the program quits or a test is over.
  static void CancelWaits();
  // Modules with waits of their own end them here; true if there were any.
  static bool AddCancel(std::function<bool()> cancel);
};

// Every frame, in the update and the late phase; every physics step.
Stream<Unit> EveryFrame();
Stream<Unit> EveryLateFrame();
Stream<Unit> EveryStep();

// Ticks after `first` seconds and then every `period` seconds; the number of earlier ticks as value.
Stream<int> Timer(double first, double period, Clock clock = Clock::Scaled);
// Ticks once.
Stream<int> Timer(double delay, Clock clock = Clock::Scaled);
// First tick after one period.
inline Stream<int> Interval(double period, Clock clock = Clock::Scaled) {
  return Timer(period, period, clock);
}

// Groups of values, each closed when nothing has come for `gap` seconds.
template <class T>
Stream<std::vector<T>> GroupByGap(Stream<T> source, double gap, Clock clock = Clock::Unscaled);

// An action that waits for its time.
class DelayedCall {
 public:
  DelayedCall() = default;
  DelayedCall(double seconds, std::function<void()> action, Clock clock = Clock::Scaled);
  bool Pending() const { return _timer.Active(); }
  void Cancel() { _timer.Dispose(); }
  void RunNow();
  const DelayedCall& AddTo(Living& owner) const {
    _timer.AddTo(owner);
    return *this;
  }

 private:
  Subscription _timer;
  std::shared_ptr<std::function<void()>> _action;
};

namespace detail {

// Something a coroutine waits for that is tested once a frame.
class PolledWait : public ListNode {
 public:
  enum class Place { Tasks, FrameEnd, Step };

  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> waiting) {
    _waiting = waiting;
    if constexpr (requires { waiting.promise().Owner(); }) {
      _owned = _endsWithOwner && waiting.promise().HasOwner();
      if (_owned) _owner = waiting.promise().Owner();
    }
    Register();
  }
  // True when the coroutine goes on.
  bool Poll() {
    if (_owned && !_owner)
      _cancelled = true;
    else if (!_cancelled) {
      try {
        if (!Test()) return false;
      } catch (...) {
        _error = std::current_exception();
      }
    }
    return true;
  }
  void Resume() { _waiting.resume(); }
  void Cancel() { _cancelled = true; }

 protected:
  explicit PolledWait(Place place, bool endsWithOwner = false)
      : _place(place), _endsWithOwner(endsWithOwner) {}
  virtual ~PolledWait() = default;
  virtual bool Test() = 0;
  void CheckEnd() const {
    if (_error) std::rethrow_exception(_error);
    if (_cancelled) throw Cancelled();
  }
  bool WasCancelled() const { return _cancelled; }

 private:
  void Register();
  std::coroutine_handle<> _waiting;
  std::exception_ptr _error;
  Ptr<Living> _owner;
  Place _place;
  bool _endsWithOwner;
  bool _owned = false;
  bool _cancelled = false;
};

class FrameWait final : public PolledWait {
 public:
  FrameWait(Place place, int frames) : PolledWait(place), _frames(frames) {}
  bool await_ready() const { return _frames <= 0; }
  void await_resume() const { CheckEnd(); }

 private:
  bool Test() override { return --_frames <= 0; }
  int _frames;
};

class DelayWait final : public PolledWait {
 public:
  DelayWait(double seconds, Clock clock)
      : PolledWait(Place::Tasks),
        _clock(clock),
        _milliseconds(static_cast<int64_t>(seconds * 1000)),
        _due(Time::NowNanoseconds(clock) + _milliseconds * 1'000'000) {}
  bool await_ready() const { return _milliseconds <= 0; }
  void await_resume() const { CheckEnd(); }

 private:
  bool Test() override { return Time::NowNanoseconds(_clock) >= _due; }
  Clock _clock;
  int64_t _milliseconds;
  int64_t _due;
};

template <class F>
class ConditionWait : public PolledWait {
 public:
  explicit ConditionWait(F condition) : PolledWait(Place::Tasks, true), _condition(std::move(condition)) {}
  bool await_ready() { return _condition(); }
  void await_resume() const { CheckEnd(); }

 protected:
  bool Test() override { return _condition(); }
  F _condition;
};

template <class F>
class ConditionOrGoneWait final : public ConditionWait<F> {
 public:
  using ConditionWait<F>::ConditionWait;
  bool await_resume() const {
    if (!this->WasCancelled()) this->CheckEnd();
    return !this->WasCancelled();
  }
};

}  // namespace detail

// Waits, for co_await. These go on when the waiting object is destroyed:
inline auto NextFrame() { return detail::FrameWait(detail::PolledWait::Place::Tasks, 1); }
inline auto Frames(int count) { return detail::FrameWait(detail::PolledWait::Place::Tasks, count); }
// After drawing.
inline auto EndOfFrame() { return detail::FrameWait(detail::PolledWait::Place::FrameEnd, 1); }
inline auto NextStep() { return detail::FrameWait(detail::PolledWait::Place::Step, 1); }
// Whole milliseconds, truncated.
inline auto Delay(double seconds, Clock clock = Clock::Scaled) { return detail::DelayWait(seconds, clock); }

// Tests the condition at once, then once a frame. Throws Cancelled when the waiting object is destroyed.
template <class F>
auto Until(F condition) {
  return detail::ConditionWait<F>(std::move(condition));
}
template <class F>
auto While(F condition) {
  return Until([condition = std::move(condition)]() mutable { return !condition(); });
}
// Returns false instead of throwing when the waiting object is destroyed.
template <class F>
auto UntilOrGone(F condition) {
  return detail::ConditionOrGoneWait<F>(std::move(condition));
}

// Any wait as a task, to be combined with others. It goes on when the waiting object is destroyed.
template <class Awaitable>
Task<> AsTask(Awaitable wait) {
  co_await wait;
}

template <class T>
Stream<std::vector<T>> GroupByGap(Stream<T> source, double gap, Clock clock) {
  return Stream<std::vector<T>>([=](detail::Observer<std::vector<T>> to) {
    struct Group {
      std::vector<T> values;
      Subscription timer;
    };
    auto group = std::make_shared<Group>();
    auto next = std::make_shared<Callback<void(const std::vector<T>&)>>(std::move(to.next));
    auto subscription = source.Subscribe([=](const T& value) {
      group->values.push_back(value);
      group->timer.Dispose();
      group->timer = Timer(gap, clock).Subscribe([=] { (*next)(std::exchange(group->values, {})); });
    });
    return Subscription::FromAction([subscription, group]() mutable {
      subscription.Dispose();
      group->timer.Dispose();
    });
  });
}

}  // namespace engine
