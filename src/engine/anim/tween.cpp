/*
 * Passes the calls on tweens and sequences to a run, which holds all their settings. A Tween is a
 * handle to its run, and setters return the handle so that calls can be chained. The run is
 * enlisted as soon as it is made, before the setters that follow. Setters expect a run, while
 * Kill, Pause and the other controls also accept an empty handle.
 */
#include "engine/anim/tween.h"

#include "engine/anim/tween_run.h"
#include "engine/object/object.h"
#include "engine/ui/rectangle.h"

namespace engine {

Tween Tween::Start(Living* target, float duration, Callback<void()> begin, Callback<void(float)> show) {
  auto run = MakeRecycled<detail::TweenRun>(target, duration, std::move(begin), std::move(show));
  run->Enlist();
  return Tween(std::move(run));
}

Tween& Tween::SetDelay(float seconds) {
  if (seconds > 0) _run->TakeBackEarlyEnd();
  // A negative delay counts as none.
  _run->delay = std::max(0.0f, seconds);
  return *this;
}

Tween& Tween::SetEase(Ease ease) {
  _run->ease = ease;
  // Drops a curve set earlier, so that the ease set last is the one left.
  _run->curve.reset();
  return *this;
}

Tween& Tween::SetEase(Curve curve) {
  _run->curve = std::move(curve);
  return *this;
}

Tween& Tween::SetLoops(int count, LoopMode mode) {
  // A count of 0 becomes 1, while a negative one is passed on as it is.
  _run->loops = count == 0 ? 1 : count;
  _run->loopMode = mode;
  return *this;
}

Tween& Tween::SetClock(Clock clock) {
  _run->clock = clock;
  // The run was enlisted before this clock was set, so it is enlisted again.
  _run->Enlist();
  return *this;
}

Tween& Tween::SetReusable() {
  _run->reusable = true;
  return *this;
}

Tween& Tween::OnUpdate(Callback<void()> action) {
  _run->onUpdate.push_back(std::move(action));
  return *this;
}

Tween& Tween::OnLoopEnd(Callback<void()> action) {
  _run->onLoopEnd.push_back(std::move(action));
  return *this;
}

Tween& Tween::OnComplete(Callback<void()> action) {
  _run->onComplete.push_back(std::move(action));
  return *this;
}

void Tween::Kill() {
  // The copy keeps the run alive until the call returns, even if this handle is cleared or
  // destroyed meanwhile.
  if (auto run = _run) run->Kill();
}

void Tween::Complete() {
  if (auto run = _run) run->Complete();
}

void Tween::Pause() {
  if (_run) _run->paused = true;
}

void Tween::Resume() {
  if (_run) _run->paused = false;
}

void Tween::Restart() {
  if (!_run) return;
  _run->Rewind();
  _run->Play(false);
}

void Tween::PlayForwards() {
  if (_run) _run->Play(false);
}

void Tween::PlayBackwards() {
  if (_run) _run->Play(true);
}

bool Tween::Active() const { return _run && !_run->Over(); }
bool Tween::Playing() const { return Active() && !_run->paused; }
// An empty handle counts as killed, and so as neither active nor playing.
bool Tween::Killed() const { return !_run || _run->Killed(); }
float Tween::Duration() const { return _run ? static_cast<float>(_run->duration) : 0; }
// Without a run the task is already finished, so waiting for it does not hang.
Task<> Tween::GetTask() const { return _run ? _run->GetTask() : Task<>::FromResult(); }

Sequence::Sequence(Living* target) : Tween(MakeRecycled<detail::SequenceRun>(target)) { _run->Enlist(); }

Sequence& Sequence::Insert(float time, Tween tween) {
  // The constructor makes the run a SequenceRun, which is what allows the cast here and in Join.
  // An empty tween is skipped.
  if (tween._run) static_cast<detail::SequenceRun&>(*_run).Insert(time, std::move(tween._run));
  return *this;
}

Sequence& Sequence::Append(Tween tween) { return Insert(Duration(), std::move(tween)); }

Sequence& Sequence::Join(Tween tween) {
  auto start = static_cast<detail::SequenceRun&>(*_run).LastStart();
  return Insert(static_cast<float>(start), std::move(tween));
}

Sequence& Sequence::AppendDelay(float seconds) {
  // Append and AppendCall start at the duration, so a longer one pushes back what follows: at 0.5,
  // a delay of 0.25 puts the next one at 0.75.
  _run->duration += seconds;
  return *this;
}

Sequence& Sequence::InsertCall(float time, Callback<void()> action) {
  // A call is a tween without target or length, whose completion runs the action.
  return Insert(time, Start(nullptr, 0, {}, {}).OnComplete(std::move(action)));
}

Sequence& Sequence::AppendCall(Callback<void()> action) { return InsertCall(Duration(), std::move(action)); }

}  // namespace engine
