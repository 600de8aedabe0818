#pragma once

#include <map>
#include <string>

#include "framework/framework.h"

namespace Korvane {

// The speed of the whole game: the lowest of a base and of what is asked for by name. A request never slows
// the game below its normal speed.
struct TimeScaleController {
  inline static float baseScale = 1;

  static void AddTimeScale(const std::string& id, float timeScale);
  static void SetTimeScale();
  // Holds at once only while nobody asks for another speed.
  static void SetBaseScale(float scale);
  static void RestoreTimeScale(const std::string& id);
  static void RestoreAll();
  static float GetTimeScale();
  // Whatever was asked for.
  static void ForceSetTimeScale(float scale);

 private:
  inline static std::map<std::string, float> _timeScaleSetList;
};

}  // namespace Korvane
