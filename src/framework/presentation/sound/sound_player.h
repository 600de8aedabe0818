#pragma once

#include "engine/sound/sound_source.h"
#include "framework/framework.h"

namespace Tarsel {

struct SoundOptions {
  float volumeScale = 1;
  bool isLoop = false;
  float delay = 0;  // seconds
  float speed = 1;  // keeps the tone
  int priority = INT_MAX;
  float fadeIn = 0, fadeOut = 0;  // of a sound that plays once
  int playCount = 1;              // of a sound that neither loops nor fades
  float time = 0;                 // after which a loop stops; 0 for never
};

// Plays any number of sounds at once, on sources that it adds to its object and uses again.
class SoundPlayer : public Component {
  COMPONENT(SoundPlayer, Component)
 public:
  struct Sound {
    Ptr<SoundSource> Audio;
    int Priority = 0;
    float VolumeScale = 1;
    bool IsWaitPlay = false;  // chosen, and about to start
    int Use = 0;              // a new one each time it starts or is stopped

    bool Holds(std::string_view name) const { return Audio && Audio->clip && Audio->clip->Name() == name; }
    bool Plays() const { return Audio && Audio->IsPlaying(); }
    bool IsIdle() const { return Audio && (!Audio->clip || (!Plays() && !IsWaitPlay)); }
  };

  // Ends when a plain sound or loop has started, a fading one fades out, the last repeat has started, or a
  // loop with an end has been stopped.
  virtual Task<> Play(std::shared_ptr<SoundClip> clip, SoundOptions options);
  // All of them, those about to start too.
  virtual void Stop();
  // One loop with this clip, or else one other sound.
  void Stop(const SoundClip& clip);
  void Stop(std::string_view name);

  virtual bool IsPlaying(std::string_view name) const;
  // 0 for a clip that no source holds.
  float GetClipLength(std::string_view name) const;
  // The sources of loops.
  std::vector<SoundSource*> GetAudioSources() const;

  virtual float Volume() const { return _volume; }
  virtual void SetVolume(float volume);
  // Changes the speed of a source, and its tone back.
  static void SetSpeed(SoundSource& source, float speed);

  // Each new source has a copy.
  MixerGroup AudioMixer;

 protected:
  using SoundList = std::vector<std::shared_ptr<Sound>>;
  virtual size_t MAX_SOURCE() const { return 8; }  // loops; where there are so many, the oldest ends
  virtual void PlaySound(SoundSource& source, bool isLoop);
  SoundList& PoolFor(bool isLoop) { return isLoop ? _loopSoundList : _oneShotSoundList; }

  SoundList _oneShotSoundList;
  SoundList _loopSoundList;
  float _volume = 1;

 private:
  std::shared_ptr<Sound> CreateSound();
  std::shared_ptr<Sound> Choose(bool isLoop);
  template <class Matches>
  Sound* FindHolder(Matches matches) const;
  static void StopSound(Sound& sound);
};

}  // namespace Tarsel
