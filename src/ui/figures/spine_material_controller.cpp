/*
 * Gives the figure a fresh material at each start, then has a routine move its fill from `phase.x`
 * to `phase.y` frame by frame.
 */
#include "ui/figures/spine_material_controller.h"

#include <glm/common.hpp>

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(SpineMaterialController);

void SpineMaterialController::StartPhase() {
  // Ends a fill that still runs before the next begins.
  StopRoutines();
  if (auto material = SetEffect()) Start(Fill(material)).Forget();
}

std::shared_ptr<Material> SpineMaterialController::SetEffect() {
  auto* target = targetSpine ? targetSpine->GetInChildren<SkeletonGraphic>() : nullptr;
  if (!target) {
    LogInfo("Null Skeleton Graphic");
    return nullptr;
  }
  auto material = std::make_shared<Material>();
  material->Set("_FillColor", fillColor);
  target->material = material;
  return material;
}

Routine SpineMaterialController::Fill(std::shared_ptr<Material> material) {
  for (float elapsed = 0; elapsed < duration; elapsed += Time::Delta()) {
    material->Set("_FillPhase", glm::mix(phase.x, phase.y, elapsed / duration));
    co_await NextFrame();
  }
  // The loop stops short of the end value; a duration of zero skips it, and the division with it.
  material->Set("_FillPhase", phase.y);
}

}  // namespace Korvane
