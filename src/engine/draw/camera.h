#pragma once

#include <vector>

#include "engine/draw/texture.h"
#include "engine/object/object.h"

namespace engine {

// Sees the world from its object, along its forward axis, without perspective.
//
// Cameras draw in the order of `order`, overlays after all others. Each covers the screen, or its texture.
class Camera : public Component {
  COMPONENT(Camera, Component)
  SETTINGS((float, size, 5.0f),            // half the height that it sees
           (int, order), (bool, overlay),  // keeps what was drawn before
           (Color, background, 0.0f, 0.0f, 0.0f, 1.0f),
           (Color, filter, 0.0f, 0.0f, 0.0f, 0.0f),  // laid over the world it shows
           (LayerMask, layers, allLayers), (float, nearest, 0.0f), (float, farthest, 1000.0f))
 public:
  // Draws there instead of on the screen; null for the screen.
  std::shared_ptr<Texture> target;
  // Whom it is about. Figures of those layers that stand before him are drawn as if they stood just behind.
  Ptr<Object> subject;
  LayerMask behindSubject = 0;

  // The first one that covers the screen.
  static Camera* Main();

  // The first one that shows a layer.
  static Camera* Showing(Layer layer);

  // Width by height, of the texture or the screen.
  glm::vec2 TargetSize() const;
  float Aspect() const;

  // Viewport points run from 0 to 1, from the lower left; screen points are pixels. z is the distance from
  // the camera.
  glm::vec3 WorldToViewport(glm::vec3 world) const;
  glm::vec3 ViewportToWorld(glm::vec3 viewport) const;
  glm::vec3 WorldToScreen(glm::vec3 world) const;
  glm::vec3 ScreenToWorld(glm::vec3 screen) const;

 protected:
  void OnActivated() override;
  void OnDeactivated() override;
};

}  // namespace engine
