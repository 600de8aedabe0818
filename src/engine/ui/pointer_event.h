#pragma once

#include <glm/vec2.hpp>

#include "engine/core/living.h"
#include "engine/input/input.h"

namespace engine {

class Object;

// What a finger or the mouse does. Handlers may pass it on, also a changed copy:
//
//   auto sideways = event;
//   sideways.delta.y = 0;
//   outerScroll->OnDrag(sideways);
struct PointerEvent {
  int finger = 0;         // the mouse is finger 0
  glm::vec2 position{0};  // screen pixels, y upwards
  glm::vec2 delta{0};     // in this frame; where a drag begins, since the press
  glm::vec2 pressPosition{0};
  glm::vec2 wheel{0};
  bool dragging = false;
  bool cancelled = false;  // it ends because the system took the touch away, as for a call
  Ptr<Object> pressed;     // the element that got the press
  // The uppermost element at the position now; null for none.
  Object* Underneath() const;

  // A place of the screen in an element's own coordinates.
  static glm::vec2 PointIn(const Object& element, glm::vec2 screenPoint);
  glm::vec2 PointIn(const Object& element) const { return PointIn(element, position); }
  glm::vec2 DeltaIn(const Object& element) const {
    return PointIn(element, position) - PointIn(element, position - delta);
  }
};

// What a component implements to hear of pointers. An event goes to the nearest object, upwards from the
// element that was touched, on which an active component handles that kind; all such components there get it.

class PressHandler {
 public:
  virtual void OnPointerDown(const PointerEvent& event) = 0;
  // Also when the finger is elsewhere by now, when a drag took the press away, or when the system did.
  virtual void OnPointerUp(const PointerEvent& event) = 0;

 protected:
  ~PressHandler() = default;
};

class ClickHandler {
 public:
  // Pressed and released on it, and not dragged in between.
  virtual void OnPointerClick(const PointerEvent& event) = 0;

 protected:
  ~ClickHandler() = default;
};

class DragHandler {
 public:
  // A press that may become a drag.
  virtual void OnDragPossible(const PointerEvent&) {}
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
  // In every frame in which the pointer moves.
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnEndDrag(const PointerEvent& event) = 0;

 protected:
  ~DragHandler() = default;
};

class WheelHandler {
 public:
  virtual void OnWheel(const PointerEvent& event) = 0;

 protected:
  ~WheelHandler() = default;
};

// A press elsewhere deselects.
class SelectHandler {
 public:
  virtual void OnSelected() = 0;
  virtual void OnDeselected() {}

 protected:
  ~SelectHandler() = default;
};

// Gets keys and text while its object is selected, in the input phase.
class TypeHandler {
 public:
  // True if it has used the event; then nobody else sees that key as pressed.
  virtual bool OnTyped(const InputEvent& event) = 0;

 protected:
  ~TypeHandler() = default;
};

}  // namespace engine
