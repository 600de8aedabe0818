#pragma once

#include "engine/assets/asset_link.h"
#include "engine/core/color.h"
#include "engine/draw/material.h"
#include "engine/draw/visual.h"
#include "engine/ui/rectangle.h"

namespace engine {

// Something visible of the interface. Its object has a rectangle, which touches hit where it is a target.
class Graphic : public Visual {
  COMPONENT(Graphic, Visual)
  SETTINGS((Color, color), (bool, raycastTarget, true),
           (glm::vec4, raycastPadding, 0.0f),  // left, bottom, right, top: inwards; negative makes it larger
           (AssetLink<Material>, material))
 public:
  void SetAlpha(float alpha) { color.a = alpha; }

  // The size it would like to have: its width, and its height at the present width. 0 for none.
  virtual glm::vec2 PreferredSize() const { return glm::vec2(0); }
  // Whether a touch at this point of the canvas hits it; masks and groups aside.
  virtual bool IsHit(glm::vec3 worldPoint) const;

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
