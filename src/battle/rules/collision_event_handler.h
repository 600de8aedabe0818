#pragma once

#include <set>

#include "battle/rules/collision_attacker.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"

namespace Korvane {

// Tells what touches its object's collider, and above all who hits it.
class CollisionEventHandler final : public Component, public ContactHandler {
  COMPONENT(CollisionEventHandler, Component)
  SETTINGS((Ptr<engine::Collider>, _collider))  // its object's own where none is set
 public:
  // Of triggers.
  Subject<Ptr<engine::Collider>> OnEnterTrigger, OnExit;
  const Subject<Ptr<engine::Collider>>& OnStay() { return Heard(_onStay); }
  // Of solid colliders; the contact lasts as long as the call.
  Subject<const Contact*> OnEnterCollision;
  const Subject<const Contact*>& OnStayCollision() { return Heard(_onStayCollision); }
  // Somebody touched it who is out for its tag.
  Subject<ICollisionAttacker*> OnCollisionDamageEvent;

  engine::Collider* GetCollider();
  void Activate();
  void Deactivate();  // for good: a time that was running brings it back no more

  // What comes from colliders of that layer is dropped.
  void SetIgnoreLayer(engine::Layer layer) { _ignoreLayers |= MaskOf(layer); }
  void RemoveIgnoreLayer(engine::Layer layer) { _ignoreLayers &= ~MaskOf(layer); }
  bool IsIgnoreEvent(const engine::Collider* other) const;
  // Lets `other` hit this object, if it is an attacker.
  void CollisionProcess(engine::Collider& other);

  // For so many seconds the collider is off, or every event is dropped. A further call starts the time anew.
  void ColliderOnOffTimer(float time);
  void IgnoreEventOnOffTimer(float time);
  // Off for a frame: all that is inside enters again.
  void ResetCollider();

 protected:
  void OnCreated() override;

 private:
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerStay(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;
  void OnContactEnter(const Contact& contact) override;
  void OnContactStay(const Contact& contact) override;
  bool HearsStay() const override { return _hearsStay; }
  template <class Event>
  const Event& Heard(const Event& event) {
    _hearsStay = true;
    NoteNewHearer();
    return event;
  }
  Routine SwitchOff(float time);
  Routine SwitchOffForAFrame();

  Subject<Ptr<engine::Collider>> _onStay;
  Subject<const Contact*> _onStayCollision;
  bool _hearsStay = false;  // from the first time that somebody asked for one of these
  Routine _switchedOff;
  LayerMask _ignoreLayers = 0;
  double _ignoresUntil = 0;  // in game time, which goes on while its object is hidden
};

}  // namespace Korvane
