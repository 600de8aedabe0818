/*
 * Keeps named speed requests and gives the engine the lowest of them and the base. Adding or
 * removing one recomputes it, while forcing a speed drops them all.
 */
#include "core/effects/time_scale_controller.h"

#include "engine/core/loop.h"

namespace Korvane {

void TimeScaleController::AddTimeScale(const std::string& id, float timeScale) {
  // An earlier request under the same name stays in force.
  if (timeScale < 1) return;
  _timeScaleSetList[id] = timeScale;
  SetTimeScale();
}

void TimeScaleController::SetTimeScale() {
  // Base 3 with requests 2 and 2.5 gives 2; base 1 with request 2 stays 1.
  float lowest = baseScale;
  for (auto& [id, scale] : _timeScaleSetList) lowest = std::min(lowest, scale);
  Time::SetScale(lowest);
}

void TimeScaleController::SetBaseScale(float scale) {
  baseScale = scale;
  if (_timeScaleSetList.empty()) Time::SetScale(scale);
}

void TimeScaleController::RestoreTimeScale(const std::string& id) {
  if (_timeScaleSetList.erase(id)) SetTimeScale();
}

void TimeScaleController::RestoreAll() { ForceSetTimeScale(baseScale); }

float TimeScaleController::GetTimeScale() { return Time::Scale(); }

// The base is kept, so the next request is weighed against it again.
void TimeScaleController::ForceSetTimeScale(float scale) {
  _timeScaleSetList.clear();
  Time::SetScale(scale);
}

}  // namespace Korvane
