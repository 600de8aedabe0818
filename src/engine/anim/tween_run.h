#pragma once

#include "engine/anim/tween.h"

namespace engine::detail {

// What stands behind a Tween. Its time counts from its start, delay included.
class TweenRun : public std::enable_shared_from_this<TweenRun> {
 public:
  TweenRun(Living* target, double duration, Callback<void()> begin, Callback<void(float)> show);
  virtual ~TweenRun() = default;

  // Joins those that run by themselves.
  void Enlist();
  // Becomes part of a sequence, which moves it from now on.
  void Nest();
  // One frame. Returns false when it is over and can leave the list.
  bool Advance();
  // Quietly means without callbacks.
  void Seek(double time, bool quietly);
  // Back to before its start.
  void Rewind();
  void Kill();
  void Complete();
  void Play(bool toBackwards);
  bool HasTarget(const Living& living) const { return _hasTarget && _target == &living; }
  bool Over() const { return _killed || _ended; }
  bool Killed() const { return _killed; }
  bool Endless() const { return loops < 0 && duration > 0; }
  double Length() const;  // of everything
  Task<> GetTask();
  // Its end value, set at once because it takes no time, was too early.
  void TakeBackEarlyEnd();

  double duration;
  double delay = 0;
  int loops = 1;
  LoopMode loopMode = LoopMode::Restart;
  Clock clock = Clock::Scaled;
  Ease ease = Ease::OutQuad;
  std::optional<Curve> curve;
  bool paused = false;
  bool reusable = false;
  RecycledVector<Callback<void()>> onUpdate, onLoopEnd, onComplete;

 protected:
  // Shows the state after so many seconds of one loop.
  virtual void ShowLoop(double seconds, bool quietly);
  // The loop jumps back to its start.
  virtual void RewindLoop() {}
  virtual void Release();
  float Eased(double seconds) const;  // share of a loop
  bool TargetGone() const { return _hasTarget && !_target; }

 private:
  int LoopCount() const;
  void ShowLoop(int loop, double seconds, bool quietly);
  void End(bool callBack);

  Callback<void()> _begin;
  Callback<void(float)> _show;
  Ptr<Living> _target;
  bool _hasTarget;
  std::optional<Completion<>> _end;
  double _time = 0;
  int64_t _clockTime = 0;
  int _loop = 0;
  bool _begun = false;
  bool _ended = false;
  bool _killed = false;
  bool _backwards = false;
  bool _listed = false;
  bool _nested = false;
  bool _endedEarly = false;
};

class SequenceRun final : public TweenRun {
 public:
  explicit SequenceRun(Living* target) : TweenRun(target, 0, {}, {}) { ease = Ease::Linear; }
  void Insert(double start, std::shared_ptr<TweenRun> run);
  double LastStart() const { return _lastStart; }

 private:
  struct Part {
    double start;
    std::shared_ptr<TweenRun> run;
    double End() const { return start + run->Length(); }
  };
  void ShowLoop(double seconds, bool quietly) override;
  void RewindLoop() override;
  void Release() override;

  RecycledVector<Part> _parts;  // in order of their start
  double _shown = -1;
  double _lastStart = 0;
};

}  // namespace engine::detail
