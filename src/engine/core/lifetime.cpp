/*
 * Makes waits end with a lifetime. A handle keeps its source and the number the source had then;
 * End and Renew outdate it and clear the ties, which cancels pending waits. The waits here pass
 * through Wait to WaitForEnd.
 */
#include "engine/core/lifetime.h"

namespace engine {

Lifetime::operator Subscriptions&() const {
  if (!IsOver()) return _source->Ties();
  // The source's own ties may already serve its next lifetime.
  static Subscriptions ended;
  ended.Close();
  return ended;
}

Task<> Lifetime::WaitForEnd(bool hasEnded, const Then& then) const {
  if (hasEnded && !IsOver()) return Task<>::FromResult();
  Completion<> end;
  auto tie = Subscription::FromAction([end] { end.Cancel(); }).AddTo(*this);
  then([end, tie, life = *this]() mutable {
    if (!life.IsOver()) end.Set();
    tie.Dispose();
  });
  return end.GetTask();
}

Task<> Lifetime::Until(Callback<bool()> condition) const {
  // Once over, this ends the loop's wait without calling the condition, whose objects may be gone.
  return Wait(AsTask(engine::Until(
      [life = *this, condition = std::move(condition)] { return life.IsOver() || condition(); })));
}

Task<> Lifetime::Delay(double seconds, Clock clock) const {
  // Whole milliseconds, like every delay.
  auto due = Time::NowNanoseconds(clock) + static_cast<int64_t>(seconds * 1000) * 1'000'000;
  return Until([due, clock] { return Time::NowNanoseconds(clock) >= due; });
}

Task<> Lifetime::NextFrame() const { return Wait(AsTask(engine::NextFrame())); }
Task<> Lifetime::NextStep() const { return Wait(AsTask(engine::NextStep())); }

Lifetime LifetimeSource::Current() {
  Lifetime life;
  if (_isOver) return life;
  life._source = this;
  life._number = _number;
  return life;
}

void LifetimeSource::End() {
  if (!std::exchange(_isOver, true)) Ties().Clear();
}

void LifetimeSource::Renew() {
  End();
  // Keeps handles to the former lifetime over when the flag is reset.
  ++_number;
  _isOver = false;
}

}  // namespace engine
