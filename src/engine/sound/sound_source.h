#pragma once

#include "engine/assets/asset_link.h"
#include "engine/object/object.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_mixer.h"

namespace engine {

class Voice;

// Plays sounds on its object, wherever that is. They follow the unscaled clock, with a device and without,
// and stop when it is hidden.
class SoundSource : public Component {
  COMPONENT(SoundSource, Component)
  SETTINGS((AssetLink<SoundClip>, clip), (float, volume, 1.0f), (float, pitch, 1.0f), (bool, loop),
           (bool, playOnShow))
  OPERATIONS(Play, Stop)
 public:
  // From the beginning, in place of what its last Play started.
  void Play();
  // Once, beside everything that it plays already.
  void PlayOneShot(std::shared_ptr<SoundClip> sound);
  void Stop();
  bool IsPlaying();
  // Of what it started last; 0 when nothing plays.
  float PlaybackTime();

  MixerGroup output;

 protected:
  void OnActivated() override;
  void OnDeactivated() override { Stop(); }
  void OnLateFrame() override;

 private:
  struct Playing {
    std::shared_ptr<SoundClip> sound;
    bool own = false;  // started by Play
    bool loop = false;
    double time = 0;
    std::shared_ptr<Voice> voice;  // from its first frame on
  };
  void Start(Playing playing);
  void Follow();

  std::vector<Playing> _playing;  // the latest last
  int64_t _clockTime = 0;
};

}  // namespace engine
