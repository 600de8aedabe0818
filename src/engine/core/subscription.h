#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/core/recycled.h"

namespace engine {

class Living;
class Subscriptions;

// What stands behind a Subscription. Counted, so that ending one inside its own callback is safe.
class SubscriptionState : public Recycled {
 public:
  virtual ~SubscriptionState() = default;
  bool Active() const { return _active; }
  // What the end throws is logged, not passed on: destructors end subscriptions too.
  void End() noexcept;

 protected:
  virtual void OnEnd() {}

 private:
  friend class Subscription;
  int _refs = 0;
  bool _active = true;
};

// A running subscription, timer or other thing that can be ended. Copies refer to the same one; dropping
// them all leaves it running:
//
//   button->Clicks().Subscribe([this] { Close(); }).AddTo(*this);
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(SubscriptionState* state) : _state(state) { Hold(); }
  Subscription(const Subscription& other) : _state(other._state) { Hold(); }
  Subscription(Subscription&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
  ~Subscription() { Release(); }
  Subscription& operator=(Subscription other) noexcept {
    std::swap(_state, other._state);
    return *this;
  }

  // Calls `end` once, when disposed.
  template <class F>
  static Subscription FromAction(F end) {
    struct Action final : SubscriptionState {
      explicit Action(F f) : end(std::move(f)) {}
      void OnEnd() override {
        F f = std::move(end);
        f();
      }
      F end;
    };
    return Subscription(new Action(std::move(end)));
  }

  bool Active() const { return _state && _state->Active(); }
  void Dispose() {
    if (!_state) return;
    Subscription self(*this);  // the end may drop this very handle
    self._state->End();
  }

  // Ends together with the object or the group.
  const Subscription& AddTo(Living& owner) const;
  const Subscription& AddTo(Subscriptions& group) const;

 private:
  void Hold() {
    if (_state) ++_state->_refs;
  }
  void Release() {
    if (_state && --_state->_refs == 0) delete _state;
  }

  SubscriptionState* _state = nullptr;
};

// A group that ends together. Clear() ends what is in it and takes new ones; Close() ends later ones at once.
class Subscriptions {
 public:
  Subscriptions() = default;
  Subscriptions(const Subscriptions&) = delete;
  ~Subscriptions() { Close(); }

  void Add(Subscription subscription);
  void Clear();
  void Close();
  size_t Count() const { return _members.size(); }

 private:
  RecycledVector<Subscription> _members;
  size_t _tidyAt = 16;
  bool _closed = false;
};

// Ends its subscription when it goes out of scope.
class ScopedSubscription {
 public:
  ScopedSubscription() = default;
  ScopedSubscription(Subscription subscription) : _subscription(std::move(subscription)) {}
  ScopedSubscription(ScopedSubscription&& other) noexcept
      : _subscription(std::exchange(other._subscription, {})) {}
  ScopedSubscription& operator=(ScopedSubscription&& other) noexcept {
    if (this != &other) {
      _subscription.Dispose();
      _subscription = std::exchange(other._subscription, {});
    }
    return *this;
  }
  ~ScopedSubscription() { _subscription.Dispose(); }

  bool Active() const { return _subscription.Active(); }
  void Dispose() { _subscription.Dispose(); }

 private:
  Subscription _subscription;
};

}  // namespace engine
