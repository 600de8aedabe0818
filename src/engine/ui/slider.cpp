/*
 * Keeps a value within its bounds and shows it by moving the anchors of the fill and the handle.
 * Set and SetSilently both go through Change, which reports whether anything changed; Set then
 * tells the listeners. Presses and drags arrive at Set through Follow.
 */
#include "engine/ui/slider.h"

#include "engine/ui/rectangle.h"

namespace engine {

REGISTER_COMPONENT(Slider);

void Slider::OnCreated() {
  SetSilently(value);
  // Change shows a value that differs, so an unaltered one is shown here.
  ShowValue();
}

bool Slider::Change(float newValue) {
  if (wholeNumbers) newValue = std::round(newValue);
  // In this order minValue wins if the bounds are reversed.
  newValue = std::max(minValue, std::min(maxValue, newValue));
  if (newValue == value) return false;
  value = newValue;
  ShowValue();
  return true;
}

void Slider::Set(float newValue) {
  if (!Change(newValue)) return;
  _changes.Publish(float(value));
  RunAll(onChange, double(value));
}

void Slider::SetSilently(float newValue) { Change(newValue); }

float Slider::Normalized() const {
  return maxValue > minValue ? std::clamp((value - minValue) / (maxValue - minValue), 0.0f, 1.0f) : 0;
}

void Slider::SetRange(float min, float max) {
  minValue = min;
  maxValue = max;
  SetSilently(value);
  // New bounds move the marks even if the value stays: 5 of 10 stands at 0.5, 5 of 20 at 0.25.
  ShowValue();
}

void Slider::ShowValue() {
  if (fill) {
    fill->anchorMin.x = 0;
    fill->anchorMax.x = Normalized();
  }
  if (handle) handle->anchorMin.x = handle->anchorMax.x = Normalized();
}

void Slider::OnPointerDown(const PointerEvent& event) { Follow(event); }

void Slider::Follow(const PointerEvent& event) {
  if (!Reacts()) return;
  auto* moving = handle ? handle.Get() : fill.Get();
  auto* track = moving && moving->Host().Parent() ? moving->Host().Parent() : &Host();
  if (!track->Rectangle()) return;
  auto box = track->Rectangle()->LocalBox();
  if (box.Size().x > 0) SetNormalized((event.PointIn(*track).x - box.min.x) / box.Size().x);
}

}  // namespace engine
