/*
 * Holds a callable of a given signature as a value that can be copied or be empty. The callable
 * sits behind the virtual Held, and each Callback owns its own: a copy clones it with its
 * captures, a move hands over the pointer.
 */
#pragma once

#include <functional>
#include <memory>
#include <type_traits>

#include "engine/core/recycled.h"

namespace engine {

template <class Signature>
class Callback;

// As std::function, but with its captures in recycled memory.
template <class Result, class... Args>
class Callback<Result(Args...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  template <class F>
    requires(!std::is_same_v<F, Callback> && std::is_invocable_r_v<Result, F&, Args...>)
  Callback(F function) {
    // A null function pointer or an empty std::function makes an empty Callback, not one that
    // seems callable and fails later.
    if constexpr (std::is_assignable_v<F&, std::nullptr_t>)
      if (!function) return;
    _held.reset(new Holding<F>(std::move(function)));
  }
  Callback(const Callback& other) : _held(other ? other._held->Copy() : nullptr) {}
  Callback(Callback&&) noexcept = default;
  Callback& operator=(Callback other) noexcept {
    _held.swap(other._held);
    return *this;
  }

  explicit operator bool() const { return _held != nullptr; }
  // Const only for the pointer: a mutable lambda still changes its captures from call to call.
  Result operator()(Args... args) const {
    if (!_held) throw std::bad_function_call();
    return _held->Call(std::forward<Args>(args)...);
  }

 private:
  struct Held : Recycled {
    virtual ~Held() = default;
    virtual Result Call(Args&&... args) = 0;
    virtual Held* Copy() const = 0;
  };
  template <class F>
  struct Holding final : Held {
    explicit Holding(F f) : function(std::move(f)) {}
    Result Call(Args&&... args) override {
      // The cast lets a function that returns something serve where Result is void.
      return static_cast<Result>(function(std::forward<Args>(args)...));
    }
    Held* Copy() const override { return new Holding(function); }
    F function;
  };

  std::unique_ptr<Held> _held;
};

}  // namespace engine
