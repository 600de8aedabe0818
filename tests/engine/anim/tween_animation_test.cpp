/*
 * Drives tween components on one object by hand and reads back the alpha, position, scale and end
 * events they cause. The fixture takes away each added tween's own start, so nothing moves until a
 * test restarts or plays it. Simulated time passes only in Loop::Run, and run lengths go a little
 * past the computed end so that the last frame is included.
 */
#include "engine/anim/tween_animation.h"

#include "engine/templates/template.h"
#include "engine/ui/canvas_group.h"
#include "engine_test.h"

namespace engine {
namespace {

class TweenAnimationTest : public EngineTest {
 protected:
  TweenAnimation& Add(std::string id, TweenKind kind, float duration) {
    auto& tween = object.Add<TweenAnimation>();
    tween.Rebuild();  // it plays by itself otherwise
    tween.autoPlay = false;
    tween.id = std::move(id);
    tween.kind = kind;
    tween.duration = duration;
    tween.ease = Ease::Linear;
    return tween;
  }
  Object& object = Object::Create("Notice");
};

TEST_F(TweenAnimationTest, ANoticeAppearsAndDisappearsByItsIds) {
  auto& group = object.Add<CanvasGroup>();
  group.alpha = 0;
  auto& appear = Add("Appear", TweenKind::Fade, 0.2f);
  appear.endAlpha = 1;
  auto& disappear = Add("Disappear", TweenKind::Fade, 0.2f);
  disappear.delay = 0.1f;
  disappear.loops = 2;
  // The question goes by id, not by the component asked: delay 0.1 plus two loops of 0.2 gives
  // 0.5.
  EXPECT_FLOAT_EQ(appear.LongestDuration("Disappear"), 0.5f);
  for (int turn = 0; turn < 2; ++turn) {
    appear.RestartAll("Appear");
    Loop::Run(0.1);
    EXPECT_NEAR(group.alpha, 0.5f, 0.1f);
    Loop::Run(0.15);
    EXPECT_EQ(group.alpha, 1);
    appear.RestartAll("Disappear");
    Loop::Run(0.6);
    EXPECT_EQ(group.alpha, 0);
  }
}

TEST_F(TweenAnimationTest, ARebuiltStepLeavesFromWhereItIsWithItsNewSettings) {
  auto& step = Add("Step", TweenKind::Move, 0.1f);
  step.endValue = {5, 0, 0};
  step.relative = true;
  // Rebuild takes the present place as the new start, so the relative step of 5 leads from 0 to 5
  // and then from 5 to 10.
  for (float place : {5.0f, 10.0f}) {
    step.Rebuild();
    step.Restart();
    Loop::Run(0.15);
    EXPECT_EQ(object.LocalPosition().x, place);
  }
  step.endValue = {0, 3, 0};
  step.duration = 1;
  step.Rebuild();
  step.PlayForwards();
  Loop::Run(0.5);
  EXPECT_NEAR(object.LocalPosition().y, 1.5f, 0.1f);
  step.PlayBackwards();
  // Half a second was played, so 0.6 is enough to get back to the start taken by Rebuild, which is
  // x 10.
  Loop::Run(0.6);
  EXPECT_EQ(object.LocalPosition(), glm::vec3(10, 0, 0));
}

TEST_F(TweenAnimationTest, StandsStillWhileHiddenButCanJumpToItsEnd) {
  auto& grow = Add("", TweenKind::Scale, 0.2f);
  grow.endValue = glm::vec3(2);
  int ends = 0;
  auto counting = grow.Completed().Subscribe([&](Unit) { ++ends; });
  object.SetActive(false);
  grow.Restart();
  // Hidden time doesn't count: 0.5 is longer than the whole tween, yet 0.1 after showing it is
  // only halfway, at 1.5.
  Loop::Run(0.5);
  EXPECT_EQ(object.LocalScale().x, 1);
  object.SetActive(true);
  Loop::Run(0.1);
  EXPECT_NEAR(object.LocalScale().x, 1.5f, 0.1f);
  object.SetActive(false);
  grow.Complete();
  EXPECT_EQ(object.LocalScale().x, 2);
  EXPECT_EQ(ends, 1);
}

// A toast without a layout file ends by this.
TEST_F(TweenAnimationTest, PlaysByItselfWhenShownUnlessToldOtherwise) {
  auto& toast = object.Add<TweenAnimation>();
  int ends = 0;
  auto counting = toast.Completed().Subscribe([&](Unit) { ++ends; });
  Loop::Run(1.1);
  EXPECT_EQ(ends, 1);
  // Showing it again plays it once more and makes the count 2; with autoPlay off the count stays
  // there, so both turns expect the same number.
  for (bool plays : {true, false}) {
    toast.autoPlay = plays;
    object.SetActive(false);
    object.SetActive(true);
    Loop::Run(1.1);
    EXPECT_EQ(ends, 2);
  }
}

}  // namespace
}  // namespace engine
