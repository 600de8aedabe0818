#pragma once

#include "engine/assets/asset_link.h"
#include "engine/core/color.h"
#include "engine/draw/material.h"
#include "engine/ui/rectangle.h"

namespace engine {

class Painter;

// Something visible of the interface. Its object has a rectangle, which touches hit where it is a target.
class Graphic : public Component {
  COMPONENT(Graphic, Component)
  SETTINGS((Color, color), (bool, raycastTarget, true),
           (glm::vec4, raycastPadding, 0.0f),  // left, bottom, right, top: inwards; negative makes it larger
           (AssetLink<Material>, material))
 public:
  void SetAlpha(float alpha) { color.a = alpha; }

  // The size it would like to have: its width, and its height at the present width. 0 for none.
  virtual glm::vec2 PreferredSize() const { return glm::vec2(0); }
  // Whether a touch at this point of the canvas hits it; masks and groups aside.
  virtual bool IsHit(glm::vec3 worldPoint) const;

  // Draws itself into its rectangle, in the object's own coordinates.
  virtual void Draw(Painter& painter) = 0;

 protected:
  void OnCreated() override;
};

// Takes touches and shows nothing.
class TouchArea : public Graphic {
  COMPONENT(TouchArea, Graphic)
 public:
  void Draw(Painter&) override {}
};

}  // namespace engine
