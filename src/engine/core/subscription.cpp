#include "engine/core/subscription.h"

#include "engine/core/living.h"
#include "engine/core/log.h"

namespace engine {

void SubscriptionState::End() noexcept {
  if (!std::exchange(_active, false)) return;
  try {
    OnEnd();
  } catch (...) {
    ReportError(std::current_exception(), "end of a subscription");
  }
}

const Subscription& Subscription::AddTo(Living& owner) const {
  if (owner.Alive())
    owner.Ties().Add(*this);
  else
    Subscription(*this).Dispose();
  return *this;
}

const Subscription& Subscription::AddTo(Subscriptions& group) const {
  group.Add(*this);
  return *this;
}

void Subscriptions::Add(Subscription subscription) {
  if (_closed) {
    subscription.Dispose();
    return;
  }
  if (!subscription.Active()) return;
  // An object that subscribes again and again must not gather ended ones for ever.
  if (_members.size() >= _tidyAt) {
    std::erase_if(_members, [](const Subscription& member) { return !member.Active(); });
    _tidyAt = std::max<size_t>(16, _members.size() * 2);
  }
  _members.push_back(std::move(subscription));
}

void Subscriptions::Clear() {
  // Newest first, like destructors. Ending one may add to the group or clear it again.
  auto members = std::exchange(_members, {});
  while (!members.empty()) {
    members.back().Dispose();
    members.pop_back();
  }
}

void Subscriptions::Close() {
  _closed = true;
  Clear();
}

}  // namespace engine
