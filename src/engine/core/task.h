#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <tuple>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/errors.h"
#include "engine/core/linked_list.h"
#include "engine/core/living.h"

namespace engine {

template <class T = void>
class Task;

namespace detail {

// One Cancelled for all who end a task by hand: it is known again without being thrown, which is slow.
const std::exception_ptr& Cancellation();

// Hears that a task has ended; leaves the task when destroyed.
struct TaskListener : ListNode {
  virtual void OnTaskEnd() = 0;

 protected:
  ~TaskListener() = default;
};

// A task's outcome, shared by the running coroutine and everyone who holds the task.
class TaskState : public Recycled {
 public:
  virtual ~TaskState();
  bool Done() const { return _done; }
  bool Failed() const { return _done && _error; }
  bool WasCancelled() const;
  const std::exception_ptr& Error() const { return _error; }
  void Fail(std::exception_ptr error) { _error = std::move(error); }
  void Finish();
  void Listen(TaskListener& listener) { _listeners.Append(listener); }
  // Calls `action` once at the end; at once if that has been.
  void Then(Callback<void()> action);
  // Throws what the task failed with.
  void Check() {
    _observed = true;
    if (_error) std::rethrow_exception(_error);
  }
  void MarkObserved() { _observed = true; }
  int refs = 0;

 private:
  bool _done = false;
  bool _observed = false;
  std::exception_ptr _error;
  LinkedList<TaskListener> _listeners;
};

template <class T>
struct TaskResult : TaskState {
  std::optional<T> value;
  T Take() {
    Check();
    if constexpr (std::is_copy_constructible_v<T>) {
      if (refs > 1) return *value;
    }
    return std::move(*value);
  }
};
template <>
struct TaskResult<void> : TaskState {
  void Take() { Check(); }
};

template <class State>
class StateRef {
 public:
  StateRef() = default;
  explicit StateRef(State* state) : _state(state) { Hold(); }
  StateRef(const StateRef& other) : _state(other._state) { Hold(); }
  StateRef(StateRef&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
  ~StateRef() { Release(); }
  StateRef& operator=(StateRef other) noexcept {
    std::swap(_state, other._state);
    return *this;
  }
  State* operator->() const { return _state; }
  State* Get() const { return _state; }
  explicit operator bool() const { return _state != nullptr; }

 private:
  void Hold() {
    if (_state) ++_state->refs;
  }
  void Release() {
    if (_state && --_state->refs == 0) delete _state;
  }
  State* _state = nullptr;
};

template <class T>
concept SharedModel = requires(T& model) { model.weak_from_this(); };

// What every coroutine of the game has: it keeps the memory of the object whose member it is.
class CoroutineBase : public Recycled {
 public:
  CoroutineBase() { ++running; }
  template <class Self, class... Args>
  explicit CoroutineBase(Self& self, Args&...) {
    ++running;
    using Bare = std::remove_const_t<Self>;
    if constexpr (std::is_base_of_v<Living, Bare>) {
      _owner = const_cast<Bare&>(self);
      // An object on the stack, as in a test, is kept by nobody.
      _keep = KeepIfOwned(const_cast<Bare*>(&self));
    } else if constexpr (SharedModel<Bare>) {
      _model = std::shared_ptr<const void>(self.weak_from_this().lock());
    }
  }
  ~CoroutineBase() { --running; }
  CoroutineBase(const CoroutineBase&) = delete;

  // The object whose member the coroutine is, if it is one of the object tree.
  const Ptr<Living>& Owner() const { return _owner; }
  bool HasOwner() const { return static_cast<bool>(_keep); }

  // Coroutines that have not ended, for leak checks.
  static int running;

 private:
  static Keep<Living> KeepIfOwned(Living* living);
  Ptr<Living> _owner;
  Keep<Living> _keep;
  std::shared_ptr<const void> _model;
};

template <class T>
class TaskPromiseBase : public CoroutineBase {
 public:
  using CoroutineBase::CoroutineBase;

