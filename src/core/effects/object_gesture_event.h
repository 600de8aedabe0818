#pragma once

#include "engine/object/object.h"
#include "engine/ui/pointer_event.h"
#include "framework/framework.h"

namespace Korvane {

// A finger moves the target about, two scale it. It never leaves this element, which it fills at scale 1.
class ObjectGestureEvent : public Component, public PressHandler {
  COMPONENT(ObjectGestureEvent, Component)
  SETTINGS((float, minScale, 1.0f), (float, maxScale, 2.0f), (float, _scalingRate, 2.0f),  // a second
           (Ptr<Object>, target))
 public:
  // True while the target grows, false when it can't shrink further.
  Stream<bool> OnZoomMode() const { return _subjectZoomMode; }
  Stream<Unit> OnClick() const { return _subjectClick; }
  void Reset();

  void OnPointerDown(const PointerEvent&) override { _isDragging = true; }
  void OnPointerUp(const PointerEvent& event) override;

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  void Pinch(float distance);
  void Drag(glm::vec2 pointer);
  void KeepInside();

  bool _isDragging = false;
  float _currentScale = 1;
  float _sourceScale = 1;
  float _temp = 0;  // how far apart the fingers were
  std::optional<glm::vec2> _pointer;
  Subject<bool> _subjectZoomMode;
  Subject<> _subjectClick;
};

}  // namespace Korvane
