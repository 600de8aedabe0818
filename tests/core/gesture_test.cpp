/*
 * Sends pointer events to a window that holds a picture and checks how the gesture component moves
 * and scales that picture. Dragging is limited by the picture's overhang, pinching by a smallest
 * and a largest scale, and a very short drag still counts as a click.
 */
#include "core/effects/object_gesture_event.h"

#include "support/interface_test.h"

namespace Korvane {
namespace {

class GestureTest : public InterfaceTest {
 protected:
  GestureTest() {
    gesture.target = picture;
    gesture.OnClick().Subscribe([this] { ++clicks; }).AddTo(gesture);
    Loop::Frame();
  }
  // Window and picture have the same size, so at scale 1 there is no overhang and no room to drag.
  Object& window = Element("Window", canvas, {0, 0}, {400, 400});
  Object& picture = Element("Picture", &window, {0, 0}, {400, 400});
  ObjectGestureEvent& gesture = window.Add<ObjectGestureEvent>();
  int clicks = 0;
};

TEST_F(GestureTest, APictureIsMovedAsFarAsItReachesBeyondItsWindow) {
  auto middle = CenterOf(window);
  Drag(middle, middle + glm::vec2(100, 0));
  EXPECT_EQ(picture.LocalPosition().x, 0);
  // 400 * 1.5 = 600, which leaves (600 - 400) / 2 = 100 on each side. The drags of 60 and 90 add
  // up to 150 and are held at 100.
  picture.SetLocalScale(1.5f);
  Drag(middle, middle + glm::vec2(60, 0));
  EXPECT_NEAR(picture.LocalPosition().x, 60, 1);
  Drag(middle, middle + glm::vec2(90, -30));
  EXPECT_NEAR(picture.LocalPosition().x, 100, 1);
  EXPECT_NEAR(picture.LocalPosition().y, -30, 1);
  EXPECT_EQ(clicks, 0);
  // Nine units are too few to be a drag, so the release counts as a click, unlike the longer drags
  // above.
  Drag(middle, middle + glm::vec2(9, 0));
  EXPECT_EQ(clicks, 1);
  gesture.Reset();
  EXPECT_EQ(picture.LocalPosition(), glm::vec3(0));
}

TEST_F(GestureTest, TwoFingersScaleIt) {
  std::vector<bool> modes;
  gesture.OnZoomMode().Subscribe([&](bool isLarger) { modes.push_back(isLarger); }).AddTo(gesture);
  auto middle = CenterOf(window);
  Pointer(Kind::PointerDown, middle);
  Pointer(Kind::PointerDown, middle + glm::vec2(20, 0), 1);
  // The distance between the fingers grows from 20 to 80, fourfold, yet the scale ends at exactly
  // 2. Closing them to 20 again ends at exactly 1.
  for (int i = 1; i <= 60; ++i) Pointer(Kind::PointerMove, middle + glm::vec2(20 + i, 0), 1);
  EXPECT_EQ(picture.LocalScale().x, 2);
  EXPECT_TRUE(modes.back());
  for (int i = 1; i <= 60; ++i) Pointer(Kind::PointerMove, middle + glm::vec2(80 - i, 0), 1);
  EXPECT_EQ(picture.LocalScale().x, 1);
  EXPECT_FALSE(modes.back());
}

}  // namespace
}  // namespace Korvane
