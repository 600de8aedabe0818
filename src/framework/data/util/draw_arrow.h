#pragma once

#include <utility>

#include <glm/vec3.hpp>

#include "engine/core/color.h"
#include "framework/framework.h"

namespace Tarsel {

// Lines in the world that help a developer see what code means. Each stays for one frame.
struct DebugLines {
  static void Draw(glm::vec3 from, glm::vec3 to, Color color = {});
  // Of the marks that designers' components draw.
  inline static Color GizmoColor;
};

// Gizmos have another colour for as long as this lives.
class GizmoColorDispose {
 public:
  explicit GizmoColorDispose(Color color) : oldColor(std::exchange(DebugLines::GizmoColor, color)) {}
  ~GizmoColorDispose() { DebugLines::GizmoColor = oldColor; }
  GizmoColorDispose(const GizmoColorDispose&) = delete;

 private:
  Color oldColor;
};

// From `pos` to `pos + direction`. The head's angle is in degrees.
struct DrawArrow {
  static void ForDebug(glm::vec3 pos, glm::vec3 direction, Color color, float arrowHeadLength = 0.25f,
                       float arrowHeadAngle = 20);
  static void ForDebug(glm::vec3 pos, glm::vec3 direction, float arrowHeadLength = 0.25f,
                       float arrowHeadAngle = 20) {
    ForDebug(pos, direction, Color(), arrowHeadLength, arrowHeadAngle);
  }
  // The colour stays that of the gizmos.
  static void ForGizmo(glm::vec3 pos, glm::vec3 direction, Color color, float arrowHeadLength = 0.25f,
                       float arrowHeadAngle = 20) {
    DebugLines::GizmoColor = color;
    ForGizmo(pos, direction, arrowHeadLength, arrowHeadAngle);
  }
  static void ForGizmo(glm::vec3 pos, glm::vec3 direction, float arrowHeadLength = 0.25f,
                       float arrowHeadAngle = 20) {
    ForDebug(pos, direction, DebugLines::GizmoColor, arrowHeadLength, arrowHeadAngle);
  }
};

}  // namespace Tarsel
