#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"
#include "framework/presentation/input/input_block_controller.h"

namespace Korvane {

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

}  // namespace Korvane
