/*
 * Drives a strip of five items with fingers and with code, and checks where it comes to rest. Two
 * subscriptions write down what the scroller tells: positions as it moves, targets when it picks a
 * goal. The tests run the loop by hand between steps, so a position can be read halfway through a
 * scroll, and fingers that stay down are released later by the test itself.
 */
#include "engine/ui/carousel_scroller.h"

#include "support/interface_test.h"

namespace engine {
namespace {

using testing::ElementsAre;

class CarouselScrollerTest : public InterfaceTest {
 protected:
  CarouselScrollerTest() {
    scroller.SetCount(5);
    scroller.Positions().Subscribe([this](float position) { positions.push_back(position); }).AddTo(scroller);
    scroller.Targets().Subscribe([this](int index) { targets.push_back(index); }).AddTo(scroller);
  }
  // By so many items; an item is as wide as the strip.
  void DragBy(float items, int frames = 10, bool release = true) {
    auto from = CenterOf(strip);
    // Subtracting moves the finger left, which raises the position: 0.7 items are 280 of the
    // strip's 400 pixels.
    Drag(from, from - glm::vec2(items * 400, 0), frames, release);
  }

  Object& strip = Element("strip", canvas, {0, 0}, {400, 200});
  CarouselScroller& scroller = strip.Add<CarouselScroller>();
  std::vector<float> positions;
  std::vector<int> targets;
};

TEST_F(CarouselScrollerTest, AScrollTellsItsGoalFirstAndSlowsDownOnTheWay) {
  scroller.ScrollTo(3, 1);
  EXPECT_THAT(targets, ElementsAre(3));
  EXPECT_TRUE(positions.empty());
  Loop::Run(0.5);
  // Half the time is left, and 0.5 cubed is 0.125, so 2.625 of the 3 items are done.
  EXPECT_NEAR(scroller.Position(), 3 * (1 - 0.125f), 0.01f) << "a cubic curve";
  Loop::Run(0.6);
  EXPECT_EQ(scroller.Position(), 3);
  auto reported = positions.size();
  Loop::Run(0.1);
  EXPECT_EQ(positions.size(), reported);

  scroller.ScrollTo(1, 0);
  // A duration of 0 arrives within the call, with one position and one target told.
  EXPECT_EQ(scroller.Position(), 1);
  EXPECT_EQ(positions.size(), reported + 1);
  EXPECT_THAT(targets, ElementsAre(3, 1));
}

TEST_F(CarouselScrollerTest, LetGoItSnapsToTheNearest) {
  DragBy(0.7f, 60, false);
  EXPECT_NEAR(scroller.Position(), 0.7f, 0.05f);
  Loop::Run(1);  // the finger rests
  EXPECT_TRUE(targets.empty());
  Pointer(Kind::PointerUp, Input::PointerPosition());
  Loop::Run(0.5);
  EXPECT_THAT(targets, ElementsAre(1));
  EXPECT_EQ(scroller.Position(), 1);
}

TEST_F(CarouselScrollerTest, OfTwoFingersItFollowsTheOneThatStays) {
  DragBy(0.5f, 10, false);
  auto start = CenterOf(strip);
  Pointer(Kind::PointerDown, start, 1);
  Pointer(Kind::PointerMove, start - glm::vec2(40, 0), 1);
  Pointer(Kind::PointerUp, start - glm::vec2(40, 0), 1);
  float before = scroller.Position();
  // The first finger stood 200 pixels left of the centre, so going to 600 adds 400, one whole
  // item.
  Pointer(Kind::PointerMove, start - glm::vec2(600, 0));
  EXPECT_NEAR(scroller.Position(), before + 1, 0.01f);
}

TEST_F(CarouselScrollerTest, AFlickRunsOnByInertia) {
  DragBy(0.9f, 5);
  Loop::Run(3);
  EXPECT_GE(scroller.Position(), 2);
  EXPECT_THAT(targets, ElementsAre(static_cast<int>(scroller.Position())));
  scroller.inertia = false;
  scroller.ScrollTo(0, 0);
  targets.clear();
  DragBy(0.9f, 5);
  Loop::Run(1);
  EXPECT_THAT(targets, ElementsAre(1));
}

TEST_F(CarouselScrollerTest, ItsEndsYieldAndBringItBack) {
  DragBy(-1, 20, false);
  // A whole item of dragging moves it by less than 0.6, as the end holds back.
  EXPECT_LT(scroller.Position(), -0.2f);
  EXPECT_GT(scroller.Position(), -0.6f);
  Pointer(Kind::PointerUp, CenterOf(strip));
  Loop::Run(1);
  EXPECT_EQ(scroller.Position(), 0);
  EXPECT_THAT(targets, ElementsAre(0));
  scroller.limit = ScrollLimit::Clamped;
  positions.clear();
  DragBy(-1, 5);
  EXPECT_TRUE(positions.empty());
}

TEST_F(CarouselScrollerTest, ALoopGoesTheShorterWayRound) {
  scroller.loop = true;
  // From 0, one step back over the end is shorter than four forward, so it passes between 5 and 4.
  scroller.ScrollTo(4, 0.1f);
  Loop::Frame(0.02);
  EXPECT_GT(scroller.Position(), 4) << "backwards over the first item";
  Loop::Run(0.2);
  EXPECT_EQ(scroller.Position(), 4);
  scroller.inertia = false;
  DragBy(0.7f);
  Loop::Run(1);
  // From 4 the drag reaches 4.7 and snaps to 5. The position wraps round to 0, while the target
  // keeps counting.
  EXPECT_EQ(scroller.Position(), 0);
  EXPECT_EQ(targets.back(), 5) << "counted on";
}

}  // namespace
}  // namespace engine
