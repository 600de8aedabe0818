#pragma once

#include "framework/data/util/mathf_ext.h"

namespace Korvane {

// From the whole numbers of the tables to what the game computes with.
inline float ConvertIntToRate(int perMille) { return static_cast<float>(perMille) * 0.001f; }
inline float ConvertIntToTime(int milliseconds) { return static_cast<float>(milliseconds) * 0.001f; }
inline float ConvertIntToDistance(int hundredths) { return static_cast<float>(hundredths) * 0.01f; }
inline float ConvertIntToRotationAngle(int tenths) { return static_cast<float>(tenths) * 0.1f; }
inline float GetMoveSpeedForInGame(int moveSpeed) { return static_cast<float>(moveSpeed) * 0.01f; }

// Cuts off fractions of a thousandth.
inline int ConvertRateToInt(float rate) { return MathfExt::TruncateToInt(rate * 1000.0f); }

}  // namespace Korvane
