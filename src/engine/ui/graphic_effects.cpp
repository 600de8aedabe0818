/*
 * Wraps the drawing of graphics in painter state. Begin sets a tone or gradient and End removes
 * it, while a shape effect calls the drawing itself with a shape set. The state must be taken back
 * each time, or later drawing would wear it.
 */
#include "engine/ui/graphic_effects.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER_COMPONENT(GraphicEffect);
REGISTER_COMPONENT(ImageEffect);
REGISTER_COMPONENT(GradientEffect);
REGISTER_COMPONENT(ShapeEffect);
REGISTER_COMPONENT(ShadowEffect);
REGISTER_COMPONENT(OutlineEffect);
REGISTER_COMPONENT(GlowEffect);

void ImageEffect::Begin(Painter& painter) const { painter.SetTone(tone, std::clamp(strength, 0.0f, 1.0f)); }
void ImageEffect::End(Painter& painter) const { painter.SetTone(ImageTone::None); }

void GradientEffect::Begin(Painter& painter) const {
  if (auto* rectangle = Host().Rectangle().Get())
    painter.SetGradient(rectangle->LocalBox(), {lowerLeft, upperLeft, upperRight, lowerRight});
}
void GradientEffect::End(Painter& painter) const { painter.ClearGradient(); }

void ShapeEffect::DrawUnder(Painter& painter, const std::function<void()>& drawGraphics) const {
  if (strength <= 0 || color.a <= 0) return;
  // Strength counts up to 1: alpha 0.5 at strength 0.4 gives 0.2.
  Painter::Shape shape{color.WithAlpha(color.a * std::min(strength, 1.0f)), size, IsSoft(), offset};
  painter.SetShape(&shape);
  drawGraphics();
  painter.SetShape(nullptr);
}

}  // namespace engine
