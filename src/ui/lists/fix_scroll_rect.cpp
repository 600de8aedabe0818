/*
 * Hands an inner list's drags to the outer one. The direction is judged once, at the beginning;
 * the finger is then remembered, so that the outer list gets the moves and the end of just those
 * drags whose beginning it got.
 */
#include "ui/lists/fix_scroll_rect.h"

namespace Korvane {

REGISTER_COMPONENT(FixScrollRect);

void FixScrollRect::OnDragPossible(const PointerEvent& event) {
  if (_mainScroll) _mainScroll->OnDragPossible(event);
}

void FixScrollRect::OnBeginDrag(const PointerEvent& event) {
  auto passed = event;
  auto way = glm::abs(event.delta);
  // With only the horizontal axis applied, a delta of (8, 3) suits, while (3, 8) and (5, 5) don't.
  // With both applied, any does.
  bool suits = (_isApplyHorizontalAxis && (_isApplyVerticalAxis || way.x > way.y)) ||
               (_isApplyVerticalAxis && way.x < way.y);
  _fingers.erase(event.finger);  // it may have left while the list was hidden
  if (!suits) return;
  _fingers.insert(event.finger);
  if (!_isApplyHorizontalAxis) passed.delta.x = 0;
  if (!_isApplyVerticalAxis) passed.delta.y = 0;
  if (_mainScroll) _mainScroll->OnBeginDrag(passed);
}

void FixScrollRect::OnDrag(const PointerEvent& event) {
  if (_fingers.contains(event.finger) && _mainScroll) _mainScroll->OnDrag(event);
}

void FixScrollRect::OnEndDrag(const PointerEvent& event) {
  if (_fingers.erase(event.finger) > 0 && _mainScroll) _mainScroll->OnEndDrag(event);
}

void FixScrollRect::OnWheel(const PointerEvent& event) {
  if (_mainScroll) _mainScroll->OnWheel(event);
}

}  // namespace Korvane
