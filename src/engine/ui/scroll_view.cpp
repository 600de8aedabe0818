/*
 * Moves a content by its anchored position in answer to drags, the wheel and its own speed. Input
 * handlers move it at once. OnLateFrame then lets it coast while no finger drags it, or measures
 * the speed of the drag, and publishes the position if something changed. Measure puts the content
 * and the view into the same coordinates, and Overshoot turns that into the correction on which
 * the limits rest.
 */
#include "engine/ui/scroll_view.h"

#include "engine/core/loop.h"
#include "engine/core/smooth_damp.h"

namespace engine {

REGISTER_COMPONENT(ScrollView);

namespace {

constexpr float negligible = 0.001f;

// How far the content follows a finger that pulls it beyond its end.
float Yield(float pull, float viewSize) {
  if (viewSize <= 0) return 0;
  // Grows ever more slowly and stays below viewSize: in a view of 100, a pull of 100 gives about
  // 35.5 and one of 1000 about 84.6.
  return std::copysign((1 - 1 / (std::abs(pull) * 0.55f / viewSize + 1)) * viewSize, pull);
}

}  // namespace

struct ScrollView::Sizes {
  Box view, content;  // in the viewport's coordinates; the content at least as large as the viewport
  glm::vec2 Hidden() const { return content.Size() - view.Size(); }
};

// Callers check content first, as it is used here without a test.
ScrollView::Sizes ScrollView::Measure() const {
  auto* viewport = content->Host().Parent();
  auto view = viewport && viewport->Rectangle() ? viewport->Rectangle()->LocalBox() : Box();
  auto own = content->LocalBox();
  auto scale = glm::vec2(content->Host().LocalScale());
  auto place = content->LocalPosition();
  Box box{place + own.min * scale, place + own.max * scale};
  // One that is smaller hangs on its pivot.
  auto missing = glm::max(view.Size() - box.Size(), glm::vec2(0));
  // The pivot shares out what is missing: content 60 high in a view of 100 lacks 40, all added
  // below it with a pivot of 1, or 20 on each side with 0.5.
  box.min -= missing * content->pivot;
  box.max += missing * (glm::vec2(1) - content->pivot);
  return {view, box};
}

// How far the content would have to go back to leave no gap, were it moved like this.
glm::vec2 ScrollView::Overshoot(glm::vec2 movement) const {
  glm::vec2 back{0};
  auto [view, box] = Measure();
  for (int axis = 0; axis < 2; ++axis) {
    if (!(axis == 0 ? horizontal : vertical)) continue;
    // With a view of 0 to 100 and content of -50 to 150, a movement of 70 puts the start at 20, so
    // the way back is -20. As the content is at least as large as the view, a gap can open at one
    // end at a time.
    float atStart = view.min[axis] - box.min[axis] - movement[axis];
    float atEnd = view.max[axis] - box.max[axis] - movement[axis];
    if (atStart < -negligible)
      back[axis] = atStart;
    else if (atEnd > negligible)
      back[axis] = atEnd;
  }
  return back;
}

glm::vec2 ScrollView::Position() const {
  if (!content) return {0, 1};
  auto sizes = Measure();
  // An axis with nothing hidden keeps the pivot as its position, which avoids a division by zero.
  auto position = content->pivot;
  for (int axis = 0; axis < 2; ++axis)
    if (float hidden = sizes.Hidden()[axis]; hidden > negligible)
      position[axis] = (sizes.view.min[axis] - sizes.content.min[axis]) / hidden;
  return position;
}

void ScrollView::SetPosition(glm::vec2 position) {
  if (!content) return;
  auto sizes = Measure();
  for (int axis = 0; axis < 2; ++axis) {
    float hidden = sizes.Hidden()[axis];
    if (hidden <= negligible) continue;
    // Shifts by the difference between the wanted start and the present one: for content of -50 to
    // 150 in a view of 0 to 100, position 1 gives 0 - 100 + 50 = -50.
    content->anchoredPosition[axis] +=
        sizes.view.min[axis] - position[axis] * hidden - sizes.content.min[axis];
  }
  Stop();
}

void ScrollView::MoveTo(glm::vec2 anchoredPosition) {
  if (horizontal) content->anchoredPosition.x = anchoredPosition.x;
  if (vertical) content->anchoredPosition.y = anchoredPosition.y;
}

void ScrollView::OnDragPossible(const PointerEvent&) { Stop(); }

void ScrollView::OnBeginDrag(const PointerEvent&) {
  if (!IsActive() || !content) return;
  _dragging = true;
  _dragStart = content->anchoredPosition;
  _pull = glm::vec2(0);
  Stop();
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!_dragging) OnBeginDrag(event);  // another finger has let go of it
  if (!_dragging || !content || !content->Host().Parent()) return;
  _pull += event.DeltaIn(*content->Host().Parent());
  // Reckoned from the start of the drag, since the present position already contains the yielding,
  // which would otherwise be applied again with each event.
  auto target = _dragStart + _pull;
  if (limit != ScrollLimit::None) {
    auto back = Overshoot(target - content->anchoredPosition);
    // This puts the target exactly at the end; Elastic then lets it out again by the reduced pull.
    target += back;
    auto viewSize = Measure().view.Size();
    if (limit == ScrollLimit::Elastic)
      target -= glm::vec2(Yield(back.x, viewSize.x), Yield(back.y, viewSize.y));
  }
  MoveTo(target);
}

