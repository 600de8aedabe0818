/*
 * Keeps the list of running sounds and counts their time by the unscaled clock, even while no
 * device is open. Start adds an entry, Follow moves all entries on and drops those that have run
 * out, and a late frame gives an entry without a voice one that begins at the time reached so far.
 * Later frames only pass the current volume, pitch and tone to that voice.
 */
#include "engine/sound/sound_source.h"

#include "engine/core/loop.h"
#include "engine/sound/speakers.h"

namespace engine {

REGISTER_COMPONENT(SoundSource);

void SoundSource::OnActivated() {
  if (playOnShow) Play();
}

void SoundSource::Start(Playing playing) {
  if (!playing.sound || !IsActive()) return;
  // Takes up the time passed so far, which would otherwise be added to the new sound too.
  Follow();
  _playing.push_back(std::move(playing));
}

void SoundSource::Play() {
  std::erase_if(_playing, [](auto& playing) {
    if (playing.own && playing.voice) playing.voice->Stop();
    return playing.own;
  });
  Start({.sound = clip.Shared(), .own = true, .loop = loop});
}

void SoundSource::PlayOneShot(std::shared_ptr<SoundClip> sound) { Start({.sound = std::move(sound)}); }

void SoundSource::Stop() {
  for (auto& playing : std::exchange(_playing, {}))
    if (playing.voice) playing.voice->Stop();
}

bool SoundSource::IsPlaying() {
  Follow();
  return !_playing.empty();
}

float SoundSource::PlaybackTime() {
  Follow();
  return _playing.empty() ? 0 : static_cast<float>(_playing.back().time);
}

void SoundSource::Follow() {
  auto now = Time::NowNanoseconds(Clock::Unscaled);
  double passed = static_cast<double>(now - std::exchange(_clockTime, now)) * 1e-9 * std::max(0.0f, pitch);
  std::erase_if(_playing, [&](auto& playing) {
    double length = playing.sound->Length();
    playing.time += passed;
    // What is heard ends by itself.
    if (playing.time < length) return false;
    // A loop without length ends here, as fmod by 0 gives no number; 2.5 s into a loop of 2 s
    // becomes 0.5 s.
    if (!playing.loop || length <= 0) return true;
    playing.time = std::fmod(playing.time, length);
    return false;
  });
}

void SoundSource::OnLateFrame() {
  Follow();
  if (!Speakers::IsOpen()) return;
  for (auto& playing : _playing) {
    Voice::Look look{.volume = volume * output.Of(SoundEffectKind::Volume),
                     .pitch = std::max(0.0f, pitch),
                     .tone = output.Of(SoundEffectKind::Tone)};
    if (playing.voice) {
      playing.voice->Set(look);
      continue;
    }
    playing.voice = std::make_shared<Voice>(playing.sound->Data(), playing.time, playing.loop, look);
    Speakers::Play(playing.voice);
  }
}

}  // namespace engine
