/*
 * Carries a coroutine from Begin to End, which settles what others await. In between, Run owns
 * itself through `self`, so it goes on without any handle to it.
 */
#include "engine/object/routine.h"

namespace engine {

Routine::Run::~Run() {
  if (coroutine) coroutine.destroy();  // never begun
}

void Routine::Run::Begin() {
  if (self || end.Done() || stopped) return;
  self = shared_from_this();
  executing = true;
  coroutine.resume();
}

void Routine::Run::Stop() {
  if (stopped || end.Done()) return;
  stopped = true;
  if (executing) return;  // it ends at its next wait
  auto keep = shared_from_this();
  std::exchange(coroutine, nullptr).destroy();
  End(detail::Cancellation());
}

void Routine::Run::End(std::exception_ptr error) {
  auto keep = std::move(self);
  if (error)
    end.Fail(std::move(error));
  else
    end.Set();
}

void Routine::promise_type::Final::await_suspend(std::coroutine_handle<promise_type> coroutine) noexcept {
  // Run and error leave the promise first, as destroy() frees the frame that holds them; the
  // nulled handle keeps ~Run from destroying it again.
  auto run = coroutine.promise().run->shared_from_this();
  auto error = std::move(coroutine.promise().error);
  run->coroutine = nullptr;
  run->executing = false;
  coroutine.destroy();
  run->End(std::move(error));
}

}  // namespace engine
