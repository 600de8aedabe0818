/*
 * Scrolls a tall content inside a smaller viewport by finger, by velocity and by code, and reads
 * how far it has moved. Drags move the content directly; after the release, frames carry it on by
 * inertia or back from beyond an end. Reported positions are fractions from 0 to 1, while the
 * content itself is measured in units, and tests switch between the two.
 */
#include "engine/ui/scroll_view.h"

#include "engine/ui/button.h"
#include "support/interface_test.h"

namespace engine {
namespace {

// A viewport of 400 × 600 with a content of 1600 that hangs on its top.
class ScrollViewTest : public InterfaceTest {
 protected:
  ScrollViewTest() {
    content->anchorMin = {0, 1};
    content->anchorMax = content->pivot = {0, 1};
    // Anchor and pivot share the upper left corner, so y is the distance scrolled, from 0 at the
    // top to 1600 - 600 = 1000 at the end.
    content->anchoredPosition = {0, 0};
    content->sizeDelta = {400, 1600};
    view.content = content;
    view.Scrolls().Subscribe([this](glm::vec2 position) { scrolls.push_back(position.y); }).AddTo(view);
    // Lets the setup be reported and forgotten, so tests count their own movements alone.
    Loop::Frame();
    scrolls.clear();
  }
  float Scrolled() const { return content->anchoredPosition.y; }
  void Settle() { Loop::Run(5); }

  Object& viewport = Element("viewport", canvas, {0, 0}, {400, 600});
  ScrollView& view = viewport.Add<ScrollView>();
  Object& contentObject = Element("content", &viewport);
  Rectangle* content = contentObject.Rectangle().Get();
  std::vector<float> scrolls;
};

TEST_F(ScrollViewTest, TheContentFollowsTheFingerAndCoastsToAStopInside) {
  auto start = CenterOf(viewport);
  Drag(start, start + glm::vec2(60, 200), 10, false);
  EXPECT_EQ(Scrolled(), 200);
  EXPECT_EQ(content->anchoredPosition.x, 0) << "it only scrolls upwards";
  float released = Scrolled();
  Pointer(Kind::PointerUp, start + glm::vec2(60, 200));
  Settle();
  EXPECT_GT(Scrolled(), released + 50);
  EXPECT_LE(Scrolled(), 1000);
  // Exactly zero and not just small, so that the content really rests and the next frame leaves it
  // alone.
  EXPECT_EQ(view.Velocity(), glm::vec2(0));
  float resting = Scrolled();
  Loop::Frame();
  EXPECT_EQ(Scrolled(), resting);
}

TEST_F(ScrollViewTest, OfTwoFingersItFollowsTheOneThatStays) {
  auto start = CenterOf(viewport);
  Drag(start, start + glm::vec2(0, 100), 10, false);
  Pointer(Kind::PointerDown, start, 1);
  Pointer(Kind::PointerMove, start + glm::vec2(0, 50), 1);
  Pointer(Kind::PointerUp, start + glm::vec2(0, 100));
  // Without this the content could coast after the first finger left and blur the distance
  // measured next.
  view.inertia = false;
  float before = Scrolled();
  Pointer(Kind::PointerMove, start + glm::vec2(0, 150), 1);
  // The second finger goes from 50 to 150, and just this way counts, not where it stands compared
  // with the first.
  EXPECT_NEAR(Scrolled(), before + 100, 1);
  Pointer(Kind::PointerUp, start + glm::vec2(0, 150), 1);
}

TEST_F(ScrollViewTest, BeyondItsEndItYieldsLessAndSpringsBack) {
  auto start = CenterOf(viewport);
  Drag(start, start - glm::vec2(0, 250), 10, false);
  EXPECT_LT(Scrolled(), -50);
  // A drag of 250 beyond the top gives less than 150.
  EXPECT_GT(Scrolled(), -150) << "held back";
  Pointer(Kind::PointerUp, start - glm::vec2(0, 250));
  Settle();
  EXPECT_NEAR(Scrolled(), 0, 0.1f);

  view.limit = ScrollLimit::Clamped;
  Drag(start, start - glm::vec2(0, 250));
  EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollViewTest, ATouchStopsItAndATapOnARowStillClicks) {
  auto& row = Element("row", &contentObject);
  int clicks = 0;
  row.Add<Button>().Clicks().Subscribe([&] { ++clicks; });
  view.SetVelocity({0, 500});
  Loop::Frame();
  EXPECT_GT(Scrolled(), 0);
  Pointer(Kind::PointerDown, CenterOf(row));
  // The press reaches the view although it lands on a row, and stops the movement at once. The
  // same touch still counts as the row's tap.
  EXPECT_EQ(view.Velocity(), glm::vec2(0));
  Pointer(Kind::PointerUp, CenterOf(row));
  EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollViewTest, EveryFrameInWhichTheContentMovesIsReportedOnce) {
  Loop::Frame();
  EXPECT_TRUE(scrolls.empty());
  content->anchoredPosition.y = 500;  // as a tween would
  Loop::Frame();
  Loop::Frame();
  // 500 of 1000 is 0.5. The second frame brings no movement and so no report.
  EXPECT_THAT(scrolls, testing::ElementsAre(0.5f));
  content->sizeDelta.y = 1100;
  // The room shrinks to 500, so the unmoved content is now at the end: its position goes from 0.5
  // to 0.
  Loop::Frame();
  EXPECT_EQ(scrolls.size(), 2u) << "the position changes with the size";
}

TEST_F(ScrollViewTest, PositionsCountFromTheLowerLeft) {
  EXPECT_EQ(view.Position(), glm::vec2(0, 1));
  view.SetVerticalPosition(0);
  EXPECT_EQ(Scrolled(), 1000);
  view.SetVerticalPosition(0.25f);
  // A quarter up from the bottom leaves three quarters of the 1000 scrolled.
  EXPECT_EQ(Scrolled(), 750);
  content->sizeDelta.y = 300;
  content->anchoredPosition.y = 0;
  view.SetVerticalPosition(0.3f);
  EXPECT_EQ(Scrolled(), 0) << "nothing to scroll";
  // Content shorter than the viewport counts as being at the top, whatever was set.
  EXPECT_EQ(view.VerticalPosition(), 1);
}

TEST_F(ScrollViewTest, CodeMayForwardADragWithOtherMovement) {
  view.horizontal = true;
  content->sizeDelta.x = 1000;
  PointerEvent event{.position = {500, 500}, .delta = {-30, 40}};
  view.OnBeginDrag(event);
  event.delta.y = 0;
  view.OnDrag(event);
  // Just the delta of the drag call moves it: neither the begin's 40 upwards nor the unchanged
  // pointer position has a part in it.
  EXPECT_EQ(content->anchoredPosition, glm::vec2(-30, 0));
  view.OnEndDrag(event);
}

}  // namespace
}  // namespace engine
