#pragma once

#include "engine/figures/figure_body.h"
#include "engine/figures/figure_colors.h"

// What people and creatures are put together from.
namespace engine {

// Where a body wears things.
struct FigureFrame {
  glm::vec3 head;
  float headRadius;
  glm::vec3 back;  // between its shoulders
};

inline float Wave(float turns) { return std::sin(turns * glm::two_pi<float>()); }
// How far breath and steps lift a body.
inline float Bounce(const FigurePose& pose) {
  return 0.012f * Wave(pose.time * 0.45f) + std::abs(Wave(pose.step)) * 0.06f * pose.pace;
}

// Two eyes on a ball.
void AddGentleEyes(Solids& solids, glm::vec3 center, float radius, Color color, float height = -0.06f);

// Any kind but a person.
FigureFrame AddCreature(Solids& solids, const FigureLook& look, const FigurePose& pose);

void AddHeadwear(Solids& solids, const FigureLook& look, const FigureFrame& frame);
void AddBackwear(Solids& solids, const FigureLook& look, const FigurePose& pose, const FigureFrame& frame);

}  // namespace engine
