#pragma once

#include <glm/vec3.hpp>

#include "engine/core/living.h"
#include "framework/framework.h"

namespace Korvane {

class GoCharacterBase;

// Knows the characters of one side.
class ITeamManager {
 public:
  // Some may be dead.
  virtual const std::vector<Ptr<GoCharacterBase>>& Characters() const = 0;
  // Null where there is none.
  virtual GoCharacterBase* GetClosestCharacter(glm::vec3 position) const = 0;

 protected:
  ~ITeamManager() = default;
};

}  // namespace Korvane
