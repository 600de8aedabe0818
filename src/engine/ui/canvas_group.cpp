/*
 * Multiplies alphas and joins switches from the top of the tree down to an element: 0.5 within 0.5
 * gives 0.25.
 */
#include "engine/ui/canvas_group.h"

namespace engine {

REGISTER_COMPONENT(CanvasGroup);

CanvasGroup::Effect CanvasGroup::Within(Effect outer) const {
  if (!Enabled()) return outer;
  // Drops even a zero alpha from above.
  if (ignoreParentGroups) outer = {};
  return {outer.alpha * std::clamp(alpha, 0.0f, 1.0f), outer.interactable && interactable,
          outer.blocksRaycasts && blocksRaycasts};
}

CanvasGroup::Effect CanvasGroup::On(const Object& element) {
  auto* parent = element.Parent();
  auto outer = parent ? On(*parent) : Effect{};
  auto* group = element.Get<CanvasGroup>();
  return group ? group->Within(outer) : outer;
}

}  // namespace engine
