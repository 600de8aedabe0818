/*
 * Carries a task's end to those who wait: the state is marked done, listeners run one by one, and
 * an unobserved error other than the shared cancellation is logged when the state dies.
 */
#include "engine/core/task.h"

#include "engine/core/log.h"

namespace engine::detail {

int CoroutineBase::running = 0;

const std::exception_ptr& Cancellation() {
  // Never freed, so states destroyed during program exit can still compare with it.
  static auto& cancelled = *new std::exception_ptr(std::make_exception_ptr(Cancelled()));
  return cancelled;
}

Keep<Living> CoroutineBase::KeepIfOwned(Living* living) {
  return living->IsKept() ? Keep<Living>(living) : Keep<Living>();
}

TaskState::~TaskState() {
  if (_error && !_observed && _error != Cancellation()) ReportError(_error, "task");
}

bool TaskState::WasCancelled() const {
  if (!_error) return false;
  if (_error == Cancellation()) return true;
  // A Cancelled that was thrown is another exception object, so only its type tells.
  try {
    std::rethrow_exception(_error);
  } catch (const Cancelled&) {
    return true;
  } catch (...) {
    return false;
  }
}

void TaskState::Finish() {
  _done = true;
  while (auto* listener = _listeners.First()) {
    // Unlinked first, as the call may destroy the listener; it may also remove others, so the loop
    // rereads the list.
    listener->Unlink();
    listener->OnTaskEnd();
  }
}

void TaskState::Then(Callback<void()> action) {
  if (_done) {
    action();
    return;
  }
  struct Action final : TaskListener, Recycled {
    explicit Action(Callback<void()> f) : action(std::move(f)) {}
    void OnTaskEnd() override {
      // Deletes itself after the call, even when the action throws.
      std::unique_ptr<Action> self(this);
      try {
        action();
      } catch (...) {
        ReportError(std::current_exception(), "end of a task");
      }
    }
    Callback<void()> action;
  };
  Listen(*new Action(std::move(action)));
}

}  // namespace engine::detail
