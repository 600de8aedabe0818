#pragma once

#include <coroutine>
#include <memory>

#include "engine/core/task.h"

namespace engine {

// Step-by-step work of a component that stops for good when it is hidden, disabled or destroyed:
//
//   Routine Lamp::Blink() {
//     while (true) {
//       light->SetActive(!light->ActiveSelf());
//       co_await Delay(0.5);
//     }
//   }
//   …
//   Start(Blink());
//
// It begins when started, not when called. One routine can await another, which then stops with it.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  struct Awaiter;

  Routine() = default;
  // Ends it where it waits; its scope guards run. Whoever awaits it gets Cancelled.
  void Stop() const {
    if (auto run = _run) run->Stop();
  }
  bool Running() const { return _run && !_run->end.Done(); }
  // Ends when the routine does.
  Task<> GetTask() const { return _run->end.GetTask(); }
  void Forget() const {}
  Awaiter operator co_await() const;

 private:
  friend class Component;
  struct Run : std::enable_shared_from_this<Run> {
    std::coroutine_handle<promise_type> coroutine;
    std::shared_ptr<Run> self;  // from beginning to end
    bool executing = false;
    bool stopped = false;
    Completion<> end;
    ~Run();
    void Begin();
    void Stop();
    void End(std::exception_ptr error);
  };
  explicit Routine(std::shared_ptr<Run> run) : _run(std::move(run)) {}
  std::shared_ptr<Run> _run;
};

namespace detail {

template <class Awaitable>
auto AwaiterOf(Awaitable&& awaitable) {
  if constexpr (requires { static_cast<Awaitable&&>(awaitable).operator co_await(); })
    return static_cast<Awaitable&&>(awaitable).operator co_await();
  else
    return std::decay_t<Awaitable>(static_cast<Awaitable&&>(awaitable));
}

// Notes when the routine sleeps, and ends it where it was stopped from inside.
template <class Inner, class Run>
struct RoutineWait {
  Inner inner;
  Run* run;
  bool await_ready() { return run->stopped || inner.await_ready(); }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> waiting) {
    run->executing = false;
    if constexpr (std::is_same_v<decltype(inner.await_suspend(waiting)), bool>) {
      if (!inner.await_suspend(waiting)) {
        run->executing = true;
        return false;
      }
    } else {
      inner.await_suspend(waiting);
    }
    return true;
  }
  decltype(auto) await_resume() {
    run->executing = true;
    if (run->stopped) throw Cancelled();
    return inner.await_resume();
  }
};

}  // namespace detail

struct Routine::promise_type : detail::CoroutineBase {
  using detail::CoroutineBase::CoroutineBase;
  Routine get_return_object() {
    auto shared = MakeRecycled<Run>();
    shared->coroutine = std::coroutine_handle<promise_type>::from_promise(*this);
    run = shared.get();
    return Routine(std::move(shared));
  }
  std::suspend_always initial_suspend() noexcept { return {}; }
  struct Final {
    bool await_ready() noexcept { return false; }
    void await_suspend(std::coroutine_handle<promise_type> coroutine) noexcept;
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  template <class Awaitable>
  auto await_transform(Awaitable&& awaitable) {
    using Inner = decltype(detail::AwaiterOf(static_cast<Awaitable&&>(awaitable)));
    return detail::RoutineWait<Inner, Run>{detail::AwaiterOf(static_cast<Awaitable&&>(awaitable)), run};
  }

  Run* run = nullptr;
  std::exception_ptr error;
};

// Begins the awaited routine and stops it when the awaiting one is stopped.
struct Routine::Awaiter {
  explicit Awaiter(std::shared_ptr<Run> r) : run(std::move(r)), end(run->end.GetTask().operator co_await()) {}
  Awaiter(const Awaiter&) = default;
  ~Awaiter() {
    if (!waiting) return;
    end.StopListening();
    run->Stop();
  }
  bool await_ready() {
    if (!run->self) run->Begin();
    return end.await_ready();
  }
  void await_suspend(std::coroutine_handle<> coroutine) {
    waiting = true;
    end.await_suspend(coroutine);
  }
  void await_resume() {
    waiting = false;
    end.await_resume();
  }

  std::shared_ptr<Run> run;
  detail::TaskAwaiter<void> end;
  bool waiting = false;
};

inline Routine::Awaiter Routine::operator co_await() const { return Awaiter(_run); }

}  // namespace engine
