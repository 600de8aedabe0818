#include "engine/core/task.h"

#include "engine/core/log.h"

namespace engine::detail {

int CoroutineBase::running = 0;

Keep<Living> CoroutineBase::KeepIfOwned(Living* living) {
  return living->IsKept() ? Keep<Living>(living) : Keep<Living>();
}

TaskState::~TaskState() {
  if (_error && !_observed) ReportError(_error, "task");
}

bool TaskState::WasCancelled() const {
  if (!_error) return false;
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
    listener->Unlink();
    listener->OnTaskEnd();
  }
}

void TaskState::Then(std::function<void()> action) {
  if (_done) {
    action();
    return;
  }
  struct Action final : TaskListener {
    explicit Action(std::function<void()> f) : action(std::move(f)) {}
    void OnTaskEnd() override {
      std::unique_ptr<Action> self(this);
      action();
    }
    std::function<void()> action;
  };
  Listen(*new Action(std::move(action)));
}

}  // namespace engine::detail
