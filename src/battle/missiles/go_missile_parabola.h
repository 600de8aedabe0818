#pragma once

#include "battle/missiles/go_missile_base.h"

namespace Korvane {

// Is thrown, and ends where it lands.
class GoMissileParabola final : public GoMissileBase {
  COMPONENT(GoMissileParabola, GoMissileBase)
 protected:
  void OnInitialized(std::optional<glm::vec3> targetPos) override;
  void ShootInternal() override;
  // Only where it lands, once that is known.
  Task<> ShowWarningAsync() override { return Task<>::FromResult(); }

 private:
  float Distance() const;
  Routine Fly(float gravity, float speedFactor);

  glm::vec3 _targetPosition{0};
};

}  // namespace Korvane
