#pragma once

#include "battle/room/battle_enums.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class CollisionEventHandler;
class GoCharacterBase;

// The characters in a collider that pushes or pulls them.
class PushField {
 public:
  // Names the push: fields of the same name replace each other's.
  explicit PushField(std::string key) : _key(std::move(key)) {}
  ~PushField() { _touches.Close(); }

  // With `stays` those who are in it already count too.
  void Watch(CollisionEventHandler& collider, E_Team applyTeam, bool stays);
  // All who are in it, with the speed that this gives for each. Those who are dead are let go.
  void Push(const std::function<glm::vec3(const GoCharacterBase&)>& speedOf);
  // Lets all go and notices nobody any more.
  void Release();

 private:
  void Enter(const Object& object, E_Team applyTeam);
  void Leave(const Object& object);

  std::string _key;
  std::vector<Ptr<GoCharacterBase>> _characters;
  Subscriptions _touches;
};

}  // namespace Korvane
