#pragma once

#include "engine/core/bounds.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class GoGimmickBase;

// The world of one room: its ground, its borders and what stands in it.
class StageBackgroundManager {
 public:
  const std::vector<Ptr<GoGimmickBase>>& Gimmicks() const { return _gimmicks; }

  Ptr<Object> WorldRoot;
  // The ground: lower left and upper right.
  glm::vec3 WorldMin{0}, WorldMax{0};
  std::array<glm::vec3, 4> WorldCorner{};  // upper left, lower left, upper right, lower right
  Bounds WorldBound, WorldBoundForMissile;

 private:
  friend class BattleTest;

  std::vector<Ptr<GoGimmickBase>> _gimmicks;
};

}  // namespace Korvane
