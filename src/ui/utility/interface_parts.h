#pragma once

#include "engine/draw/particle_system.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "framework/framework.h"
#include "framework/presentation/input/input_block_controller.h"

// Small parts of interface templates that work by themselves.
namespace Korvane {

// Takes touches and shows nothing.
class UIRaycast : public TouchArea {
  COMPONENT(UIRaycast, TouchArea)
};

// Writes a slider's value on a label: "46%" or "0.5".
class UISlider : public Component {
  COMPONENT(UISlider, Component)
  SETTINGS((bool, _isTextPercentage), (Ptr<Label>, _text),
           (Ptr<engine::Slider>, _slider))  // without one, that on its own object
 public:
  engine::Slider& Slider();

 protected:
  void OnCreated() override;
};

// Tells code what the events of its object's clips say.
class UIAnimationEventBridge : public Component {
  COMPONENT(UIAnimationEventBridge, Component)
  OPERATIONS(OnEventTrigger)
 public:
  Stream<std::string> OnEvent() const { return _subject; }
  void OnEventTrigger(std::string eventName) { _subject.Publish(eventName); }

 private:
  Subject<std::string> _subject;
};

// Lets clips keep the player from tapping. What it still holds when it goes is given back.
class UIInputBlock : public Component {
  COMPONENT(UIInputBlock, Component)
  OPERATIONS(Block, Release)
 public:
  void Block() { _blocks.push_back(InputBlockController::BlockWithUsing()); }
  void Release() {
    if (!_blocks.empty()) _blocks.pop_back();
  }

 protected:
  void OnDestroyed() override { _blocks.clear(); }

 private:
  std::vector<InputBlock> _blocks;
};

// Sparks where the first finger comes down.
class UITouchEffect : public Component {
  COMPONENT(UITouchEffect, Component)
  SETTINGS((Ptr<ParticleSystem>, _touchEffectParticleSystem))
 protected:
  void OnFrame() override;
};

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
  bool _isDrag = false;
};

}  // namespace Korvane
