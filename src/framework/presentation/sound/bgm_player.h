#pragma once

#include "framework/presentation/sound/sound_player.h"

namespace Tarsel {

// Plays one piece of music at a time, and fades from one to the next. Of several that are asked for at once,
// the last is heard.
class BGMPlayer : public SoundPlayer {
  COMPONENT(BGMPlayer, SoundPlayer)
 public:
  using SoundPlayer::Stop;
  // For the next Play: whether it fades out what plays, rather than following it at once.
  bool IsFirstBgm = false;

  Task<> Play(std::shared_ptr<SoundClip> clip, SoundOptions options) override;
  // Fades out.
  void Stop() override;
  // True from the moment it is asked for until it begins to fade out. What plays once counts as over a little
  // before its end.
  bool IsPlaying(std::string_view name) const override;
  float Volume() const override { return _realVolume; }
  void SetVolume(float volume) override;

 protected:
  size_t MAX_SOURCE() const override { return 2; }
  void PlaySound(SoundSource& source, bool) override { source.Play(); }

 private:
  Routine StopFadeOut(float speed);
  Routine PlayFadeInOut();
  Routine FadeOutVolume(float speed);
  Routine FadeInVolume(int request);

  bool _fading = false;
  bool _fadesOut = false;                   // what is still heard is on its way out
  float _realVolume = 1;                    // as asked for, while the present volume is on its way
  std::shared_ptr<SoundClip> _reserveClip;  // asked for, and not yet started for good
  SoundOptions _reserveOptions;
  int _request = 0;  // counts what was asked for
  int _started = 0;  // the last of them that was heard
};

}  // namespace Tarsel
