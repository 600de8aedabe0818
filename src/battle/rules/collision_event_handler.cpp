/*
 * Filters the engine's trigger and contact callbacks and passes them on as events. An enter that
 * isn't ignored goes to the general listeners first, then CollisionProcess looks for an attacker
 * on the other object and publishes the hit. Staying and leaving never cause one. The timers
 * either switch the collider off or drop events.
 */
#include "battle/rules/collision_event_handler.h"

#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(CollisionEventHandler);

// The interface isn't a Component itself, so this casts across and throws if the implementing
// class isn't one.
Object& ICollisionAttacker::AttackerObject() const { return dynamic_cast<const Component&>(*this).Host(); }

const std::string& ICollisionAttacker::KeyForDamageTimeCheck() const {
  static const std::string none;
  return none;
}

engine::Collider* CollisionEventHandler::GetCollider() {
  if (!_collider) _collider = Get<engine::Collider>();
  return _collider.Get();
}

// Activate and Deactivate use the field directly, so it is filled here.
void CollisionEventHandler::OnCreated() { GetCollider(); }

void CollisionEventHandler::Activate() {
  if (_collider) _collider->SetEnabled(true);
}
void CollisionEventHandler::Deactivate() {
  if (_switchedOff.Running()) _switchedOff.Stop();
  if (_collider) _collider->SetEnabled(false);
}

bool CollisionEventHandler::IsIgnoreEvent(const engine::Collider* other) const {
  return Time::Now() < _ignoresUntil || (other && (_ignoreLayers & MaskOf(other->Host().Layer())) != 0);
}

void CollisionEventHandler::CollisionProcess(engine::Collider& other) {
  auto* attacker = other.Host().Get<ICollisionAttacker>();
  if (attacker && attacker->IsTargetTag(Host().Tag())) OnCollisionDamageEvent.Publish(attacker);
}

void CollisionEventHandler::OnTriggerEnter(engine::Collider& other) {
  if (IsIgnoreEvent(&other)) return;
  if (!OnEnterTrigger.HasSubscribers()) return CollisionProcess(other);
  // A listener may destroy the other object; this pointer tells whether it is still there to be
  // processed.
  Ptr still(other);
  OnEnterTrigger.Publish(other);
  if (still) CollisionProcess(other);
}

void CollisionEventHandler::OnTriggerStay(engine::Collider& other) {
  if (_onStay.HasSubscribers() && !IsIgnoreEvent(&other)) _onStay.Publish(other);
}

// Dropped while events are ignored, so an enter may have no matching exit.
void CollisionEventHandler::OnTriggerExit(engine::Collider& other) {
  if (OnExit.HasSubscribers() && !IsIgnoreEvent(&other)) OnExit.Publish(other);
}

void CollisionEventHandler::OnContactEnter(const Contact& contact) {
  if (IsIgnoreEvent(&contact.other)) return;
  Ptr still(contact.other);
  OnEnterCollision.Publish(&contact);
  if (still) CollisionProcess(contact.other);
}

void CollisionEventHandler::OnContactStay(const Contact& contact) {
  if (_onStayCollision.HasSubscribers() && !IsIgnoreEvent(&contact.other)) _onStayCollision.Publish(&contact);
}

void CollisionEventHandler::ColliderOnOffTimer(float time) {
  // Otherwise the older routine would switch the collider on too early: 3 seconds, renewed after
  // 2, must last until 5.
  if (_switchedOff.Running()) _switchedOff.Stop();
  _switchedOff = Start(SwitchOff(time));
}

// Replaces the old end, so a shorter call can also bring it forward.
void CollisionEventHandler::IgnoreEventOnOffTimer(float time) { _ignoresUntil = Time::Now() + time; }

void CollisionEventHandler::ResetCollider() {
  // A longer switch-off that is already running keeps its full time.
  if (!_switchedOff.Running()) _switchedOff = Start(SwitchOffForAFrame());
}

Routine CollisionEventHandler::SwitchOffForAFrame() {
  Deactivate();
  co_await NextFrame();
  Activate();
}

Routine CollisionEventHandler::SwitchOff(float time) {
  Deactivate();
  co_await Delay(time);
  Activate();
}

}  // namespace Korvane
