#pragma once

#include <map>

#include "battle/missiles/go_missile_base.h"
#include "framework/framework.h"

namespace Korvane {

// Fights as somebody who watches the ground: he goes up to the nearest enemy and stands there to strike, but
// steps aside from shots that come his way and from red ground.
class CarefulHero {
 public:
  // Where he should go now; nothing where he had better stand.
  std::optional<glm::vec3> NextStep();

 private:
  // Or a boss, whose touch hurts as much.
  struct Shot {
    glm::vec3 place, way;  // in a second
    float radius;
  };
  void LookAtShots();
  // How soon he would be hit who goes that way, in seconds; more than he looks ahead for never.
  double SafeSeconds(glm::vec3 from, glm::vec3 way) const;
  bool IsInDanger(glm::vec3 place, double seconds) const;

  std::map<int, glm::vec3> _seen;  // where each shot was, by its object
  double _lookedAt = 0;
  std::vector<Shot> _shots;
};

}  // namespace Korvane
