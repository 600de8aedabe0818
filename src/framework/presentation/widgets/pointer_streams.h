#pragma once

#include "engine/object/event_call.h"
#include "engine/ui/pointer_event.h"
#include "framework/framework.h"

namespace Tarsel {

// Tells what a pointer does on its object, by streams and by calls set in its template.
class EventTriggerHandler : public Component, public PressHandler, public DragHandler, public SelectHandler {
  COMPONENT(EventTriggerHandler, Component)
  SETTINGS((EventCalls, onUp), (EventCalls, onDown), (EventCalls, onDrag), (EventCalls, onDragEnd),
           (EventCalls, onSelect))
 public:
  Stream<PointerEvent> OnEventUp() const { return _subjectUp; }
  Stream<PointerEvent> OnEventDown() const { return _subjectDown; }
  Stream<PointerEvent> OnEventDrag() const { return _subjectDrag; }
  Stream<PointerEvent> OnEventDragEnd() const { return _subjectDragEnd; }
  Stream<Unit> OnEventSelect() const { return _subjectSelect; }

  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnSelected() override;

 private:
  Subject<PointerEvent> _subjectUp, _subjectDown, _subjectDrag, _subjectDragEnd;
  Subject<Unit> _subjectSelect;
};

// Tells of drags on its rectangle.
class UIDragEventHandler : public Component, public DragHandler {
  COMPONENT(UIDragEventHandler, Component)
 public:
  Stream<PointerEvent> OnBegin() const { return _subjectBegin; }
  Stream<PointerEvent> OnDragging() const { return _subjectDrag; }
  Stream<PointerEvent> OnEnd() const { return _subjectEnd; }

  void OnBeginDrag(const PointerEvent& event) override { _subjectBegin.Publish(event); }
  void OnDrag(const PointerEvent& event) override { _subjectDrag.Publish(event); }
  void OnEndDrag(const PointerEvent& event) override { _subjectEnd.Publish(event); }

 private:
  Subject<PointerEvent> _subjectBegin, _subjectDrag, _subjectEnd;
};

// Hears a drag that ends fast enough to be a swipe. Only its last moment counts.
class UISwipeEvent {
 public:
  float CheckTime = 0.1f;  // seconds that count

  // The direction of each swipe, with length 1.
  Stream<glm::vec2> OnSwipe() const { return _subjectSwipe; }
  // A swipe goes at least this share of the screen's width in the time that counts.
  void Initialize(UIDragEventHandler& dragEvent, float checkMinScreenWidthRate = 0.2f);

 private:
  struct DragLog {
    glm::vec2 move;
    float time;
  };
  void LogMove();
  void End(float minDistance);

  Subject<glm::vec2> _subjectSwipe;
  std::vector<DragLog> _dragList;
  bool _dragging = false;
  glm::vec2 _oldPosition{0};
  Subscriptions _subscriptions;
};

}  // namespace Tarsel
