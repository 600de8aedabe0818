#include "engine/figures/skeleton_graphic.h"

#include "engine/draw/screen.h"
#include "engine/reflect/json.h"
#include "support/interface_test.h"

namespace engine {
namespace {

class SkeletonTest : public InterfaceTest {
 protected:
  Object& portrait = Object::Create("Luna", canvas);
  SkeletonGraphic& figure = portrait.Add<SkeletonGraphic>();
  std::string ended;
  std::function<void()> Note(char what) {
    return [this, what] { ended += what; };
  }
};

TEST_F(SkeletonTest, TracksPlaySideBySideAndSayWhenTheyEnd) {
  figure.SetAnimation(0, "Idle_1", true, Note('x'));
  figure.SetAnimation(1, "Face_Smile", false, Note('f'));
  Loop::Run(figure.DurationOf("Face_Smile") + 0.1f);
  EXPECT_EQ(ended, "f");
  figure.SetAnimation(0, "Touch", false, Note('y'));
  Loop::Run(0.5);
  // A new one may be set as one ends.
  figure.SetAnimation(0, "Change", false, [&] { figure.SetAnimation(0, "Idle_2", true); });
  Loop::Run(5);
  EXPECT_EQ(ended, "f");
  EXPECT_EQ(figure.AnimationOn(0), "Idle_2");
  EXPECT_EQ(figure.AnimationOn(2), "");
}

TEST_F(SkeletonTest, ClipsMoveItsArt) {
  auto& arm = Object::Create("Arm", &portrait);
  auto wave = std::make_shared<Clip>(FromJson<Clip>(R"({"tracks": {"Arm:scale": "0 1, 1 3"}})"));
  wave->Finish();
  wave->SetPath("Art/Wave");
  figure.animations = {wave};
  figure.SetAnimation(0, "Wave", false);
  Loop::Run(0.5);
  EXPECT_NEAR(arm.LocalScale().x, 2, 0.1f);
  EXPECT_EQ(figure.DurationOf("Wave"), 1);
  EXPECT_EQ(figure.DurationOf("Idle_1"), 0);
}

}  // namespace
}  // namespace engine
