#pragma once

#include <glm/vec3.hpp>

namespace engine {

class Collider;

// Two solid colliders that touch, as one of them sees it.
struct Contact {
  Collider& other;
  glm::vec3 point;
  glm::vec3 normal;  // of the other's surface, towards this one
};

// What a component implements to hear what touches the colliders of its own object; those of its parents and
// children report there. "Stay" comes in each physics step after the first.
class ContactHandler {
 public:
  // At least one of the two is a trigger.
  virtual void OnTriggerEnter(Collider& other) {}
  virtual void OnTriggerStay(Collider& other) {}
  virtual void OnTriggerExit(Collider& other) {}
  // Both are solid, and at least one belongs to a body that moves.
  virtual void OnContactEnter(const Contact& contact) {}
  virtual void OnContactStay(const Contact& contact) {}
  virtual void OnContactExit(Collider& other) {}

  // Most contacts last long and nobody listens to them, so one that needs no "stay" says so here. Who comes to
  // need it calls NoteNewHearer.
  virtual bool HearsStay() const { return true; }
  static int NewHearers() { return _newHearers; }  // so far

 protected:
  ContactHandler() { NoteNewHearer(); }
  ~ContactHandler() = default;
  static void NoteNewHearer() { ++_newHearers; }

 private:
  static inline int _newHearers = 0;
};

}  // namespace engine
