/*
 * Flies a missile straight ahead, and can bend its way towards a target or into a circle around
 * its start. In each step OnFlight sets the speed, steers, moves and circles, then lets CatchUp
 * look for somebody passed between _oldPosition and the new place. CommonCollisionProcess notes
 * whom it touched in _collisionLog, so that CatchUp doesn't return to them. OnInitialized empties
 * that log and ends the circling.
 */
#include "battle/missiles/go_missile_linear.h"

#include "battle/rules/battle_util.h"
#include "battle/rules/directions.h"
#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(GoMissileLinear);

void GoMissileLinear::OnInitialized(std::optional<glm::vec3>) {
  _collisionLog.clear();
  _isRotateAroundByStartPosition = false;
}

void GoMissileLinear::ShootInternal() {
  GoMissileBase::ShootInternal();
  _oldPosition = Host().Position();
  _currentSpeed = StartSpeed();
  if (Master().GuideAngle > 0 && !_target) _target = FindTarget();
}

void GoMissileLinear::OnFlight(float delta) {
  auto& row = Master();
  // Once begun, the circling lasts until the missile is initialized again.
  if (row.UseRotateAroundByStartPosition == 1 && _elapsedTime > row.RotateAroundByStartPositionStartDelay)
    _isRotateAroundByStartPosition = true;
  _currentSpeed = Accelerate(_currentSpeed, delta);
  FollowTarget(delta);

  auto& object = Host();
  object.SetPosition(object.Position() + object.Forward() * WayOf(_currentSpeed, delta));
  // With a linked parent the centre of the circle moves along with it.
  if (_parent && row.LinkParentMove == 1) _startPosition = _parent->Position();
  if (_isRotateAroundByStartPosition) {
    auto inward = Level(_startPosition - object.Position());
    // Facing at a right angle to the centre makes the next step run along the circle.
    if (UnitOf(inward) != glm::vec3(0)) object.LookAt(object.Position() + Turned(inward, 90));
  }
  CatchUp();
  if (row.FixEffectDirection == 1)
    for (auto& root : _effectRoots)
      if (root) root->SetLocalAngles(-object.Angles());
  _oldPosition = object.Position();
  if (IsOutOfWorldBounds()) DestroyProcess(E_MissileDestroyType::Obstacle, false);
}

void GoMissileLinear::FollowTarget(float delta) {
  auto& row = Master();
  if (row.GuideAngle <= 0 || _elapsedTime <= row.GuideDelay) return;
  if (row.GuideEndDelay > 0 && _elapsedTime > row.GuideEndDelay) return;
  if (_target) {
    auto way = Level(_target->Position() - Host().Position());
    // Only a target within GuideAngle of the flight is followed. With 60, one at 50 degrees is
    // steered to, while at 70 a target is looked for anew.
    if (AngleBetween(Host().Forward(), way) < static_cast<float>(row.GuideAngle)) {
      Host().TurnTowards(way, delta * row.GuideCurveSpeed);
      return;
    }
  }
  _target = FindTarget();
}

// A fast one may have passed somebody in a single step: then it goes back to him.
void GoMissileLinear::CatchUp() {
  auto position = Host().Position();
  float distance = glm::distance(_oldPosition, position);
  // Steps up to half a unit are left to the ordinary collisions. At 30 units per second, a frame
  // of 0.1 seconds makes 3 units and is checked.
  if (distance <= 0.5f) return;
  auto layers = BattleUtil::GetCollisionLayerByTargetTeam(BattleUtil::GetTargetTeamType(MyTeam));
  auto hit = Physics::RayCast(_oldPosition, Host().Forward(), distance, layers, Physics::Triggers::Met);
  if (!hit || std::ranges::find(_collisionLog, hit.collider->Host().Id()) != _collisionLog.end()) return;
  // At the edge of his bounds it might not touch him yet, and would hang there.
  glm::vec3 touch(hit.point.x, position.y, hit.point.z);
  Host().SetPosition(touch);
  LogWarning("{}, ({:.2f}, {:.2f}, {:.2f}) >> adjust position for frame drop, distance {}",
             Time::SinceStart(), touch.x, touch.y, touch.z, distance);
}

void GoMissileLinear::OnRotation(float rotationSpeed, float delta) {
  // While circling, OnFlight sets the direction, and a spin of its own would lead the missile off
  // the circle.
  if (!_isRotateAroundByStartPosition) GoMissileBase::OnRotation(rotationSpeed, delta);
}

void GoMissileLinear::CommonCollisionProcess(engine::Collider& collider, bool isObstacleCollision) {
  // Read first, since handling the collision may end the other object.
  int id = collider.Host().Id();
  GoMissileBase::CommonCollisionProcess(collider, isObstacleCollision);
  _collisionLog.push_back(id);
}

}  // namespace Korvane
