#pragma once

#include "battle/missiles/go_missile_base.h"

namespace Korvane {

// Flies straight ahead, after a target, or around its start.
class GoMissileLinear final : public GoMissileBase {
  COMPONENT(GoMissileLinear, GoMissileBase)
 protected:
  void OnInitialized(std::optional<glm::vec3> targetPos) override;
  void ShootInternal() override;
  void OnFlight(float delta) override;
  void OnRotation(float rotationSpeed, float delta) override;
  void CommonCollisionProcess(engine::Collider& collider, bool isObstacleCollision) override;

 private:
  void FollowTarget(float delta);
  void CatchUp();

  float _currentSpeed = 0;
  glm::vec3 _oldPosition{0};
  std::vector<int> _collisionLog;  // objects that it has touched
  bool _isRotateAroundByStartPosition = false;
};

}  // namespace Korvane
