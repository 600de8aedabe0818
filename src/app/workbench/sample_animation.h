#pragma once

#include "engine/anim/animator.h"
#include "framework/framework.h"

namespace Korvane {

// For artists: plays a character's animations by keys. The arrows run, A and S attack, the space bar jumps, D
// hurts and F kills; S also starts its behaviour, and P stops it.
class SampleAnimation : public Component {
  COMPONENT(SampleAnimation, Component)
  SETTINGS((Ptr<Animator>, animator), (Ptr<Object>, character))
 public:
  // Direct children first; null for none.
  static Object* GetBone(std::string_view bone, const Object& trm) { return trm.Find(bone); }

 protected:
  void OnFrame() override;

 private:
  void Run();
  void Act();
};

}  // namespace Korvane
