#pragma once

#include "engine/anim/animator.h"
#include "engine/core/color.h"
#include "engine/timeline/timeline_player.h"
#include "framework/framework.h"

// For developers, to try how things move.
namespace Korvane {

// Turns as its target does, lets the camera's background drift to a colour and the target to x = 2. Q puts
// the target back.
class SmoothTest : public Component {
  COMPONENT(SmoothTest, Component)
  SETTINGS((Ptr<Object>, target), (float, rotateSpeed), (float, colorSpeed),  // frames that each takes
           (float, maxSpeed, 360.0f),                                         // degrees a second
           (Color, backColor))
 protected:
  void OnFrame() override;

 private:
  float moveVelocity = 0;
  glm::vec3 allRotateVelocity{0};
  glm::vec4 colorVelocity{0};
};

// Logs a timeline's tracks and lets them all act on one animator.
class TestTimeLine : public Component {
  COMPONENT(TestTimeLine, Component)
  SETTINGS((Ptr<TimelinePlayer>, timeline), (Ptr<Animator>, bindAnimator))
 protected:
  void OnStarted() override;
};

}  // namespace Korvane
