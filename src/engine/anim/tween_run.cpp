/*
 * Moves the running tweens on in each tween phase and works out what they show. AdvanceAll has
 * each listed run add the frame's time and pass the new total to Seek, which walks through the
 * loops in between, shows the state by ShowLoop, calls back and ends the run. A sequence is a run
 * whose ShowLoop seeks its parts, so these follow the outer time. Callbacks may start or kill
 * tweens in the middle of this, so the lists are walked by index and the killed state is checked
 * again.
 */
#include "engine/anim/tween_run.h"

#include "engine/core/log.h"

namespace engine::detail {
namespace {

// In order of their start. Never destroyed: objects with static lifetime may still kill theirs.
std::vector<std::shared_ptr<TweenRun>>& Running() {
  static auto* running = new std::vector<std::shared_ptr<TweenRun>>();
  return *running;
}

void AdvanceAll() {
  auto& running = Running();
  // Tweens that start meanwhile have their first turn in the next frame.
  for (size_t i = 0, count = running.size(); i < count; ++i)
    if (!running[i]->Advance()) running[i] = nullptr;
  // Finished runs are only blanked during the walk, as erasing them there would shift the indexes
  // and skip others.
  std::erase(running, nullptr);
}

template <class Visit>
void VisitRunning(Visit visit) {
  auto& running = Running();
  for (size_t i = 0; i < running.size(); ++i)
    if (auto* run = running[i].get(); run && !run->Over()) visit(*run);
}

const bool hasStation = Loop::AddStation(Phase::Tweens, AdvanceAll);
const bool hasCancel = Loop::AddCancel([] {
  bool any = false;
  VisitRunning([&](TweenRun& run) {
    any = true;
    run.Kill();
  });
  Running().clear();
  return any;
});

// Each action has its own try, so one that throws doesn't keep the rest from being called.
void CallAll(const RecycledVector<Callback<void()>>& actions) {
  for (size_t i = 0; i < actions.size(); ++i) {
    try {
      actions[i]();
    } catch (...) {
      ReportError(std::current_exception(), "tween");
    }
  }
}

// A long hitch must not swallow a whole animation.
constexpr double longestFrame = 0.1;
// In seconds. Summed frame times can fall just short of a loop's end, which would otherwise count
// as not reached.
constexpr double hair = 1e-6;

}  // namespace

TweenRun::TweenRun(Living* target, double length, Callback<void()> begin, Callback<void(float)> show)
    : duration(std::max(0.0, length)),
      _begin(std::move(begin)),
      _show(std::move(show)),
      _target(target),
      _hasTarget(target != nullptr) {}

void TweenRun::Enlist() {
  _clockTime = Time::NowNanoseconds(clock);
  if (!_listed && !_nested) Running().push_back(shared_from_this());
  _listed = true;
  if (duration > 0 || _begun || !_show) return;
  // Without a duration the end value shows here already; _endedEarly keeps Seek from showing it a
  // second time.
  _begun = _endedEarly = true;
  if (_begin) _begin();
  _show(1);
}

void TweenRun::TakeBackEarlyEnd() {
  if (!std::exchange(_endedEarly, false)) return;
  _begun = false;
  _show(0);
}

void TweenRun::Nest() {
  TakeBackEarlyEnd();
  _nested = true;
  // An endless part would make the sequence infinitely long.
  if (Endless()) loops = 1;
}

int TweenRun::LoopCount() const {
  if (duration <= 0) return 1;
  return loops < 0 ? std::numeric_limits<int>::max() : loops;
}

double TweenRun::Length() const {
  return Endless() ? std::numeric_limits<double>::infinity() : delay + duration * LoopCount();
}

bool TweenRun::Advance() {
  auto now = Time::NowNanoseconds(clock);
  // Taken before the check for a pause, so the time spent paused is not made up for on resuming.
  double passed = std::min(longestFrame, static_cast<double>(now - std::exchange(_clockTime, now)) * 1e-9);
  if (!_nested) {
    if (TargetGone()) Kill();
    if (!Over() && paused) return true;
    try {
      if (!Over()) Seek(_backwards ? _time - passed : _time + passed, false);
      // Playing backwards stops where the delay ends and doesn't call onComplete, though those who
      // await it go on.
      if (!Over() && _backwards && _time <= delay) End(false);
    } catch (...) {
      ReportError(std::current_exception(), "tween");
      Kill();
    }
    if (!Over()) return true;
    // Kill leaves this to the next Advance, as it may be called from one of the very functions
    // that are released.
    if (_killed || !reusable) Release();
  }
  _listed = false;
  return false;
}

void TweenRun::Seek(double time, bool quietly) {
  if (_killed || TargetGone()) return;
  double length = Length();
  _time = length - time < hair ? length : std::max(0.0, time);
  double played = _time - delay;
  if (played < 0) {
    if (_begun) ShowLoop(0, 0, true);
    _loop = 0;
    return;
  }
  if (!std::exchange(_begun, true) && _begin) _begin();

  int count = LoopCount();
  // With loops of 0.5, 1.2 seconds played give loop 2, and the last ShowLoop below gets the
  // remaining 0.2.
  int loop = duration > 0 ? static_cast<int>(std::min<double>(count, (played + hair) / duration)) : 1;
  // Each loop passed is shown at its full end first, so a long frame leaves no part of a sequence
  // unfinished.
  while (_loop < loop && !_killed) {
    if (!_endedEarly) ShowLoop(_loop, duration, quietly);
    ++_loop;
    if (_loop < count && loopMode == LoopMode::Restart) RewindLoop();
    if (!quietly) CallAll(onLoopEnd);
  }
  while (_loop > loop) {
    if (_loop < count) ShowLoop(_loop, 0, true);
    ShowLoop(--_loop, duration, true);
  }
  if (_loop < count && !_killed) ShowLoop(_loop, played - _loop * duration, quietly);
  if (quietly || _killed) return;
  CallAll(onUpdate);
  if (_time >= length && !_backwards) End(true);
}

void TweenRun::ShowLoop(int loop, double seconds, bool quietly) {
  seconds = std::clamp(seconds, 0.0, duration);
  // Odd loops are mirrored: 0.5 seconds into loop 1 of a 2 second tween shows the state at 1.5.
  ShowLoop(loopMode == LoopMode::BackAndForth && loop % 2 ? duration - seconds : seconds, quietly);
}

void TweenRun::ShowLoop(double seconds, bool) {
  if (_show) _show(Eased(seconds));
}

float TweenRun::Eased(double seconds) const {
  float share = duration > 0 ? static_cast<float>(seconds / duration) : 1;
  return curve ? curve->At(share * curve->EndTime()) : ApplyEase(ease, share);
}

// _begun stays set, so a replay leaves from the start value already noted.
void TweenRun::Rewind() {
  if (_killed || TargetGone()) return;
  if (_begun) ShowLoop(0, 0, true);
  RewindLoop();
  _time = 0;
  _loop = 0;
  _ended = false;
  _endedEarly = false;
}

void TweenRun::Play(bool toBackwards) {
  if (_killed || (_ended && !reusable)) return;
  _backwards = toBackwards;
  _ended = false;
  paused = false;
  Enlist();
}

void TweenRun::Complete() {
  if (Over()) return;
  _backwards = false;
  Seek(Endless() ? delay + (_loop + 1) * duration : Length(), false);
  End(true);
}

void TweenRun::End(bool callBack) {
  if (std::exchange(_ended, true)) return;
  // Taken out before the callbacks, so one that plays the tween again and awaits it gets a
  // completion of its own.
  auto end = std::exchange(_end, {});
  if (callBack) CallAll(onComplete);
  if (end) end->Set();
}

void TweenRun::Kill() {
  if (Over()) return;
  _killed = true;
  if (auto end = std::exchange(_end, {})) end->Cancel();
}

void TweenRun::Release() {
  _begin = {};
  _show = {};
  onUpdate.clear();
  onLoopEnd.clear();
  onComplete.clear();
}

Task<> TweenRun::GetTask() {
  if (_ended) return Task<>::FromResult();
  if (!_end) _end.emplace();
  auto task = _end->GetTask();
  if (_killed) _end.reset();  // cancels it
  return task;
}

void SequenceRun::Insert(double start, std::shared_ptr<TweenRun> run) {
  // Has to come before Length is read, because it makes an endless run finite.
  run->Nest();
  _lastStart = start;
  duration = std::max(duration, start + run->Length());
  auto at = std::upper_bound(_parts.begin(), _parts.end(), start,
                             [](double s, auto& part) { return s < part.start; });
  _parts.insert(at, {start, std::move(run)});
}

void SequenceRun::ShowLoop(double seconds, bool quietly) {
  double to = ease == Ease::Linear && !curve ? seconds : Eased(seconds) * duration;
  double from = std::exchange(_shown, to);
  if (to >= from) {
    // Going from 1 to 1.2 skips a part that ended at 1 and seeks one that starts at 1 to 0.2.
    for (size_t i = 0; i < _parts.size() && _parts[i].start <= to; ++i)
      if (auto part = _parts[i]; part.End() > from) part.run->Seek(to - part.start, quietly);
    return;
  }
  // Last part first, so that where two change the same value, the earlier one's state remains.
  for (size_t i = _parts.size(); i-- > 0;) {
    auto part = _parts[i];
    if (part.start > from || part.End() < to) continue;
    if (part.start < to)
      part.run->Seek(to - part.start, true);
    else
      part.run->Rewind();
  }
}

void SequenceRun::RewindLoop() {
  for (size_t i = _parts.size(); i-- > 0;) _parts[i].run->Rewind();
  // Below 0, so that a part without length at time 0 still ends after `from` and gets played.
  _shown = -1;
}

void SequenceRun::Release() {
  TweenRun::Release();
  _parts.clear();
}

}  // namespace engine::detail

namespace engine {

void Tween::KillAll(const Living& target, bool complete) {
  detail::VisitRunning([&](detail::TweenRun& run) {
    if (!run.HasTarget(target)) return;
    if (complete)
      run.Complete();
    else
      run.Kill();
  });
}

}  // namespace engine
