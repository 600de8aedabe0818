/*
 * Changes the time scale by one step a frame while a key is held.
 */
#include "app/workbench/developer_parts.h"

#include "engine/core/loop.h"
#include "engine/input/input.h"

namespace Korvane {

REGISTER_COMPONENT(TimeController);
REGISTER_COMPONENT(UIRaycastDrawer);
REGISTER_COMPONENT(FpsDisplay);

void TimeController::OnFrame() {
  // Ends at 0: from 0.005, a step of 0.01 gives 0 and not a negative scale.
  if (Input::Held(Key::A)) Time::SetScale(std::max(Time::Scale() - difference, 0.0f));
  if (Input::Held(Key::S)) Time::SetScale(Time::Scale() + difference);
  if (Input::Held(Key::D)) Time::SetScale(1);
}

}  // namespace Korvane
