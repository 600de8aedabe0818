#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// Tells code of its object's end.
class PlainComponent : public Component {
  COMPONENT(PlainComponent, Component)
 public:
  std::function<void()> OnDestroyAction;

 protected:
  void OnDestroyed() override {
    if (OnDestroyAction) OnDestroyAction();
  }
};

}  // namespace Korvane
