/*
 * Checks that an arrow becomes three line objects that keep their colour and are gone after a
 * frame.
 */
#include "framework/data/util/draw_arrow.h"

#include "engine/draw/line_renderer.h"
#include "engine_test.h"

namespace Tarsel {
namespace {

using DrawArrowTest = EngineTest;

TEST_F(DrawArrowTest, ThreeLinesStayForAFrame) {
  {
    // Holds for this block; leaving it restores white without recolouring the lines already drawn.
    GizmoColorDispose red(Color::red);
    DrawArrow::ForGizmo({1, 0, 0}, {2, 0, 0}, 1, 90);
  }
  EXPECT_EQ(DebugLines::GizmoColor, Color::white);
  auto lines = Object::FindAll<LineRenderer>();
  ASSERT_EQ(lines.size(), 3u);
  // The shaft runs from x = 1 by 2 to x = 3; at 90 degrees the two head lines, of length 1, stand
  // square to it.
  const glm::vec3 ends[] = {{3, 0, 0}, {3, 0, 1}, {3, 0, -1}};
  for (size_t i = 0; i < 3; ++i) {
    EXPECT_LT(glm::distance(lines[i]->points[1], ends[i]), 0.001f) << i;
    EXPECT_EQ(lines[i]->color, Color::red);
  }
  Loop::Frame();
  EXPECT_TRUE(Object::FindAll<LineRenderer>().empty());
}

}  // namespace
}  // namespace Tarsel
