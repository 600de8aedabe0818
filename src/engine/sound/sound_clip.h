#pragma once

#include <functional>
#include <future>

#include "engine/assets/asset.h"

namespace engine {

struct SoundSamples {
  int rate = 44100;
  int channels = 1;
  std::vector<int16_t> values;  // of all channels in turn
  size_t Count() const { return values.size() / static_cast<size_t>(channels); }
};
using SoundData = std::shared_future<SoundSamples>;

// A sound or a piece of music. Its samples are made in the background when they are first needed.
class SoundClip : public Asset {
 public:
  static constexpr AssetKind Kind = AssetKind::Sound;

  SoundClip(float length, std::function<SoundSamples()> decode)
      : _length(length), _decode(std::move(decode)) {}
  // Of a WAV, Ogg or MP3 file's content; throws std::runtime_error where it is none.
  static std::shared_ptr<SoundClip> Decode(std::string_view bytes);
  // For a sound that does not exist: the tune that "Sound/StandIns" gives for its path, or null.
  static std::shared_ptr<SoundClip> StandIn(const std::string& path);

  float Length() const { return _length; }  // seconds
  SoundData Data();
  // Frees the samples until it is played again.
  void Release() { _data = {}; }

 private:
  float _length;
  std::function<SoundSamples()> _decode;
  SoundData _data;
};

}  // namespace engine
