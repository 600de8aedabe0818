#pragma once

#include <set>

#include "engine/ui/scroll_view.h"
#include "framework/framework.h"

namespace Korvane {

// On a list inside another one: passes drags on to the outer list where their direction suits that.
class FixScrollRect : public Component, public DragHandler, public WheelHandler {
  COMPONENT(FixScrollRect, Component)
  SETTINGS((Ptr<ScrollView>, _mainScroll), (bool, _isApplyHorizontalAxis), (bool, _isApplyVerticalAxis))
 public:
  void OnDragPossible(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnWheel(const PointerEvent& event) override;

 private:
  std::set<int> _fingers;  // those whose drags are passed on
};

}  // namespace Korvane
