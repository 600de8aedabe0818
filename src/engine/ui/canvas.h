#pragma once

#include <vector>

#include "engine/object/object.h"
#include "engine/ui/rectangle.h"

namespace engine {

class Camera;
class Graphic;
class Painter;

ENUM(CanvasSpace, Screen, Camera, World);

// The root of interface elements. It gives its object a rectangle that covers the screen and is at least as
// large as the design; world positions below a Screen canvas are pixels from the lower left corner.
//
// Canvases are drawn by `order`, equal ones in the order of the tree. One inside another is drawn with it,
// unless it has its own order.
class Canvas : public Component {
  COMPONENT(Canvas, Component)
  SETTINGS((CanvasSpace, space, CanvasSpace::Screen),
           (Ptr<engine::Camera>, camera),  // of a Camera canvas; without one it covers the screen
           (float, distance, 100.0f),      // from that camera
           (int, order), (bool, ownOrder))
 public:
  static constexpr glm::vec2 designSize{1080, 1920};

  // All that are shown, in the order in which they are drawn.
  static std::vector<Canvas*> InDrawingOrder();

  // The point of its plane that is seen at a place of the screen, in pixels from the lower left.
  glm::vec3 WorldPointAt(glm::vec2 screenPoint) const;
  // What a touch there hits in this canvas, the uppermost first.
  std::vector<Graphic*> HitsAt(glm::vec2 screenPoint) const;

  // The canvas an element belongs to.
  static Canvas* Of(const Object& element);
  // Pixels of the screen for one unit of the design.
  float PixelScale() const;

  bool CoversScreen() const;
  bool IsSeenBy(const engine::Camera& viewer) const;
  void Draw(Painter& painter) const;
  // Fits the rectangle to the screen or the camera; done by itself in every frame.
  void Fit();

 protected:
  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  bool IsRoot() const;
};

}  // namespace engine
