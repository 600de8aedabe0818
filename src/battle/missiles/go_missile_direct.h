#pragma once

#include "battle/missiles/go_missile_base.h"

namespace Korvane {

// Strikes a place, which it may fall on from above. Hits don't end it, and nobody evades it.
class GoMissileDirect final : public GoMissileBase {
  COMPONENT(GoMissileDirect, GoMissileBase)
 public:
  Task<> ShootAsync() override;
  bool IsCheckEvasion() const override { return false; }
  // Somewhere around, but in the room.
  glm::vec3 GetRandomPos(glm::vec3 center, float distanceMin, float distanceMax) const;

 protected:
  void OnInitialized(std::optional<glm::vec3> targetPos) override;
  void ShootInternal() override;
  void OnFlight(float delta) override;
  Task<> ShowWarningAsync() override { return ShowLandingWarningAsync(_resultPosition); }
  bool IsCheckDestroyCondition() const override { return false; }

 private:
  glm::vec3 ChoosePlace();

  glm::vec3 _targetPos{0}, _resultPosition{0};
  float _currentSpeed = 0;  // of its fall
};

}  // namespace Korvane
