/*
 * Advances a scaled and an unscaled clock once a frame, in whole nanoseconds, and runs the phases
 * against them. Frame runs Input, then as many fixed steps as the saved-up time allows, then the
 * phases from Start on in the order of the enum. Streams, timers and waiting coroutines hang on
 * one shared LoopState and are served by RunPhase. Timers and waits that are added while their own
 * list is being served have their turn in the next round.
 */
#include "engine/core/loop.h"

#include <time.h>

namespace engine {
namespace {

using detail::PolledWait;

// Rounds up, but first takes off a thousandth of a nanosecond, so that floating-point noise just
// above a whole number doesn't add one. The float 0.02f is really 0.01999999955, which gives
// 19,999,999.55 and so 20,000,000.
int64_t ToNanoseconds(double seconds) { return static_cast<int64_t>(std::ceil(seconds * 1e9 - 1e-3)); }

double ReadClock(clockid_t id) {
  timespec now{};
  clock_gettime(id, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

// A fight has thousands of timers. Their times stand side by side, so that finding the few that are due is
// quick.
class Timers {
 public:
  // In nanoseconds; without a period it ticks once.
  Subscription Start(int64_t first, std::optional<int64_t> period, Clock clock,
                     detail::Observer<int> observer) {
    auto* ticker = new Ticker(*this, period, std::move(observer));
    // Counts from the clock of the frame, which stands still within a phase: started at 2.0 s with
    // 0.5 s to go, a timer is due at 2.5 s.
    return _entries.emplace_back(Time::NowNanoseconds(clock) + first, clock, ticker).hold;
  }

  // Timers that start meanwhile have their first turn in the next frame.
  void Run() {
    // Goes by index because a tick may start a timer, which can move the entries in memory.
    for (size_t i = 0, count = _entries.size(); i < count; ++i)
      if (IsDue(i)) Tick(i);
    // Sweeps only when more than a quarter have ended: of 8 entries, 2 ended ones stay and 3 are
    // cleared out. It must come after the loop, as Tick relies on its index staying valid.
    if (_endedCount * 4 <= _entries.size()) return;
    std::erase_if(_entries, [](auto& entry) { return !entry.ticker->Active(); });
    _endedCount = 0;
  }

 private:
  struct Ticker final : SubscriptionState {
    Ticker(Timers& timers, std::optional<int64_t> period, detail::Observer<int> observer)
        : timers(timers), period(period), observer(std::move(observer)) {}
    // Lets go of what the callbacks captured at once, though the entry itself stays until the next
    // sweep.
    void OnEnd() override {
      ++timers._endedCount;
      observer = {};
    }

    Timers& timers;
    std::optional<int64_t> period;
    detail::Observer<int> observer;
    int count = 0;
  };
  struct Entry {
    Entry(int64_t due, Clock clock, Ticker* ticker) : due(due), clock(clock), ticker(ticker), hold(ticker) {}
    int64_t due;
    Clock clock;
    Ticker* ticker;
    Subscription hold;
  };

  bool IsDue(size_t index) const {
    return Time::NowNanoseconds(_entries[index].clock) >= _entries[index].due;
  }

  // Catches up on missed ticks. Due at 1.0 s with a period of 0.1 s, a timer that is reached at
  // 1.25 s ticks for 1.0, 1.1 and 1.2 and is left due at 1.3.
  void Tick(size_t index) {
    auto& ticker = *_entries[index].ticker;
    auto observer = std::move(ticker.observer);  // which may end the timer while it runs
    try {
      while (ticker.Active() && IsDue(index)) {
        // The due time moves on before the callback, so a periodic timer whose callback throws
        // isn't stuck on the same tick.
        _entries[index].due += ticker.period.value_or(0);
        // A single tick ends its timer first: the callback finds it already over, and the loop
        // stops after this turn.
        if (!ticker.period) ticker.End();
        observer.next(ticker.count++);
        if (!ticker.period && observer.completed) observer.completed();
      }
    } catch (...) {
      ReportError(std::current_exception(), "timer");
    }
    // A live timer needs its callbacks back for the next tick. An ended one gets a due time that
    // is never reached, so IsDue passes over it until it is swept.
    if (ticker.Active())
      ticker.observer = std::move(observer);
    else
      _entries[index].due = std::numeric_limits<int64_t>::max();
  }

  std::vector<Entry> _entries;  // in order of their start
  size_t _endedCount = 0;
};

struct LoopState {
  int64_t scaled = 0;
  int64_t unscaled = 0;
  // Scaled time that no physics step has covered yet; it carries over from frame to frame.
  int64_t stepDebt = 0;
  int64_t scaledDelta = 0;
  int64_t unscaledDelta = 0;
  bool inStep = false;
  int frameCount = 0;
  float scale = 1;
  float stepLength = 0.02f;
  int frameRate = 60;
  // Read when State is first called, so SinceStart counts from that moment.
  double startedAt = ReadClock(CLOCK_MONOTONIC);
  std::function<double()> realClock;

  std::array<std::vector<std::function<void()>>, static_cast<size_t>(Phase::Count)> stations;
  std::array<LinkedList<PolledWait>, 3> waits;
  std::vector<std::function<bool()>> cancels;
  LinkedList<detail::DeferredResume> deferred;
  Subject<Unit> everyFrame, everyLateFrame, everyStep;
  Timers timers;
};

// Never destroyed: objects with static lifetime may still end their waits.
LoopState& State() {
  static auto* state = new LoopState();
  return *state;
}

void RunWaits(PolledWait::Place place) {
  auto& state = State();
  auto& waits = state.waits[static_cast<size_t>(place)];
  // Waits that begin meanwhile are tested in the next frame.
  LinkedList<PolledWait> now;
  now.TakeAll(waits);
  LinkedList<PolledWait> later;
  while (auto* wait = now.First()) {
    // Moved before the test, so a wait that isn't over already stands in its old order.
    later.Append(*wait);
    if (!wait->Poll()) continue;
    // Must come before Resume: the wait lives in the frame of the coroutine, and may be gone once
    // that runs on.
    wait->Unlink();
    wait->Resume();
  }
  // Waits that aren't over stay ahead of the new ones.
  later.TakeAll(waits);
  waits.TakeAll(later);
}

void RunPhase(Phase phase) {
  auto& state = State();
  auto& stations = state.stations[static_cast<size_t>(phase)];
  // A station that throws is logged and the next ones still run. The streams and waits below are
  // outside this guard.
  for (size_t i = 0; i < stations.size(); ++i) {
    try {
      stations[i]();
    } catch (...) {
      ReportError(std::current_exception(), "frame");
    }
  }
  switch (phase) {
    case Phase::Step:
      state.everyStep.Publish();
      RunWaits(PolledWait::Place::Step);
      break;
    case Phase::Update:
      state.everyFrame.Publish();
      break;
    case Phase::Tasks: {
      LinkedList<detail::DeferredResume> deferred;
      // Taken out first, so that a coroutine which queues itself again goes on in the next frame
      // instead of keeping this loop busy.
      deferred.TakeAll(state.deferred);
      while (auto* resume = deferred.First()) resume->Resume();
      // Timers run ahead of the waits, so a condition that a tick makes true is noticed in the
      // same frame.
      state.timers.Run();
      RunWaits(PolledWait::Place::Tasks);
      break;
    }
    case Phase::Late:
      state.everyLateFrame.Publish();
      break;
    case Phase::FrameEnd:
      RunWaits(PolledWait::Place::FrameEnd);
      break;
    default:
      break;
  }
}

// Pays off the debt in whole steps. At 60 frames a second and steps of 0.02 s, the first frame
// only saves up 16,666,667 ns, and each of the next five runs one step.
void RunSteps() {
  auto& state = State();
  state.stepDebt += state.scaledDelta;
  while (true) {
    auto step = ToNanoseconds(state.stepLength);  // a step may change it
    // A step may also stop time; the debt that is left then waits until the scale is above 0
    // again.
    if (state.stepDebt < step || state.scale <= 0) break;
    state.stepDebt -= step;
    state.inStep = true;
    RunPhase(Phase::Step);
    RunPhase(Phase::Contacts);
    state.inStep = false;
  }
}

constexpr int64_t longestFrame = 100'000'000;

}  // namespace

float Time::Delta() {
  auto& state = State();
  return state.inStep ? state.stepLength : static_cast<float>(static_cast<double>(state.scaledDelta) * 1e-9);
}
float Time::UnscaledDelta() { return static_cast<float>(static_cast<double>(State().unscaledDelta) * 1e-9); }
int64_t Time::NowNanoseconds(Clock clock) {
  return clock == Clock::Scaled ? State().scaled : State().unscaled;
}
double Time::Now(Clock clock) { return static_cast<double>(NowNanoseconds(clock)) * 1e-9; }
int Time::FrameCount() { return State().frameCount; }
float Time::Scale() { return State().scale; }
// A negative scale becomes 0, so the scaled clock can't run backwards.
void Time::SetScale(float scale) { State().scale = std::max(0.0f, scale); }
float Time::StepLength() { return State().stepLength; }
// The lower bound keeps RunSteps finite: with a length of 0 the debt would never shrink.
void Time::SetStepLength(float seconds) { State().stepLength = std::max(0.001f, seconds); }
int Time::FrameRate() { return State().frameRate; }
void Time::SetFrameRate(int frames) { State().frameRate = std::max(1, frames); }
double Time::SinceStart() {
  auto& state = State();
  return state.realClock ? state.realClock() : ReadClock(CLOCK_MONOTONIC) - state.startedAt;
}
double Time::Steady() {
  auto& state = State();
  return state.realClock ? state.realClock() : ReadClock(CLOCK_BOOTTIME);
}
void Time::SetRealClock(std::function<double()> clock) { State().realClock = std::move(clock); }

void Loop::Frame(double seconds) {
  auto& state = State();
  ++state.frameCount;
  state.unscaledDelta = ToNanoseconds(seconds);
  // The cap comes before the scale and spares the unscaled clock. After a stall of 3 s that one
  // moves by 3 s, the scaled one by 0.1 s at scale 1 and by 0.2 s at scale 2.
  auto counted = std::min(state.unscaledDelta, longestFrame);
  state.scaledDelta =
      state.scale == 1 ? counted : static_cast<int64_t>(static_cast<double>(counted) * state.scale);
  state.unscaled += state.unscaledDelta;
  state.scaled += state.scaledDelta;

  RunPhase(Phase::Input);
  // Step and Contacts run in here, which is why the loop below begins with Start.
  RunSteps();
  for (auto phase = Phase::Start; phase != Phase::Count;
       phase = static_cast<Phase>(static_cast<int>(phase) + 1))
    RunPhase(phase);
}

void Loop::Run(double seconds, double frameLength) {
  // Measured in unscaled time, so it also ends while the scale is 0. Only whole frames run, and
  // the last may go past the end.
  auto end = State().unscaled + ToNanoseconds(seconds);
  while (State().unscaled < end) Frame(frameLength);
}

bool Loop::AddStation(Phase phase, std::function<void()> action) {
  State().stations[static_cast<size_t>(phase)].push_back(std::move(action));
  return true;
}

void Loop::CancelWaits() {
  auto& state = State();
  // Unwinding code may wait again; what waits without end is left to the next call.
  for (int round = 0; round < 100; ++round) {
    // Rounds go on until one finds nothing left to end.
    bool any = false;
    for (auto& waits : state.waits) {
      LinkedList<PolledWait> now;
      now.TakeAll(waits);
      while (auto* wait = now.First()) {
        any = true;
        wait->Unlink();
        // Marked before it is resumed, so that CheckEnd throws Cancelled inside the coroutine.
        wait->Cancel();
        wait->Resume();
      }
    }
    while (auto* resume = state.deferred.First()) {
      any = true;
      resume->Resume();
    }
    // The |= calls each hook even when something has already been found.
    for (auto& cancel : state.cancels) any |= cancel();
    if (!any) return;
  }
}

bool Loop::AddCancel(std::function<bool()> cancel) {
  State().cancels.push_back(std::move(cancel));
  return true;
}

void detail::PolledWait::Register() { State().waits[static_cast<size_t>(_place)].Append(*this); }
void detail::DeferredResume::Queue(std::coroutine_handle<> waiting) {
  _waiting = waiting;
  State().deferred.Append(*this);
}

Stream<Unit> EveryFrame() { return State().everyFrame; }
Stream<Unit> EveryLateFrame() { return State().everyLateFrame; }
Stream<Unit> EveryStep() { return State().everyStep; }

// Both count from the moment of subscription.
Stream<int> Timer(double first, double period, Clock clock) {
  // With a period of 0 the due time would never pass the clock and Tick would loop forever, so
  // shorter periods are raised to a millisecond.
  constexpr int64_t shortestPeriod = 1'000'000;  // nanoseconds
  return Stream<int>([=](detail::Observer<int> observer) {
    return State().timers.Start(ToNanoseconds(first), std::max(shortestPeriod, ToNanoseconds(period)), clock,
                                std::move(observer));
  });
}
Stream<int> Timer(double delay, Clock clock) {
  return Stream<int>([=](detail::Observer<int> observer) {
    return State().timers.Start(ToNanoseconds(delay), std::nullopt, clock, std::move(observer));
  });
}

DelayedCall::DelayedCall(double seconds, std::function<void()> action, Clock clock)
    : _action(std::make_shared<std::function<void()>>(std::move(action))) {
  // The callback holds the shared action and not this object, which may therefore be moved while
  // the timer waits.
  _timer = Timer(seconds, clock).Subscribe([action = _action] { (*action)(); });
}

void DelayedCall::RunNow() {
  if (!Pending()) return;
  // Ended before the action runs, so the timer can't run it a second time. The local copy below
  // keeps the action alive even if it replaces this object's contents.
  _timer.Dispose();
  auto action = _action;
  (*action)();
}

}  // namespace engine
