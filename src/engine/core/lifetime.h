#pragma once

#include "engine/core/loop.h"

namespace engine {

class LifetimeSource;

// The time of a battle's room, of one use of a pooled body, or of the player's stay on a screen. What is tied to it
// or waits within it ends with it, a wait by Cancelled and at once:
//
//   Interval(1).Subscribe([this] { Tick(); }).AddTo(Life());
//   co_await Life().Delay(0.5);
//   auto tree = co_await Life().Wait(loader.LoadAsync<BehaviourTree>(path));
class Lifetime {
 public:
  // One that is over.
  Lifetime() = default;

  bool IsOver() const;
  // Ends the running task if it is over.
  void Check() const {
    if (IsOver()) throw Cancelled();
  }
  // For AddTo.
  operator Subscriptions&() const;

  Task<> Delay(double seconds, Clock clock = Clock::Scaled) const;
  Task<> NextFrame() const;
  Task<> NextStep() const;
  // The condition is not tested once it is over.
  Task<> Until(Callback<bool()> condition) const;
  // The task itself runs on.
  template <class T>
  Task<T> Wait(Task<T> task) const {
    return ResultOf(WaitForEnd(task.Done(), [&](auto action) { task.Then(std::move(action)); }), task);
  }
  // Waits for the task's end in any case. Only what follows is left out once it is over.
  template <class T>
  Task<T> WaitOut(Task<T> task) const {
    return ResultWithin(*this, std::move(task));
  }

 private:
  friend class LifetimeSource;
  using Then = Callback<void(Callback<void()>)>;

  Task<> WaitForEnd(bool hasEnded, const Then& then) const;
  template <class T>
  static Task<T> ResultOf(Task<> end, Task<T> task) {
    co_await end;
    co_return task.Get();
  }
  template <class T>
  static Task<T> ResultWithin(Lifetime life, Task<T> task) {
    if constexpr (std::is_void_v<T>) {
      co_await task;
      life.Check();
    } else {
      T result = co_await task;
      life.Check();
      co_return std::move(result);
    }
  }

  Ptr<LifetimeSource> _source;
  int _number = 0;
};

// Of whatever has one lifetime after the other. The first begins with it.
class LifetimeSource final : public Living {
 public:
  Lifetime Current();
  void End();
  // Ends the present one, and begins the next.
  void Renew();

 private:
  friend class Lifetime;

  int _number = 0;
  bool _isOver = false;
};

inline bool Lifetime::IsOver() const {
  auto* source = _source.Get();
  return !source || source->_isOver || source->_number != _number;
}

// A handle to a room or a pooled body that reads as null once its present `Life()` is over, although the body
// may be in use again. Using it then ends the running task or handler, quietly.
template <class T>
class LifePtr {
 public:
  LifePtr() = default;
  LifePtr(std::nullptr_t) {}
  LifePtr(T* object) : _object(object), _life(object ? object->Life() : Lifetime()) {}
  LifePtr(T& object) : LifePtr(&object) {}
  template <std::derived_from<T> U>
  LifePtr(const Ptr<U>& object) : LifePtr(object.Get()) {}
  template <std::derived_from<T> U>
  LifePtr(const LifePtr<U>& other) : LifePtr(other.Get()) {}

  T* Get() const { return _life.IsOver() ? nullptr : _object; }
  explicit operator bool() const { return Get() != nullptr; }
  // One that never had an object throws MissingObject, which is logged.
  T* operator->() const {
    if (!_object) detail::ThrowMissing(PlainNameOf<T>());
    _life.Check();
    return _object;
  }
  T& operator*() const { return *operator->(); }
  friend bool operator==(const LifePtr& a, const T* b) { return a.Get() == b; }

  const Lifetime& Life() const { return _life; }

 private:
  T* _object = nullptr;
  Lifetime _life;
};

}  // namespace engine