  Task<T> get_return_object() { return Task<T>(state); }
  std::suspend_never initial_suspend() noexcept { return {}; }
  void unhandled_exception() { state->Fail(std::current_exception()); }

  struct FinalAwaiter {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    __attribute__((noinline)) void await_suspend(std::coroutine_handle<Promise> coroutine) noexcept {
      // The frame goes first, with everything that it keeps; then the awaiters go on.
      auto state = std::move(coroutine.promise().state);
      coroutine.destroy();
      state->Finish();
    }
    void await_resume() noexcept {}
  };
  FinalAwaiter final_suspend() noexcept { return {}; }

  StateRef<TaskResult<T>> state{new TaskResult<T>()};
};

template <class T>
struct TaskPromise : TaskPromiseBase<T> {
  using TaskPromiseBase<T>::TaskPromiseBase;
  template <class U>
  void return_value(U&& value) {
    this->state->value.emplace(std::forward<U>(value));
  }
};
template <>
struct TaskPromise<void> : TaskPromiseBase<void> {
  using TaskPromiseBase<void>::TaskPromiseBase;
  void return_void() {}
};

template <class T>
class TaskAwaiter final : TaskListener {
 public:
  explicit TaskAwaiter(StateRef<TaskResult<T>> state) : _state(std::move(state)) {}
  bool await_ready() const { return _state->Done(); }
  void await_suspend(std::coroutine_handle<> waiting) {
    _waiting = waiting;
    _state->MarkObserved();
    _state->Listen(*this);
  }
  T await_resume() { return _state->Take(); }
  void StopListening() { Unlink(); }

 private:
  void OnTaskEnd() override { _waiting.resume(); }
  StateRef<TaskResult<T>> _state;
  std::coroutine_handle<> _waiting;
};

}  // namespace detail

// Work that may take several frames.
//
//   Task<int> PopupShop::ShowAsync() {
//     auto reply = co_await _useCase.LoadAsync();
//     co_return co_await WaitInputAsync();
//   }
//
// It starts at once and runs to its first real wait before the caller goes on. It can be kept, awaited by
// several and awaited again. Call Forget() on a task that nobody awaits; what it throws is then logged.
// Parameters go by value.
template <class T>
class [[nodiscard]] Task {
 public:
  using promise_type = detail::TaskPromise<T>;
  using Result = T;

  Task() = default;
  explicit Task(detail::StateRef<detail::TaskResult<T>> state) : _state(std::move(state)) {}

  // One that has ended already.
  template <class... Value>
  static Task FromResult(Value&&... value) {
    detail::StateRef state(new detail::TaskResult<T>());
    if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<Value>(value)...);
    state->Finish();
    return Task(std::move(state));
  }

  // False for a task that was never started.
  explicit operator bool() const { return static_cast<bool>(_state); }
  bool Done() const { return _state->Done(); }
  bool Failed() const { return _state->Failed(); }
  bool WasCancelled() const { return _state->WasCancelled(); }
  const std::exception_ptr& Error() const { return _state->Error(); }
  // The result of a task that is done; throws what it failed with.
  T Get() const {
    auto state = _state;
    return state->Take();
  }
  void Forget() const {}
  // Its failure has been dealt with and need not be logged.
  void MarkObserved() const { _state->MarkObserved(); }
  void Then(Callback<void()> action) const { _state->Then(std::move(action)); }

  auto operator co_await() const& { return detail::TaskAwaiter<T>(_state); }
  auto operator co_await() && { return detail::TaskAwaiter<T>(std::move(_state)); }

 private:
  detail::StateRef<detail::TaskResult<T>> _state;
};

// A task that code ends by hand; the first result counts, later ones are ignored. When the last copy goes
// without a result, whoever waits gets Cancelled.
template <class T = void>
class Completion {
 public:
  Completion() : _source(MakeRecycled<Source>()) {}

