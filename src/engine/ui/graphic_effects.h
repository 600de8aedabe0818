#pragma once

#include "engine/draw/sprite_effects.h"
#include "engine/ui/graphic.h"

namespace engine {

// Changes how the graphics on its object look.
class GraphicEffect : public Component {
  COMPONENT(GraphicEffect, Component)
 public:
  // Below them.
  virtual void DrawUnder(Painter& painter, const std::function<void()>& drawGraphics) const {}
  virtual void Begin(Painter& painter) const {}
  virtual void End(Painter& painter) const {}
};

class ImageEffect : public GraphicEffect {
  COMPONENT(ImageEffect, GraphicEffect)
  SETTINGS((ImageTone, tone, ImageTone::Grayscale), (float, strength, 1.0f))
 public:
  void Begin(Painter& painter) const override;
  void End(Painter& painter) const override;
};

// A colour for each corner, between which it changes evenly.
class GradientEffect : public GraphicEffect {
  COMPONENT(GradientEffect, GraphicEffect)
  SETTINGS((Color, lowerLeft), (Color, upperLeft), (Color, upperRight), (Color, lowerRight))
 public:
  void Begin(Painter& painter) const override;
  void End(Painter& painter) const override;
};

// The shape of the graphics, in one colour, below them.
class ShapeEffect : public GraphicEffect {
  COMPONENT(ShapeEffect, GraphicEffect)
  SETTINGS((Color, color, 0.0f, 0.0f, 0.0f, 0.5f), (float, size, 8.0f),  // how far it reaches beyond them
           (glm::vec2, offset, 0.0f, 0.0f), (float, strength, 1.0f))
 public:
  void DrawUnder(Painter& painter, const std::function<void()>& drawGraphics) const override;

 protected:
  virtual bool IsSoft() const { return true; }
};

class ShadowEffect : public ShapeEffect {
  COMPONENT(ShadowEffect, ShapeEffect)
 public:
  ShadowEffect() { offset = {0, -8}; }
};

class OutlineEffect : public ShapeEffect {
  COMPONENT(OutlineEffect, ShapeEffect)
 public:
  OutlineEffect() { color = Color::black, size = 4; }

 protected:
  bool IsSoft() const override { return false; }
};

class GlowEffect : public ShapeEffect {
  COMPONENT(GlowEffect, ShapeEffect)
 public:
  GlowEffect() { color = {1, 0.9f, 0.5f}, size = 16; }
};

}  // namespace engine
