/*
 * Checks which of several active objects on one path the tutorial points at: the one whose place
 * comes first, whatever its order among the siblings or the scale of another, and the next one
 * once that is hidden.
 */
#include "scenes/tutorial/tutorial_manager.h"
#include "support/interface_test.h"

namespace Korvane {
namespace {

using LessonsTest = InterfaceTest;

TEST_F(LessonsTest, TheLightFallsOnTheFirstCardWhileTheOthersStillPopUp) {
  auto& list = Element("List", canvas);
  Element("Card", &list, {120, -150});
  auto& second = Element("Card", &list, {120, 0});
  auto& first = Element("Card", &list, {0, 0});
  second.SetLocalScale({1.1f, 1.1f, 1});
  EXPECT_EQ(TutorialNavi::Find("List/Card"), first.Rectangle());
  first.SetActive(false);
  EXPECT_EQ(TutorialNavi::Find("List/Card"), second.Rectangle());
}

}  // namespace
}  // namespace Korvane
