#pragma once

#include "engine/core/linked_list.h"

namespace engine {

// Something that moves in the animator phase.
class Animated : public ListNode {
 public:
  virtual void Animate() = 0;
  virtual void AnimateStep() {}  // in each physics step

 protected:
  ~Animated() = default;
  void JoinAnimation();
  void LeaveAnimation() { Unlink(); }
};

}  // namespace engine
