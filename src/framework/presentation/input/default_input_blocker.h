#pragma once

#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "framework/framework.h"

namespace Tarsel {

// Catches every touch while the input is blocked. Its touch area covers the screen above everything else.
class DefaultInputBlocker : public Component {
  COMPONENT(DefaultInputBlocker, Component)
  SETTINGS((Ptr<TouchArea>, _raycast))
 public:
  void Block() {
    _raycast->raycastTarget = true;
    EventSystem::DropClicks();  // a finger that rests on a button mustn't click what stands there afterwards
  }
  void Release() { _raycast->raycastTarget = false; }

 protected:
  void OnCreated() override;
};

}  // namespace Tarsel
