#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/anim/curve.h"
#include "engine/core/color.h"
#include "engine/core/living.h"
#include "engine/core/loop.h"
#include "engine/core/task.h"

namespace engine {

class Object;
class Rectangle;

namespace detail {
class TweenRun;
}

// How a tween that plays several times goes on.
ENUM(LoopMode, Restart, BackAndForth);

ENUM(PathKind, Straight, CatmullRom);

struct ShakeOptions {
  int vibrato = 10;       // turns a second
  float randomness = 90;  // degrees by which each turn may leave the line of the last one
  bool fadeOut = true;
};

// A value on its way to another. It runs by itself; keep it to stop or steer it:
//
//   Tween::To(*image, &Image::color, Color::red, 0.3f);
//   co_await Tween::Move(*object, target, 0.5f).SetEase(Ease::OutBack);
//   _tween.Kill();
//   _tween = Tween::Value(*this, 0.0f, 1.0f, 0.2f, [this](float share) { Show(share); });
//
// The first argument is its target: the tween ends when that is destroyed, and KillAll finds it by that.
// It leaves from the value it finds when it begins, after its delay. With a duration of 0 it sets the end
// value at once. Copies refer to the same tween; an empty one has ended.
class Tween {
 public:
  Tween() = default;

  // ── Starting ──
  // A member of a component.
  template <class C, class Base, class T>
  static Tween To(C& target, T Base::* member, std::type_identity_t<T> end, float duration) {
    return To(
        target, [&target, member] { return target.*member; },
        [&target, member](const T& value) { target.*member = value; }, end, duration);
  }
  // Anything that can be read and written: numbers, vectors, colours, rotations.
  template <class Get, class Set, class T = std::decay_t<std::invoke_result_t<Get>>>
  static Tween To(Living& target, Get get, Set set, std::type_identity_t<T> end, float duration);
  template <class T, class Set>
  static Tween Value(Living& target, T start, std::type_identity_t<T> end, float duration, Set set) {
    return To(target, [start] { return start; }, std::move(set), end, duration);
  }
  // For values that belong to no object of a scene: it ends only by itself or when killed.
  template <class T, class Set>
  static Tween Value(T start, std::type_identity_t<T> end, float duration, Set set);

  static Tween Move(Object& object, glm::vec3 position, float duration);
  static Tween LocalMove(Object& object, glm::vec3 position, float duration);
  static Tween AnchoredMove(Rectangle& rectangle, glm::vec2 position, float duration);
  static Tween Scale(Object& object, glm::vec3 scale, float duration);
  static Tween Scale(Object& object, float scale, float duration) {
    return Scale(object, glm::vec3(scale), duration);
  }
  // The shortest way.
  static Tween LocalRotate(Object& object, glm::vec3 degrees, float duration);
  // By so much, also beyond a full turn.
  static Tween LocalRotateBy(Object& object, glm::vec3 degrees, float duration);
  // Along world points; a closed path returns to where it began.
  static Tween Path(Object& object, std::vector<glm::vec3> points, float duration,
                    PathKind kind = PathKind::CatmullRom, bool closed = false, bool facingAhead = false);
  // Trembles about the local position, up to `strength` along each axis, and comes back to it.
  static Tween Shake(Object& object, float duration, glm::vec3 strength, ShakeOptions options = {});

  // ── Settings, before it begins ──
  Tween& SetDelay(float seconds);
  Tween& SetEase(Ease ease);
  Tween& SetEase(Curve curve);                                    // share of the way over the curve's length
  Tween& SetLoops(int count, LoopMode mode = LoopMode::Restart);  // -1 for ever
  Tween& SetClock(Clock clock);
  // After its end it may be played again.
  Tween& SetReusable();

  // ── What happens, in the tween phase; several add up ──
  Tween& OnUpdate(Callback<void()> action);
  Tween& OnLoopEnd(Callback<void()> action);
  Tween& OnComplete(Callback<void()> action);

  // ── Steering ──
  // Stops where it is, without a callback; those who await it get Cancelled.
  void Kill();
  // Jumps to the end value and calls back. An endless one ends with its present loop.
  void Complete();
  void Pause();
  void Resume();
  // From the very beginning, with its delay.
  void Restart();
  // Run on from where it is, also after its end.
  void PlayForwards();
  void PlayBackwards();

  // Neither at its end nor killed.
  bool Active() const;
  bool Playing() const;    // active and not paused
  bool Killed() const;     // so is an empty one
  float Duration() const;  // of one loop

  // Ends when the tween does; at once for one that has ended.
  Task<> GetTask() const;
  auto operator co_await() const { return GetTask().operator co_await(); }
  void Forget() const {}

  // Ends the tweens of this target that are in no sequence. The placement of an interface element belongs to
  // its object.
  static void KillAll(const Living& target, bool complete = false);

 protected:
  friend class Sequence;
  explicit Tween(std::shared_ptr<detail::TweenRun> run) : _run(std::move(run)) {}
  static Tween Start(Living* target, float duration, Callback<void()> begin, Callback<void(float)> show);
  std::shared_ptr<detail::TweenRun> _run;
};

// Tweens one after the other or together. Those added no longer run by themselves.
//
//   co_await Sequence()
//       .Append(Tween::Scale(*icon, 1.3f, 0.1f))
//       .Join(Tween::To(*icon->Get<Image>(), &Image::color, Color::white, 0.1f))
//       .AppendDelay(0.2f)
//       .AppendCall([this] { ShowPrice(); });
//
// An ease or loops set here apply to the whole. It can have a target of its own.
class Sequence : public Tween {
 public:
  Sequence() : Sequence(nullptr) {}
  explicit Sequence(Living& target) : Sequence(&target) {}

  Sequence& Append(Tween tween);
  // Begins together with the one added last.
  Sequence& Join(Tween tween);
  Sequence& Insert(float time, Tween tween);
  Sequence& AppendDelay(float seconds);
  Sequence& AppendCall(Callback<void()> action);
  Sequence& InsertCall(float time, Callback<void()> action);

 private:
  explicit Sequence(Living* target);
};

// ── Definitions ──

namespace detail {

// `t` may lie outside 0 to 1 where an ease overshoots.
template <class T>
T Blend(const T& from, const T& to, float t) {
  if (t == 1) return to;
  if constexpr (std::is_integral_v<T>)
    return static_cast<T>(std::llround(static_cast<double>(from) + static_cast<double>(to - from) * t));
  else if constexpr (std::is_same_v<T, Color>)
    return Color::FromVector(Blend(from.AsVector(), to.AsVector(), t));
  else if constexpr (std::is_same_v<T, glm::quat>)
    return glm::slerp(from, to, t);
  else
    return from + (to - from) * t;
}

}  // namespace detail

template <class Get, class Set, class T>
Tween Tween::To(Living& target, Get get, Set set, std::type_identity_t<T> end, float duration) {
  auto start = MakeRecycled<T>(end);
  return Start(
      &target, duration, [start, get = std::move(get)] { *start = get(); },
      [start, end, set = std::move(set)](float share) mutable { set(detail::Blend(*start, end, share)); });
}

template <class T, class Set>
Tween Tween::Value(T start, std::type_identity_t<T> end, float duration, Set set) {
  return Start(nullptr, duration, {}, [start, end, set = std::move(set)](float share) mutable {
    set(detail::Blend(start, end, share));
  });
}

}  // namespace engine
