/*
 * Posts key changes to a sample component, turns one frame after each and reads a flag of its
 * animator. Up sets its flag while held; D and F set theirs on release.
 */
#include "app/workbench/sample_animation.h"

#include "support/interface_test.h"

namespace Korvane {
namespace {

using SampleAnimationTest = InterfaceTest;

TEST_F(SampleAnimationTest, KeysSetItsAnimatorsFlags) {
  auto& sample = Object::Create("Sample").Add<SampleAnimation>();
  sample.animator = sample.Host().Add<Animator>();
  auto flagAfter = [&](Key key, bool isDown, const char* flag) {
    Input::PostKey(key, isDown);
    Loop::Frame();
    return sample.animator->GetBool(flag);
  };
  EXPECT_TRUE(flagAfter(Key::Up, true, "IsRun"));
  EXPECT_FALSE(flagAfter(Key::Up, false, "IsRun"));
  EXPECT_FALSE(flagAfter(Key::D, true, "IsDamage"));
  EXPECT_TRUE(flagAfter(Key::D, false, "IsDamage"));
  // The flag was true a frame ago, so this shows that it doesn't stay set.
  EXPECT_FALSE(flagAfter(Key::F, true, "IsDamage"));
  EXPECT_TRUE(flagAfter(Key::F, false, "IsDead"));
}

}  // namespace
}  // namespace Korvane