  Task<T> GetTask() const { return Task<T>(_source->state); }
  bool Done() const { return _source->state->Done(); }

  template <class... Value>
  bool Set(Value&&... value) const {
    auto state = _source->state;
    if (state->Done()) return false;
    if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<Value>(value)...);
    state->Finish();
    return true;
  }
  bool Fail(std::exception_ptr error) const {
    auto state = _source->state;
    if (state->Done()) return false;
    state->Fail(std::move(error));
    state->Finish();
    return true;
  }
  bool Cancel() const { return Fail(detail::Cancellation()); }

 private:
  struct Source {
    detail::StateRef<detail::TaskResult<T>> state{new detail::TaskResult<T>()};
    ~Source() {
      if (state->Done()) return;
      state->Fail(detail::Cancellation());
      state->Finish();
    }
  };
  std::shared_ptr<Source> _source;
};

namespace detail {

class AllOf : public std::enable_shared_from_this<AllOf> {
 public:
  template <class T>
  void Add(const Task<T>& task) {
    ++_open;
    task.Then([self = shared_from_this(), task] {
      if (task.Failed() && self->_end.Fail(task.Error())) task.MarkObserved();
      self->EndOne();
    });
  }
  Task<> Start() {
    auto task = _end.GetTask();
    EndOne();
    return task;
  }

 private:
  void EndOne() {
    if (--_open == 0) _end.Set();
  }
  int _open = 1;
  Completion<> _end;
};

class FirstOf : public std::enable_shared_from_this<FirstOf> {
 public:
  template <class T>
  void Add(const Task<T>& task) {
    ++_open;
    task.Then([self = shared_from_this(), task, index = _count++] {
      if (task.WasCancelled())
        self->EndOne();
      else if (!task.Failed())
        self->_end.Set(index);
      else if (self->_end.Fail(task.Error()))
        task.MarkObserved();
    });
  }
  Task<int> Start() {
    auto task = _end.GetTask();
    EndOne();
    return task;
  }

 private:
  void EndOne() {
    if (--_open == 0) _end.Cancel();
  }
  int _count = 0;
  int _open = 1;
  Completion<int> _end;
};

}  // namespace detail

// Ends when all have ended, or fails at once with the first failure, while the others run on. Results are
// read from the tasks.
template <class... T>
Task<> WhenAll(const Task<T>&... tasks) {
  auto all = MakeRecycled<detail::AllOf>();
  (all->Add(tasks), ...);
  return all->Start();
}
template <class T>
Task<> WhenAll(const std::vector<Task<T>>& tasks) {
  auto all = MakeRecycled<detail::AllOf>();
  for (auto& task : tasks) all->Add(task);
  return all->Start();
}

// The index of the first task to end; the earlier one wins a tie. Its failure passes on; a cancelled one
// is left out, unless all were.
template <class... T>
Task<int> WhenAny(const Task<T>&... tasks) {
  auto first = MakeRecycled<detail::FirstOf>();
  (first->Add(tasks), ...);
  return first->Start();
}
template <class T>
Task<int> WhenAny(const std::vector<Task<T>>& tasks) {
  auto first = MakeRecycled<detail::FirstOf>();
  for (auto& task : tasks) first->Add(task);
  return first->Start();
}

// Starts a coroutine lambda and keeps it until it has ended. It captures nothing, but takes what it needs:
//
//   Launch([](Ptr<PopupShop> shop, int id) -> Task<> { co_await shop->BuyAsync(id); }, this, id).Forget();
template <class F, class... Args>
auto Launch(F lambda, Args... args) -> std::invoke_result_t<F&, Args...> {
  auto kept = MakeRecycled<F>(std::move(lambda));
  auto task = (*kept)(std::move(args)...);
  task.Then([kept] {});
  return task;
}

}  // namespace engine
