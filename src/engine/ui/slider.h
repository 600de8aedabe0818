#pragma once

#include "engine/object/event_call.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class Rectangle;

// A value between two bounds, set by dragging; also a plain bar where it is not interactable.
class Slider : public Control, public PressHandler, public DragHandler {
  COMPONENT(Slider, Control)
  SETTINGS((float, value),  // read it; write it through Set
           (float, minValue), (float, maxValue, 1.0f), (bool, wholeNumbers),
           (Ptr<Rectangle>, fill),    // reaches from the left end of its parent to the value
           (Ptr<Rectangle>, handle),  // stands at the value
           (EventCalls, onChange))
  OPERATIONS(Set, SetSilently, SetNormalized)
 public:
  // Real changes only.
  Stream<float> Changes() const { return _changes; }
  // The current value first, then the changes.
  Stream<float> Values() const { return WithCurrent(value, Changes()); }
  // The value is clamped, and rounded where it has whole steps.
  void Set(float newValue);
  // Nobody is told.
  void SetSilently(float newValue);
  // From 0 to 1.
  float Normalized() const;
  void SetNormalized(float fraction) { Set(minValue + (maxValue - minValue) * fraction); }
  // The value is clamped to the new bounds and nobody is told.
  void SetRange(float min, float max);

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent&) override {}
  void OnBeginDrag(const PointerEvent& event) override { Follow(event); }
  void OnDrag(const PointerEvent& event) override { Follow(event); }
  void OnEndDrag(const PointerEvent&) override {}

 protected:
  void OnCreated() override;

 private:
  bool Change(float newValue);
  void Follow(const PointerEvent& event);
  void ShowValue();
  Subject<float> _changes;
};

}  // namespace engine