void ScrollView::OnEndDrag(const PointerEvent&) { _dragging = false; }

void ScrollView::OnWheel(const PointerEvent& event) {
  if (!content) return;
  Stop();
  auto turn =
      vertical ? glm::vec2(event.wheel.x, -event.wheel.y) : glm::vec2(event.wheel.x + event.wheel.y, 0);
  auto movement = turn * wheelStep;
  // The wheel stops at the ends under Elastic too, without stretching.
  if (limit != ScrollLimit::None) movement += Overshoot(movement);
  MoveTo(content->anchoredPosition + movement);
}

void ScrollView::OnDeactivated() {
  _dragging = false;
  Stop();
}

void ScrollView::Coast(float seconds) {
  auto back = limit == ScrollLimit::None ? glm::vec2(0) : Overshoot();
  if (back == glm::vec2(0) && _velocity == glm::vec2(0)) return;
  auto position = content->anchoredPosition;
  for (int axis = 0; axis < 2; ++axis) {
    auto& speed = _velocity[axis];
    if (back[axis] != 0 && limit == ScrollLimit::Elastic) {
      position[axis] = SmoothDamp(position[axis], position[axis] + back[axis], speed, elasticity, seconds);
    } else {
      // The power makes slowing independent of the frame rate: at 0.135, two steps of half a
      // second keep about 0.367 each, together 0.135.
      speed = inertia ? speed * std::pow(slowing, seconds) : 0;
      position[axis] += speed * seconds;
    }
    // The power alone would approach zero without a clear end, and the early return above needs
    // exactly zero.
    if (std::abs(speed) < 1) speed = 0;
  }
  if (limit == ScrollLimit::Clamped) position += Overshoot(position - content->anchoredPosition);
  MoveTo(position);
}

void ScrollView::OnLateFrame() {
  if (!content) return;
  float seconds = Time::UnscaledDelta();
  // A drag blends the measured speed in, by a fifth in a frame of 0.02 seconds, so that one jerky
  // frame doesn't decide the throw. It needs _lastPosition from the frame before, which is
  // therefore updated further down.
  if (!_dragging)
    Coast(seconds);
  else if (inertia && seconds > 0)
    _velocity = glm::mix(_velocity, (content->anchoredPosition - _lastPosition) / seconds,
                         std::min(1.0f, seconds * 10));

  auto* viewport = content->Host().Parent();
  auto viewSize = viewport && viewport->Rectangle() ? viewport->Rectangle()->Size() : glm::vec2(0);
  auto contentSize = content->Size();
  if (content->anchoredPosition == _lastPosition && contentSize == _lastContentSize &&
      viewSize == _lastViewSize)
    return;
  // Stored before anyone is told, so that a move made by a listener is noticed in the next late
  // phase.
  _lastPosition = content->anchoredPosition;
  _lastContentSize = contentSize;
  _lastViewSize = viewSize;
  _scrolls.Publish(Position());
  RunAll(onScroll);
}

}  // namespace engine
