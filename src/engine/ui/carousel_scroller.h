#pragma once

#include "engine/anim/ease.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/scroll_view.h"

namespace engine {

// The scrolling of a carousel: a place on a row of items, counted in items, that drags and code move and that
// comes to rest on one of them. It shows nothing itself.
//
//   scroller->Positions().Subscribe([this](float position) { PlaceCells(position); });
class CarouselScroller : public Component, public DragHandler {
  COMPONENT(CarouselScroller, Component)
  SETTINGS((bool, vertical), (ScrollLimit, limit, ScrollLimit::Elastic),
           (bool, loop),  // after the last item comes the first
           (bool, draggable, true),
           (float, itemsAcross, 1.0f),  // so many pass when a finger crosses its whole rectangle
           (bool, inertia, true),
           (float, slowing, 0.03f),    // the share of its speed that it keeps for a second
           (float, elasticity, 0.1f),  // seconds to spring back
           (bool, snap, true),         // to the nearest item
           (float, snapSpeed, 0.5f),   // once it is slower than so many items a second
           (float, snapTime, 0.3f), (Ease, snapEase, Ease::OutCubic))
 public:
  // In every frame in which it moves, and at each jump.
  Stream<float> Positions() const { return _positions; }
  // The item it is on its way to, told when a scroll or jump begins. In a loop it may lie beyond the ends.
  Stream<int> Targets() const { return _targets; }
  Stream<Unit> DragBegins() const { return _dragBegins; }
  Stream<Unit> DragEnds() const { return _dragEnds; }

  int Count() const { return _count; }
  void SetCount(int count) { _count = count; }
  // In a loop always from 0 to below the count.
  float Position() const { return _position; }
  void SetPosition(float position);
  // The shorter way round in a loop. Without a duration it jumps.
  void ScrollTo(int index, float seconds, Ease ease = Ease::OutCubic);
  bool Dragging() const { return _dragging; }

  void OnDragPossible(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 protected:
  void OnFrame() override;
  void OnActivated() override;

 private:
  struct Scroll {
    float start, way, seconds;
    Ease ease;
    float elapsed = 0;
  };
  bool HasEnds() const { return !loop && limit != ScrollLimit::None; }
  float WithinEnds(float position) const;
  float ItemsMoved(const PointerEvent& event) const;
  void Begin(float way, float seconds, Ease ease);
  void Advance(float seconds);
  void Coast(float seconds);

  Subject<float> _positions;
  Subject<int> _targets;
  Subject<Unit> _dragBegins, _dragEnds;
  std::optional<Scroll> _scroll;
  int _count = 0;
  float _position = 0;
  float _velocity = 0;  // items a second
  float _dragStart = 0;
  float _pull = 0, _lastPull = 0;  // the finger's way since then, in items
  bool _dragging = false;
  bool _coasting = false;  // let go and not yet at rest
};

}  // namespace engine
