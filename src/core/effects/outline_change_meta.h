/*
 * Holds the settings that OutlineColorChanger reads from JSON and applies to materials. First and
 * second values are the two ends of an endless sway, while the switches and single levels are set
 * once.
 */
#pragma once

#include "engine/anim/ease.h"
#include "engine/assets/asset.h"
#include "engine/core/color.h"
#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Korvane {

// The multiplier applies to the material's own width, so 2 turns 3 into 6. The duration covers the
// way from the first colour to the second.
struct OutlineChangeInfo {
  FIELDS((Color, FirstColor, 1.0f, 0.0f, 0.0f), (Color, SecondColor, 1.0f, 0.92156863f, 0.015686275f),
         (float, ChangeDuration, 0.8f), (float, WidthMultiplier, 2.0f), (Ease, EaseType, Ease::OutQuad))
};

// The levels sway only while the mask is on, with the duration and ease of the rim light around
// it.
struct LightDirectionMaskInfo {
  FIELDS((bool, IsLightDirectionMaskOn), (float, FirstLevel, 1.0f), (float, SecondLevel, 1.0f))
};

// Has no timing of its own: it follows the enclosing rim light, and is ignored while that is off.
struct ApRimLightInfo {
  FIELDS((bool, IsApRimLightOn), (Color, FirstColor, 1.0f, 0.0f, 0.0f),
         (Color, SecondColor, 1.0f, 0.92156863f, 0.015686275f), (float, FirstPower, 1.0f),
         (float, SecondPower, 1.0f), (bool, ApRimLightFeatherOff, true))
};

struct RimLightChangeInfo {
  FIELDS((bool, IsRimLightOn), (Color, FirstColor, 1.0f, 0.0f, 0.0f),
         (Color, SecondColor, 1.0f, 0.92156863f, 0.015686275f), (float, FirstPower, 1.0f),
         (float, SecondPower, 1.0f), (float, ChangeDuration, 0.8f), (Ease, EaseType, Ease::OutQuad),
         (bool, RimLightFeatherOff, true), (float, RimLightMaskLevel, 1.0f),
         (LightDirectionMaskInfo, LightDirectionMask), (ApRimLightInfo, ApRimLight))
};

// How a character's outline and rim light glow, back and forth between two looks. Its file is
// NAME.outline.json.
struct OutlineChangeMeta : Asset {
  // Must be the kind under which the decoder for this file ending is registered.
  static constexpr AssetKind Kind = AssetKind::Settings;
  FIELDS((OutlineChangeInfo, OutlineChange), (RimLightChangeInfo, RimLightChange))
};

}  // namespace Korvane
