/*
 * Keeps one piece of music audible and fades between pieces through the volume of SoundPlayer.
 * Play and Stop each raise _request, and coroutines compare their own number with it after waiting
 * to see whether they are outdated. _realVolume holds the wanted volume while the fades move the
 * present one.
 */
#include "framework/presentation/sound/bgm_player.h"

#include "engine/core/loop.h"

namespace Tarsel {

REGISTER_COMPONENT(BGMPlayer);

Task<> BGMPlayer::Play(std::shared_ptr<SoundClip> clip, SoundOptions options) {
  options.playCount = 1;
  options.time = 0;
  _reserveClip = clip;
  _reserveOptions = options;
  int request = ++_request;
  // Read before the wait, as the flag may have changed by its end.
  bool crossFades = IsFirstBgm;
  co_await Until([this] { return !_fading; });
  // A newer one, a stop, or the end of a fade may have dealt with it.
  if (request != _request || _started >= request) co_return;

  StopRoutines();
  if (crossFades) {
    Start(PlayFadeInOut()).Forget();
    co_return;
  }
  _started = request;
  co_await SoundPlayer::Play(clip, options);
  if (request == _request) _reserveClip = nullptr;
}

void BGMPlayer::Stop() {
  // A Play that still waits sees the new number and returns.
  ++_request;
  _reserveClip = nullptr;
  StopRoutines();
  Start(StopFadeOut(2)).Forget();
}

Routine BGMPlayer::StopFadeOut(float speed) {
  _fading = true;
  co_await FadeOutVolume(speed);
  // Must come before SetVolume below, which reaches the player just when no fade is running.
  _fading = false;
  SoundPlayer::Stop();
  SetVolume(_realVolume);
}

Routine BGMPlayer::PlayFadeInOut() {
  _fading = true;
  co_await FadeOutVolume(2);
  SoundPlayer::Stop();
  // Read after the fade-out, so the latest request wins. If 6 arrived while 5 faded, _started
  // becomes 6, and the waiting Play for 6 returns without starting it again.
  int request = _started = _request;
  SoundPlayer::Play(_reserveClip, _reserveOptions).Forget();
  co_await FadeInVolume(request);
  _fading = false;
  if (request == _request) _reserveClip = nullptr;
}

Routine BGMPlayer::FadeOutVolume(float speed) {
  _fadesOut = true;
  while (_volume > 0) {
    // The base method is called because the class's own SetVolume would overwrite _realVolume. At
    // speed 2, going from 1 to 0 takes deltas adding up to 0.5.
    SoundPlayer::SetVolume(_volume - Time::Delta() * speed);
    co_await NextFrame();
  }
  _fadesOut = false;
}

// At once when something newer was asked for.
Routine BGMPlayer::FadeInVolume(int request) {
  while (_volume < std::min(1.0f, _realVolume) && request == _request) {
    SoundPlayer::SetVolume(std::min(_realVolume, _volume + Time::Delta()));
    co_await NextFrame();
  }
  SoundPlayer::SetVolume(_realVolume);
}

void BGMPlayer::SetVolume(float volume) {
  // During a fade the value is just noted; FadeInVolume reads it anew each frame.
  _realVolume = volume;
  if (!_fading) SoundPlayer::SetVolume(volume);
}

bool BGMPlayer::IsPlaying(std::string_view name) const {
  if (_reserveClip) return _reserveClip->Name() == name;  // it takes the place of what is heard
  if (_fadesOut) return false;                            // who asks for it again wants it after this fade
  auto plays = [&](auto& sound) { return sound->Holds(name) && sound->Plays(); };
  if (std::ranges::any_of(_loopSoundList, plays)) return true;
  // A one-shot clip of length 30 counts as over after 29.9.
  return std::ranges::any_of(_oneShotSoundList, [&](auto& sound) {
    return plays(sound) && sound->Audio->PlaybackTime() <= sound->Audio->clip->Length() - 0.1f;
  });
}

}  // namespace Tarsel
