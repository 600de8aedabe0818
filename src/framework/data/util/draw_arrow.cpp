/*
 * Draws debug lines and arrows as short-lived scene objects. Each line is an object with its own
 * LineRenderer, which a detached coroutine destroys at the end of the frame. An arrow is three
 * such lines: the shaft and two head strokes from its tip.
 */
#include "framework/data/util/draw_arrow.h"

#include "engine/core/loop.h"
#include "engine/draw/line_renderer.h"

namespace Tarsel {

void DebugLines::Draw(glm::vec3 from, glm::vec3 to, Color color) {
  auto& object = Object::Create("DebugLine");
  auto& line = object.Add<LineRenderer>();
  line.points = {from, to};
  line.width = 0.03f;
  line.color = color;
  Launch(
      [](Ptr<Object> drawn) -> Task<> {
        co_await EndOfFrame();
        // Something else may have destroyed the object before the frame ended.
        if (drawn) drawn->DestroyNow();
      },
      Ptr<Object>(&object))
      .Forget();
}

void DrawArrow::ForDebug(glm::vec3 pos, glm::vec3 direction, Color color, float arrowHeadLength,
                         float arrowHeadAngle) {
  auto tip = pos + direction;
  DebugLines::Draw(pos, tip, color);
  float pitch = -std::atan2(direction.y, std::hypot(direction.x, direction.z));
  auto along = FromAngles(glm::degrees(glm::vec3(pitch, std::atan2(direction.x, direction.z), 0)));
  // With the default 20 degrees the strokes turn 200 and 160 degrees from the shaft, so both point
  // back from the tip.
  for (float angle : {180 + arrowHeadAngle, 180 - arrowHeadAngle})
    DebugLines::Draw(tip, tip + along * FromAngles({0, angle, 0}) * glm::vec3(0, 0, arrowHeadLength), color);
}

}  // namespace Tarsel
