/*
 * Turns presses and touches into dragging, zooming and clicks. While pressed, each frame either
 * pinches or drags the target and then pulls it back within bounds. Both paths share the last
 * pointer place, which a pinch or a release clears.
 */
#include "core/effects/object_gesture_event.h"

#include "engine/core/loop.h"
#include "engine/ui/rectangle.h"

namespace Korvane {

REGISTER_COMPONENT(ObjectGestureEvent);

void ObjectGestureEvent::OnStarted() { _currentScale = _sourceScale = target->LocalScale().x; }

void ObjectGestureEvent::Reset() {
  _currentScale = _sourceScale;
  target->SetLocalScale(_sourceScale);
  target->SetLocalPosition({0, 0, 0});
}

void ObjectGestureEvent::OnPointerUp(const PointerEvent& event) {
  constexpr float clickDistance = 10;
  _isDragging = false;
  _pointer.reset();
  // Judged by the end points alone, so a drag that returns to its start also counts as a click.
  if (glm::distance(event.position, event.pressPosition) < clickDistance) _subjectClick.Publish();
}

void ObjectGestureEvent::OnFrame() {
  if (!_isDragging || !target) return;
  auto& touches = Input::Touches();
  if (touches.size() >= 2)
    Pinch(glm::distance(touches[0].position, touches[1].position));
  else
    Drag(Input::PointerPosition());
  KeepInside();
}

void ObjectGestureEvent::Pinch(float distance) {
  // The speed is fixed, however fast the fingers move: at rate 2, a frame of 0.02 seconds changes
  // the scale by 0.04.
  float step = Time::Delta() * _scalingRate;
  if (_temp > distance) {
    _currentScale -= step;
    if (_currentScale < minScale) {
      _currentScale = minScale;
      _subjectZoomMode.Publish(false);
    }
  } else if (_temp < distance) {
    _currentScale = std::min(_currentScale + step, maxScale);
    _subjectZoomMode.Publish(true);
  }
  _temp = distance;
  _pointer.reset();  // the finger that stays doesn't make it jump
  target->SetLocalScale(_currentScale);
}

void ObjectGestureEvent::Drag(glm::vec2 pointer) {
  auto place = PointerEvent::PointIn(Host(), pointer);
  // The first frame of a drag only notes the place, as there is nothing yet to measure from.
  if (_pointer) target->SetLocalPosition(target->LocalPosition() + glm::vec3(place - *_pointer, 0));
  _pointer = place;
}

void ObjectGestureEvent::KeepInside() {
  // Half of what sticks out: an element 400 wide at scale 1.5 allows 100 to each side. At scale 1
  // or less the reach is 0, which centres the target and keeps the clamp's bounds in order.
  auto reach = Host().Rectangle()->Size() * 0.5f * std::max(target->LocalScale().x - 1, 0.0f);
  auto place = target->LocalPosition();
  target->SetLocalPosition(
      {std::clamp(place.x, -reach.x, reach.x), std::clamp(place.y, -reach.y, reach.y), 0});
}

}  // namespace Korvane
