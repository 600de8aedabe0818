/*
 * Posts pointer and key events and steps the frame loop, to see how a queue of events becomes the
 * state of each frame. Events that would hide one another, such as a press and its release, are
 * spread over frames in the order they were posted, and what stands behind them waits. Touches
 * carry the number of their finger, and the first one leads the pointer position.
 */
#include "engine/input/input.h"

#include "support/interface_test.h"

namespace engine {
namespace {

using Phase = Touch::Phase;

TEST_F(InterfaceTest, AQuickTapAndAQuickKeyAreSeenInTwoFrames) {
  Input::PostPointer(Kind::PointerDown, {10, 20});
  Input::PostPointer(Kind::PointerMove, {15, 20});
  Input::PostPointer(Kind::PointerUp, {18, 20});
  Input::PostPointer(Kind::PointerDown, {500, 20});
  Input::PostKey(Key::Escape, true);
  Input::PostKey(Key::Escape, false);

  Loop::Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].phase, Phase::Began);
  EXPECT_EQ(Input::PointerPosition(), glm::vec2(10, 20)) << "where a quick flick begins";
  EXPECT_FALSE(Input::Pressed(Key::Escape)) << "order is kept";

  Loop::Frame();
  EXPECT_EQ(Input::Touches()[0].phase, Phase::Ended);
  // From 10 in the frame before to 18 now; the move to 15 got no frame of its own.
  EXPECT_EQ(Input::Touches()[0].delta, glm::vec2(8, 0));

  Loop::Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].phase, Phase::Began);
  EXPECT_TRUE(Input::Pressed(Key::Escape) && Input::Held(Key::Escape));

  Loop::Frame();
  EXPECT_EQ(Input::Touches()[0].phase, Phase::Stationary);
  EXPECT_TRUE(Input::Released(Key::Escape) && !Input::Held(Key::Escape) && !Input::Pressed(Key::Escape));
  EXPECT_TRUE(Input::Settled());
}

// A keyboard sends a held key again and again, which only typing needs.
TEST_F(InterfaceTest, AHeldKeyIsPressedOnce) {
  for (bool isUsed : {false, true}) {
    Input::PostKey(Key::Escape, true);
    Loop::Frame();
    EXPECT_TRUE(Input::Pressed(Key::Escape));
    if (isUsed) Input::Use(Key::Escape);
    Input::PostKey(Key::Escape, true);
    Loop::Frame();
    EXPECT_FALSE(Input::Pressed(Key::Escape));
    // A used key no longer counts as held, and its repeat doesn't bring it back; the event itself
    // still arrives for typing.
    EXPECT_EQ(Input::Held(Key::Escape), !isUsed);
    EXPECT_EQ(Input::Events().size(), 1u);
    Input::PostKey(Key::Escape, false);
    Loop::Frame();
  }
}

TEST_F(InterfaceTest, TwoFingersAreFollowedApart) {
  Input::PostPointer(Kind::PointerDown, {100, 100}, 0);
  Input::PostPointer(Kind::PointerDown, {300, 100}, 5);
  Loop::Frame();
  Pointer(Kind::PointerMove, {400, 100}, 5);
  ASSERT_EQ(Input::Touches().size(), 2u);
  EXPECT_EQ(Input::Touches()[0].phase, Phase::Stationary);
  EXPECT_EQ(Input::Touches()[1].delta, glm::vec2(100, 0));
  EXPECT_EQ(Input::PointerPosition(), glm::vec2(100, 100)) << "the pointer is the first finger";
  Pointer(Kind::PointerUp, {100, 100}, 0);
  Loop::Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  // The finger that stays keeps its number although it is now the first in the list.
  EXPECT_EQ(Input::Touches()[0].finger, 5);
}

}  // namespace
}  // namespace engine
