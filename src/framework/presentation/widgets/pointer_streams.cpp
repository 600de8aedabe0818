/*
 * Passes pointer events on to calls and streams, and finds swipes in drags. EventTriggerHandler
 * runs the calls set in its template before it publishes to the stream. UISwipeEvent logs the
 * pointer's move in each frame of a drag, keeps the latest stretch of about CheckTime, and judges
 * its speed when the drag ends.
 */
#include "framework/presentation/widgets/pointer_streams.h"

#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/input/input.h"

namespace Tarsel {

REGISTER_COMPONENT(EventTriggerHandler);
REGISTER_COMPONENT(UIDragEventHandler);

void EventTriggerHandler::OnPointerUp(const PointerEvent& event) {
  RunAll(onUp);
  _subjectUp.Publish(event);
}
void EventTriggerHandler::OnPointerDown(const PointerEvent& event) {
  RunAll(onDown);
  _subjectDown.Publish(event);
}
void EventTriggerHandler::OnDrag(const PointerEvent& event) {
  RunAll(onDrag);
  _subjectDrag.Publish(event);
}
void EventTriggerHandler::OnEndDrag(const PointerEvent& event) {
  RunAll(onDragEnd);
  _subjectDragEnd.Publish(event);
}
void EventTriggerHandler::OnSelected() {
  RunAll(onSelect);
  _subjectSelect.Publish();
}

void UISwipeEvent::Initialize(UIDragEventHandler& dragEvent, float checkMinScreenWidthRate) {
  _dragList.reserve(32);
  auto add = [&](Subscription subscription) {
    subscription.AddTo(dragEvent);
    _subscriptions.Add(subscription);
  };
  add(dragEvent.OnBegin().Subscribe([this] {
    _dragging = true;
    _dragList.clear();
    // Otherwise the first move would include the way from where the last drag ended.
    _oldPosition = Input::PointerPosition();
  }));
  // Logs by frame and not by drag event, so a pointer held still adds time without distance and a
  // rest before letting go is no swipe.
  add(EveryFrame().Subscribe([this] {
    if (_dragging) LogMove();
  }));
  add(dragEvent.OnEnd().Subscribe(
      [this, checkMinScreenWidthRate] { End(checkMinScreenWidthRate * Screen::Size().x); }));
}

void UISwipeEvent::LogMove() {
  auto position = Input::PointerPosition();
  _dragList.push_back({position - std::exchange(_oldPosition, position), Time::Delta()});
  float total = 0;
  for (auto& log : _dragList) total += log.time;
  // Three frames of 0.04 seconds make 0.12, so the oldest goes and 0.08 remain.
  while (total > CheckTime && !_dragList.empty()) {
    total -= _dragList.front().time;
    _dragList.erase(_dragList.begin());
  }
}

void UISwipeEvent::End(float minDistance) {
  _dragging = false;
  glm::vec2 move{0};
  float time = 0;
  for (auto& log : _dragList) {
    move += log.move;
    time += log.time;
  }
  if (time <= 0) return;
  // Scales the move to the full CheckTime: 180 pixels in 0.08 seconds count as 225 in 0.1, enough
  // for a screen 1000 wide at a rate of 0.2.
  auto swipe = move * (CheckTime / time);
  if (glm::length(swipe) > minDistance) _subjectSwipe.Publish(glm::normalize(swipe));
}

}  // namespace Tarsel
