/*
 * Moves a position, counted in items, by dragging, by timed scrolls or by coasting, and publishes
 * its changes. OnFrame looks for a drag first, then for a scroll, then for the coasting that
 * follows a drag. All of them end in SetPosition, which wraps a looping position and stays silent
 * when nothing changed. Starting a drag or a scroll ends whatever movement was under way.
 */
#include "engine/ui/carousel_scroller.h"

#include "engine/core/loop.h"
#include "engine/core/smooth_damp.h"

namespace engine {

REGISTER_COMPONENT(CarouselScroller);

float CarouselScroller::WithinEnds(float position) const {
  return HasEnds() ? std::clamp(position, 0.0f, static_cast<float>(std::max(0, _count - 1))) : position;
}

void CarouselScroller::SetPosition(float position) {
  auto count = static_cast<float>(_count);
  // Rounding down brings negative positions round as well: with 5 items, -1 becomes 4.
  if (loop && _count > 0) position -= std::floor(position / count) * count;
  if (position == _position) return;
  _position = position;
  _positions.Publish(float(position));
}

void CarouselScroller::ScrollTo(int index, float seconds, Ease ease) {
  float way = static_cast<float>(index) - _position;
  auto count = static_cast<float>(_count);
  // Takes the shorter way round: with 5 items, 0 to 4 is a way of 4 and becomes -1. Exactly half a
  // round goes forward.
  if (loop && _count > 0) way -= std::ceil(way / count - 0.5f) * count;
  Begin(way, seconds, ease);
}

void CarouselScroller::Begin(float way, float seconds, Ease ease) {
  _velocity = 0;
  _coasting = false;
  _scroll.reset();
  if (seconds > 0) _scroll = Scroll{_position, way, seconds, ease};
  float end = _position + way;
  _targets.Publish(static_cast<int>(std::lround(end)));
  if (seconds <= 0) SetPosition(end);
}

// ── Dragging ──

float CarouselScroller::ItemsMoved(const PointerEvent& event) const {
  auto& rectangle = Host().Rectangle();
  float length = rectangle ? rectangle->Size()[vertical] : 0;
  if (length <= 0) return 0;
  auto way = event.DeltaIn(Host());
  return (vertical ? way.y : -way.x) / length * itemsAcross;
}

void CarouselScroller::OnDragPossible(const PointerEvent&) { _velocity = 0; }

void CarouselScroller::OnBeginDrag(const PointerEvent&) {
  if (!IsActive() || !draggable) return;
  _dragging = true;
  _coasting = false;
  _scroll.reset();
  // The pull is added up apart from the position, which may be held back at an end, so a finger
  // that turns round retraces the same path.
  _dragStart = _position;
  _pull = _lastPull = _velocity = 0;
  _dragBegins.Publish();
}

void CarouselScroller::OnDrag(const PointerEvent& event) {
  if (!_dragging) OnBeginDrag(event);  // another finger has let go of it
  if (!_dragging) return;
  _pull += ItemsMoved(event);
  float position = _dragStart + _pull;
  float inside = WithinEnds(position);
  // With elastic ends, one item too far shows as 0.5 and three as 0.75.
  float beyond = position - inside;
  // Beyond its ends it yields less and less, and never by more than an item.
  if (beyond != 0)
    position = inside + (limit == ScrollLimit::Elastic ? beyond / (1 + std::abs(beyond)) : 0.0f);
  SetPosition(position);
}

void CarouselScroller::OnEndDrag(const PointerEvent&) {
  if (!std::exchange(_dragging, false)) return;
  _coasting = true;
  _dragEnds.Publish();
}

// The finger left while it was hidden.
void CarouselScroller::OnActivated() { OnEndDrag({}); }

// ── Moving by itself ──

void CarouselScroller::OnFrame() {
  float seconds = Time::UnscaledDelta();
  if (seconds <= 0) return;
  if (_dragging) {
    float speed = (_pull - std::exchange(_lastPull, _pull)) / seconds;
    // The speed is smoothed: a frame of 0.05 seconds takes it halfway to the new one.
    _velocity = inertia ? glm::mix(_velocity, speed, std::min(1.0f, seconds * 10)) : 0;
  } else if (_scroll) {
    Advance(seconds);
  } else if (_coasting && _count > 0) {
    Coast(seconds);
  }
}

void CarouselScroller::Advance(float seconds) {
  _scroll->elapsed += seconds;
  auto scroll = *_scroll;
  bool arrived = scroll.elapsed >= scroll.seconds;
  // Cleared before SetPosition publishes, so a scroll that a subscriber starts in reply is not
  // lost.
  if (arrived) _scroll.reset();
  SetPosition(scroll.start +
              scroll.way * (arrived ? 1 : ApplyEase(scroll.ease, scroll.elapsed / scroll.seconds)));
}

void CarouselScroller::Coast(float seconds) {
  float inside = WithinEnds(_position);
  if (snap && (inside != _position || std::abs(_velocity) < snapSpeed))
    return Begin(std::round(inside) - _position, snapTime, snapEase);
  float position = _position;
  if (inside != _position) {
    position = SmoothDamp(position, inside, _velocity, elasticity, seconds);
  } else {
    // The share of speed left after a second is `slowing`, whatever the frame rate.
    _velocity *= std::pow(slowing, seconds);
    position += _velocity * seconds;
    if (limit == ScrollLimit::Clamped) position = WithinEnds(position);
  }
  if (std::abs(_velocity) < 0.01f) {
    _coasting = false;
    position = WithinEnds(position);
  }
  SetPosition(position);
}

}  // namespace engine
