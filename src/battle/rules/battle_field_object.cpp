/*
 * Moves, turns and tilts the objects of a battle. Move and SetExternalVelocity just note
 * velocities, and PhysicsStep gives their sum to the rigid body in the time of the team. Looking
 * somewhere turns the host, after which the visible part takes the parent's rotation with a lean
 * added. Static objects get that lean when they are created or when asked.
 */
#include "battle/rules/battle_field_object.h"

#include <glm/gtc/quaternion.hpp>

#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"
#include "engine/draw/visual.h"
#include "engine/physics/rigid_body.h"

namespace Korvane {

REGISTER_COMPONENT(BattleFieldObject);
REGISTER_COMPONENT(BattleFieldObjectStatic);
REGISTER_COMPONENT(BattleShootPoint);

namespace {

// Leans towards the camera, whichever way the parent looks.
void Tilt(const Ptr<Object>& parent, const Ptr<Object>& target, float angle) {
  // Multiplied from the left, the lean goes about the world's x axis. From the right it would go
  // about the parent's own, and whoever faces sideways would lean to the side.
  if (parent && target)
    target->SetRotation(glm::angleAxis(glm::radians(angle), glm::vec3(1, 0, 0)) * parent->Rotation());
}

void FillIn(Component& self, Ptr<Object>& parent, Ptr<Object>& target) {
  // If one of the two is missing, both are replaced. Without a child the target stays null, and
  // Tilt then does nothing.
  if (parent && target) return;
  parent = self.Host();
  target = self.Host().ChildCount() > 0 ? &self.Host().Child(0) : nullptr;
}

}  // namespace

void BattleFieldObject::OnCreated() {
  // Comes before OnAwake, so that overrides find both parts set.
  FillIn(*this, _parent, _target);
  OnAwake();
}

void BattleFieldObject::InitializeFieldObject(Object* parent, Object* target, float angle) {
  _parent = parent;
  _target = target;
  _angleX = angle;
  if (!_characterRigidBody) _characterRigidBody = Get<RigidBody>();
  // PhysicsStep passes over kinematic bodies, so the object would not move otherwise.
  if (_characterRigidBody) _characterRigidBody->SetKinematic(false);
}

void BattleFieldObject::OnFrame() {
  OnUpdate();
  // Comes after OnUpdate, so the tilt follows a turn made in this same frame.
  if (IsAutoUpdateRotation) UpdateRotation();
}

void BattleFieldObject::SetAngle(float angle) {
  _angleX = angle;
  UpdateRotation();
}

void BattleFieldObject::UpdateRotation() { Tilt(_parent, _target, _angleX); }

void BattleFieldObject::UpdateRotationImmediate() { _target->SetRotation(_parent->Rotation()); }

BattleFieldObject* BattleFieldObject::FindTarget() { return BattleUtil::FindTarget(MyTeam(), Position()); }

void BattleFieldObject::Move(glm::vec3 direction, float power, bool lookDirection, bool isMoveAnimation) {
  direction = UnitOf(direction);
  if (lookDirection) LookAtUpdate(Position() + direction, LookAtRotationSpeed(), false);
  // The small minimum keeps a velocity even at a power or speed of 0, so IsMoving holds for a
  // given direction until Stop is called.
  _velocity = direction * std::max(MoveSpeed() * power, 0.001f);
}

void BattleFieldObject::LookAtDirect(glm::vec3 target, bool ignoreConditions, bool isImmediate) {
  LastLookTargetPosition = target;
  // Taking its own height for the target's keeps it from looking up or down.
  Host().LookAt({target.x, Position().y, target.z});
  if (isImmediate)
    UpdateRotationImmediate();
  else
    UpdateRotation();
}

void BattleFieldObject::LookAtUpdate(glm::vec3 target, float rotationSpeed, bool invertDirection) {
  LastLookTargetPosition = target;
  auto direction = target - Position();
  direction.y = 0;
  // At 20 radians a second, 0.02 seconds of team time allow a turn of 0.4 radians, about 23
  // degrees.
  Host().TurnTowards(invertDirection ? -direction : direction,
                     rotationSpeed * BattleTime::GetDeltaTime(MyTeam()));
  UpdateRotation();
}

void BattleFieldObject::PhysicsStep() {
  // Pushes slow down with the team as well: its own 4 and a push of 2 the same way make 3 at a
  // scale of 0.5.
  if (_characterRigidBody && !_characterRigidBody->isKinematic)
    _characterRigidBody->velocity = (_velocity + _externalVelocitySum) * BattleTime::GetTimeScale(MyTeam());
}

void BattleFieldObject::SetExternalVelocity(const std::string& key, glm::vec3 velocity) {
  auto found = std::ranges::find(_externalVelocities, key, [](auto& entry) { return entry.first; });
  if (found == _externalVelocities.end())
    _externalVelocities.emplace_back(key, velocity);
  else
    found->second = velocity;
  // Added up afresh from all sources, so replacing a push leaves nothing of its old value behind.
  // A push of zero keeps its entry but adds nothing.
  _externalVelocitySum = {};
  for (auto& [source, push] : _externalVelocities) _externalVelocitySum += push;
}

void BattleFieldObject::ClearExternalVelocity() {
  _externalVelocities.clear();
  // The sum is stored apart from the list, and PhysicsStep would go on pushing with the old one.
  _externalVelocitySum = {};
}

void BattleFieldObject::ColliderTimer(float time) { _collisionEventHandler->ColliderOnOffTimer(time); }

void BattleFieldObject::ClearResources(bool clearAnimationResources) {
  for (auto* visual : Host().GetAllInChildren<WorldVisual>(true)) visual->Destroy();
}

void BattleFieldObjectStatic::OnCreated() {
  FillIn(*this, _parent, _target);
  UpdateRotation();
}

void BattleFieldObjectStatic::UpdateRotation() { Tilt(_parent, _target, 30); }

Object* BattleShootPoint::ShootPointSpecial(int index) const {
  // Index 1 is the first entry; with three points, 0 and 4 both give null.
  if (index < 1 || index > static_cast<int>(_shootPointsSpecial.size())) return nullptr;
  return _shootPointsSpecial[static_cast<size_t>(index - 1)].Get();
}

}  // namespace Korvane
