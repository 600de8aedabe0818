#pragma once

#include "engine/assets/asset.h"
#include "engine/reflect/type.h"

namespace engine {

// What a number of a mixer group changes.
ENUM(SoundEffectKind, Volume, Tone);  // Tone: the pitch without the speed

// Sounds pass through it. Each source has a copy, whose exposed numbers are set by name.
struct MixerGroup {
  struct Parameter {
    FIELDS((std::string, Name), (SoundEffectKind, Effect), (float, Value, 1.0f))
  };
  FIELDS((std::string, Name), (std::vector<Parameter>, Parameters))

  // False for an unknown name.
  bool SetFloat(std::string_view parameter, float value);
  // All of its numbers with this effect.
  float Of(SoundEffectKind effect) const;
};

// The groups of a file (NAME.mixer.json):
//
//   {"groups": [{"name": "Master", "parameters": [{"name": "PitchShifter_Pitch", "effect": "Tone"}]}]}
struct SoundMixer : Asset {
  static constexpr AssetKind Kind = AssetKind::Mixer;
  FIELDS((std::vector<MixerGroup>, Groups))
  // The first whose name holds this text; null for none.
  const MixerGroup* Find(std::string_view name) const;
};

}  // namespace engine
