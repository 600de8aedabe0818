#pragma once

#include "engine/object/event_call.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/rectangle.h"

namespace engine {

ENUM(ScrollLimit,
     Elastic,  // beyond its ends the content gives way and springs back
     Clamped, None);

// Lets the player drag a content that is larger than what is seen of it. The content's parent is the
// viewport; a RectMask there cuts off what lies outside. Code moves the content by its anchored position.
class ScrollView : public Component, public DragHandler, public WheelHandler {
  COMPONENT(ScrollView, Component)
  SETTINGS((Ptr<Rectangle>, content), (bool, horizontal), (bool, vertical, true),
           (ScrollLimit, limit, ScrollLimit::Elastic), (bool, inertia, true),
           (float, slowing, 0.135f),   // the share of its speed that it keeps for a second
           (float, elasticity, 0.1f),  // seconds to spring back
           (float, wheelStep, 120.0f), (EventCalls, onScroll))
 public:
  // The normalised position, in every late phase in which the content or its size changed since the last,
  // whoever moved it.
  Stream<glm::vec2> Scrolls() const { return _scrolls; }

  // 0 shows the left or lower end of the content, 1 the right or upper end.
  glm::vec2 Position() const;
  void SetPosition(glm::vec2 position);
  float HorizontalPosition() const { return Position().x; }
  void SetHorizontalPosition(float x) { SetPosition({x, Position().y}); }
  float VerticalPosition() const { return Position().y; }
  void SetVerticalPosition(float y) { SetPosition({Position().x, y}); }

  bool Dragging() const { return _dragging; }
  glm::vec2 Velocity() const { return _velocity; }  // units a second
  void SetVelocity(glm::vec2 velocity) { _velocity = velocity; }
  void Stop() { _velocity = glm::vec2(0); }

  // Code may forward drags to it. It follows the event's movement, not its position.
  void OnDragPossible(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnWheel(const PointerEvent& event) override;

 protected:
  void OnLateFrame() override;
  void OnDeactivated() override;

 private:
  struct Sizes;
  Sizes Measure() const;
  glm::vec2 Overshoot(glm::vec2 movement = glm::vec2(0)) const;
  void Coast(float seconds);
  void MoveTo(glm::vec2 anchoredPosition);

  Subject<glm::vec2> _scrolls;
  glm::vec2 _velocity{0};
  glm::vec2 _dragStart{0};  // of the content
  glm::vec2 _pull{0};       // the finger's way since then
  glm::vec2 _lastPosition{0}, _lastContentSize{-1}, _lastViewSize{-1};
  bool _dragging = false;
};

}  // namespace engine
