#pragma once

#include "battle/room/battle_enums.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

namespace Korvane {

class CollisionEventHandler;

ENUM(E_TargetMarkSize, Small, Medium, Large);

// Everything that moves or turns in a battle: characters, gimmicks, pets. It moves by its own speed and by
// what pushes it, both in the time of its side, and tilts what is seen of it towards the camera.
class BattleFieldObject : public Component {
  COMPONENT(BattleFieldObject, Component)
  SETTINGS((Ptr<Object>, _parent),  // the tilt goes by it
           (Ptr<Object>, _target),  // what is tilted; unless both are set, itself and its first child
           (float, _angleX, 30.0f), (Ptr<RigidBody>, _characterRigidBody), (E_TargetMarkSize, TargetMarkSize))
 public:
  void InitializeFieldObject(Object* parent, Object* target, float angle);

  glm::vec3 Position() const { return Host().Position(); }
  virtual E_Team MyTeam() const { return _myTeam; }
  virtual float MoveSpeed() const { return _moveSpeed; }
  // Radians a second.
  virtual float LookAtRotationSpeed() const { return _lookAtRotationSpeed; }
  void SetLookAtRotationSpeed(float speed) { _lookAtRotationSpeed = speed; }
  // It is put back when it leaves the room.
  virtual bool CheckOutBound() const { return true; }
  bool IsMoving() const { return _velocity != glm::vec3(0); }

  virtual BattleFieldObject* Target() const { return _currentTarget.Get(); }
  virtual void SetTarget(BattleFieldObject* target) { _currentTarget = target; }
  // The best one from here, or null.
  virtual BattleFieldObject* FindTarget();
  // What its behaviour tree last aimed at.
  Ptr<BattleFieldObject> CurrentTargetForAI;

  // Goes that way from now on, at a share of its speed. Each step moves it.
  virtual void Move(glm::vec3 direction, float power = 1, bool lookDirection = true,
                    bool isMoveAnimation = true);
  virtual void Stop() { _velocity = {}; }
  // At once, or as far as it can turn in this frame.
  virtual void LookAtDirect(glm::vec3 target, bool ignoreConditions = false, bool isImmediate = false);
  virtual void LookAtUpdate(glm::vec3 target, float rotationSpeed, bool invertDirection = false);
  void LookAtUpdate(glm::vec3 target) { LookAtUpdate(target, LookAtRotationSpeed(), false); }
  glm::vec3 LastLookTargetPosition{0};

  // Whatever pushes it, by the name of its source; zero ends that push.
  void SetExternalVelocity(const std::string& key, glm::vec3 velocity);
  void ClearExternalVelocity();

  void SetAngle(float angle);
  void UpdateRotation();             // tilted
  void UpdateRotationImmediate();    // upright
  bool IsAutoUpdateRotation = true;  // tilts every frame

  RigidBody* Rigidbody() const { return _characterRigidBody.Get(); }
  Ptr<CollisionEventHandler> CollisionHandler() const { return _collisionEventHandler; }
  // Its collider is off for so many seconds.
  void ColliderTimer(float time);
  Ptr<engine::Collider> Collider;  // by which it can be aimed at
  float ColliderRadius = 1;

  // Drops what is seen of it.
  virtual void ClearResources(bool clearAnimationResources);

 protected:
  virtual void OnAwake() {}
  virtual void OnUpdate() {}
  // Every physics step.
  virtual void PhysicsStep();

  void OnCreated() override;
  void OnFrame() override;
  void OnStep() override { PhysicsStep(); }

  E_Team _myTeam = E_Team::Enemy;
  float _moveSpeed = 0;
  float _lookAtRotationSpeed = 20;
  glm::vec3 _velocity{0};  // its own
  Ptr<CollisionEventHandler> _collisionEventHandler;

 private:
  Ptr<BattleFieldObject> _currentTarget;
  std::vector<std::pair<std::string, glm::vec3>> _externalVelocities;
  glm::vec3 _externalVelocitySum{0};
};

// Tilts what is seen of an object that never moves.
class BattleFieldObjectStatic final : public Component {
  COMPONENT(BattleFieldObjectStatic, Component)
  SETTINGS((Ptr<Object>, _parent), (Ptr<Object>, _target))
 public:
  // After it was turned.
  void UpdateRotation();

 protected:
  void OnCreated() override;
};

// Names the points of a model that shots come from.
class BattleShootPoint final : public Component {
  COMPONENT(BattleShootPoint, Component)
  SETTINGS((Ptr<Object>, _shootPoint), (std::vector<Ptr<Object>>, _shootPointsSpecial))
 public:
  Object* ShootPoint() const { return _shootPoint.Get(); }
  // Of an attack counted from 1; null for one without.
  Object* ShootPointSpecial(int index) const;
};

}  // namespace Korvane
