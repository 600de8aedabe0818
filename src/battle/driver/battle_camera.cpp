/*
 * Registers the battle camera as a component and gives bodies to its view operations, each of
 * which throws std::logic_error when called. CameraEffectAsync is no coroutine, so it throws at
 * the call itself, not through the task.
 */
#include "battle/driver/battle_camera.h"

namespace Korvane {

REGISTER_COMPONENT(BattleCamera);

void BattleCamera::Shake(float, float) { throw std::logic_error("not built yet"); }
Task<Ptr<Object>> BattleCamera::CameraEffectAsync(std::string, bool) {
  throw std::logic_error("not built yet");
}
void BattleCamera::SetMainOrthoSize(float, float) { throw std::logic_error("not built yet"); }
void BattleCamera::EventCameraOn(Object&) { throw std::logic_error("not built yet"); }
void BattleCamera::EventCameraOff() { throw std::logic_error("not built yet"); }
void BattleCamera::BoundOffCameraOn() { throw std::logic_error("not built yet"); }
void BattleCamera::BoundOffCameraOff() { throw std::logic_error("not built yet"); }

}  // namespace Korvane
