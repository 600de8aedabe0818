#pragma once

#include "engine/draw/visual.h"

namespace engine {

ENUM(BlockShape, Box, Cylinder, Cone, Plate);

// A plain body with flat sides, lit from above: walls, towers, steps. It stands at its object.
class Block : public WorldVisual {
  COMPONENT(Block, WorldVisual)
  SETTINGS((BlockShape, shape), (glm::vec3, size, 1.0f), (Color, color, 0.62f, 0.6f, 0.66f, 1.0f),
           (float, rimWidth),  // of a dark line around it
           (float, lift))      // units above its object, by whose place it is still sorted
 public:
  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override {
    return {{-size.x / 2, lift, -size.z / 2}, {size.x / 2, lift + size.y, size.z / 2}};
  }

 private:
  void DrawBody(Painter& painter, Bounds body, Color paint, Color laidOver) const;
};

// A diamond, 0.4 units across, that faces the viewer: something to pick up.
class Diamond : public WorldVisual {
  COMPONENT(Diamond, WorldVisual)
  SETTINGS((Color, color))
 public:
  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override { return {glm::vec3(-0.2f), glm::vec3(0.2f)}; }
};

// A soft dark spot on the ground below its object, fainter the higher that is.
class BlobShadow : public WorldVisual {
  COMPONENT(BlobShadow, WorldVisual)
  SETTINGS((float, radius, 0.45f), (float, strength, 0.32f), (float, ground))
 public:
  BlobShadow() { sortingOrder = -100; }
  void Draw(Painter& painter) override;
};

}  // namespace engine
