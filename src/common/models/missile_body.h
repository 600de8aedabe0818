#pragma once

#include "data/enums/game_enums.h"
#include "engine/draw/sprite.h"
#include "engine/draw/visual.h"

namespace Korvane {

ENUM(MissileKind, Shot, Swipe, Blast);

// A missile without art, which shows its side. What hurts the heroes is red with a dark rim and, but for
// blasts, lies above all else; their own shots are streaks in the colour of their element.
class MissileBody final : public engine::WorldVisual {
  COMPONENT(MissileBody, engine::WorldVisual)
  SETTINGS((MissileKind, kind), (float, radius, 0.3f),
           (engine::AssetLink<engine::Sprite>, emblem))  // all round a hero's blast

 public:
  // For each shot anew: both sides may use one missile.
  void Dress(bool isHostile, E_ElementType element);
  void Draw(engine::Painter& painter) override;
  engine::Bounds LocalBounds() const override { return {glm::vec3(-radius), glm::vec3(radius)}; }

 private:
  void DrawShot(engine::Painter& painter);
  void DrawOnGround(engine::Painter& painter) const;

  bool _isHostile = false;
  engine::Color _color;
  std::optional<glm::vec3> _start;  // no streak reaches behind it
};

}  // namespace Korvane
