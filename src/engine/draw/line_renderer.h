#pragma once

#include "engine/assets/asset_link.h"
#include "engine/draw/painter.h"
#include "engine/draw/visual.h"

namespace engine {

// A band through some points.
class LineRenderer : public WorldVisual {
  COMPONENT(LineRenderer, WorldVisual)
  SETTINGS((std::vector<glm::vec3>, points), (bool, inWorld, true),  // else relative to its object
           (float, width, 0.1f), (float, endWidth, -1.0f),           // below 0 the same
           (Color, color), (Color, endColor, 0.0f, 0.0f, 0.0f, -1.0f),
           (bool, lies),                         // flat on the ground; else it turns to the viewer
           (AssetLink<engine::Sprite>, sprite))  // across it; without one it is plain
 public:
  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override;
};

// What its object leaves behind when it moves.
class TrailRenderer : public WorldVisual {
  COMPONENT(TrailRenderer, WorldVisual)
  SETTINGS((float, time, 0.4f),  // seconds until it has faded
           (float, width, 0.2f), (float, endWidth), (Color, color), (Color, endColor, 1.0f, 1.0f, 1.0f, 0.0f),
           (float, minDistance, 0.05f), (bool, emitting, true), (bool, lies),
           (AssetLink<engine::Sprite>, sprite))
 public:
  // Keeps a trail from drawing a streak from its old place to a new one.
  void Clear() { _points.clear(); }
  int PointCount() const { return static_cast<int>(_points.size()); }
  void Draw(Painter& painter) override;

 protected:
  void OnLateFrame() override;

 private:
  struct Point {
    glm::vec3 place;
    double born;
  };
  std::vector<Point> _points;  // the oldest first
};

}  // namespace engine
