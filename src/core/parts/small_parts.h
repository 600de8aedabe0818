#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

// Small components for scenes and templates.
namespace Korvane {

// Moves on and on.
class Movement : public Component {
  COMPONENT(Movement, Component)
  SETTINGS((glm::vec3, movementVector))  // a second
 protected:
  void OnFrame() override;
};

// Looks the same way however its parent turns.
class IgnoreParentRotation : public Component {
  COMPONENT(IgnoreParentRotation, Component)
  SETTINGS((glm::vec3, _targetDirection, 0.0f, 0.0f, 1.0f))
 public:
  void SetDirection(glm::vec3 direction) { _targetDirection = direction; }

 protected:
  void OnLateFrame() override;
};

// Brightens or darkens what the camera sees, by powers of two. Clips change it.
class PostExposureDriver : public Component {
  COMPONENT(PostExposureDriver, Component)
  SETTINGS((float, exposure))
 protected:
  void OnFrame() override;
};

// For developers: A slows the game down, S speeds it up, D gives it back its pace.
class TimeController : public Component {
  COMPONENT(TimeController, Component)
  SETTINGS((float, difference, 0.01f))  // a frame
 protected:
  void OnFrame() override;
};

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

// These two only mark their objects.
class UIRaycastDrawer : public Component {
  COMPONENT(UIRaycastDrawer, Component)
};
class FpsDisplay : public Component {
  COMPONENT(FpsDisplay, Component)
};

}  // namespace Korvane
