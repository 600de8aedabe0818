/*
 * Reads mixer files into groups of named numbers, finds a group by part of its name, and
 * multiplies the numbers of one effect into a single factor for a sound source.
 */
#include "engine/sound/sound_mixer.h"

#include "engine/reflect/json.h"

namespace engine {
namespace {

const bool soundMixerRegistered =
    RegisterAssetDecoder(AssetKind::Mixer, ".mixer.json", [](std::string_view bytes, auto&) {
      auto mixer = std::make_shared<SoundMixer>();
      ReadJson(bytes, TypeOf<SoundMixer>(), mixer.get());
      return mixer;
    });

}  // namespace

bool MixerGroup::SetFloat(std::string_view parameter, float value) {
  auto found = std::ranges::find(Parameters, parameter, &Parameter::Name);
  if (found == Parameters.end()) return false;
  found->Value = value;
  return true;
}

float MixerGroup::Of(SoundEffectKind effect) const {
  // Starting at 1 leaves the sound as it is when no parameter has this effect; two of 0.5 give
  // 0.25.
  float product = 1;
  for (auto& parameter : Parameters)
    if (parameter.Effect == effect) product *= parameter.Value;
  return product;
}

const MixerGroup* SoundMixer::Find(std::string_view name) const {
  for (auto& group : Groups)
    if (group.Name.find(name) != group.Name.npos) return &group;
  return nullptr;
}

}  // namespace engine
