/*
 * Plays sounds on sources kept in two pools, one for loops and one for the rest. Play takes an
 * idle source or adds one, then goes as a coroutine through delay, start, fades, repeats and a
 * timed end. Each start and each stop raises the sound's Use, and a Play that finds another number
 * after a wait leaves the source alone. So a stop needs no link to the coroutine it ends.
 */
#include "framework/presentation/sound/sound_player.h"

#include "engine/anim/tween.h"
#include "engine/core/loop.h"

namespace Tarsel {

REGISTER_COMPONENT(SoundPlayer);

std::shared_ptr<SoundPlayer::Sound> SoundPlayer::CreateSound() {
  auto& source = Host().Add<SoundSource>();
  source.volume = _volume;
  source.output = AudioMixer;
  auto sound = std::make_shared<Sound>();
  sound->Audio = source;
  return sound;
}

std::shared_ptr<SoundPlayer::Sound> SoundPlayer::Choose(bool isLoop) {
  auto& pool = PoolFor(isLoop);
  auto idle = std::ranges::find_if(pool, [](auto& sound) { return sound->IsIdle(); });
  if (idle != pool.end()) return *idle;
  auto sound = pool.emplace_back(CreateSound());
  // With a limit of 8, adding the eighth loop pushes out the first and leaves seven. Raising Use
  // ends a Play that still waits on the sound pushed out.
  if (isLoop && pool.size() >= MAX_SOURCE()) {
    auto oldest = pool.front();
    pool.erase(pool.begin());
    ++oldest->Use;
    if (oldest->Audio) oldest->Audio->DestroyNow();
  }
  return sound;
}

Task<> SoundPlayer::Play(std::shared_ptr<SoundClip> clip, SoundOptions options) {
  auto sound = Choose(options.isLoop);
  // The number marks this call as the present user. IsWaitPlay keeps the sound from counting as
  // idle during the delay, so no other Play picks it.
  int use = ++sound->Use;
  sound->IsWaitPlay = true;
  auto& source = *sound->Audio;
  // A fade left from the last use would go on changing the volume.
  Tween::KillAll(source);
  sound->VolumeScale = options.volumeScale;
  sound->Priority = options.priority;
  source.loop = options.isLoop;
  source.clip = clip;

  // From here on the source may have been stopped, used again or destroyed.
  auto isOurs = [sound, use] { return sound->Use == use && sound->Audio; };
  co_await Delay(options.delay);
  if (!isOurs()) co_return;
  // The check also keeps SetSpeed from dividing by zero.
  if (options.speed > 0) SetSpeed(source, options.speed);
  PlaySound(source, options.isLoop);
  sound->IsWaitPlay = false;

  float volume = Volume() * options.volumeScale;
  float fades = options.fadeIn + options.fadeOut;
  // Fades of 0.3 and 0.5 seconds need a clip longer than 0.85; any other plays without them. In a
  // clip of 2 seconds the fade-out begins at 1.5.
  if (!options.isLoop && options.playCount == 1 && fades > 0 && fades + 0.05f < clip->Length()) {
    source.volume = 0;
    Tween::To(source, &SoundSource::volume, volume, options.fadeIn);
    co_await Until([=, &source] {
      return !isOurs() || !source.IsPlaying() || clip->Length() - source.PlaybackTime() <= options.fadeOut;
    });
    if (!isOurs()) co_return;
    Tween::KillAll(source);
    // The clip may end before the fade does, which leaves the sound idle and free for another
    // Play, so the number is checked again before stopping.
    Tween::To(source, &SoundSource::volume, 0.0f, options.fadeOut).OnComplete([=] {
      if (isOurs()) StopSound(*sound);
    });
    co_return;
  }
  source.volume = volume;
  for (int i = 1; i < options.playCount && !options.isLoop; ++i) {
    co_await Until([=, &source] { return !isOurs() || !source.IsPlaying(); });
    if (!isOurs()) co_return;
    PlaySound(source, false);
  }
  if (options.isLoop && options.time > 0) {
    co_await Delay(options.time);
    if (isOurs()) StopSound(*sound);
  }
}

void SoundPlayer::PlaySound(SoundSource& source, bool isLoop) {
  if (isLoop)
    source.Play();
  else
    source.PlayOneShot(source.clip);
}

void SoundPlayer::StopSound(Sound& sound) {
  ++sound.Use;
  sound.IsWaitPlay = false;
  if (sound.Audio) sound.Audio->Stop();
}

void SoundPlayer::Stop() {
  for (auto* pool : {&_oneShotSoundList, &_loopSoundList})
    for (auto& sound : *pool) StopSound(*sound);
}

template <class Matches>
SoundPlayer::Sound* SoundPlayer::FindHolder(Matches matches) const {
  for (auto* pool : {&_loopSoundList, &_oneShotSoundList})
    for (auto& sound : *pool)
      if (matches(*sound)) return sound.get();
  return nullptr;
}

void SoundPlayer::Stop(const SoundClip& clip) {
  // IsIdle is false for a destroyed source too, hence the separate check of Audio before its clip
  // is read.
  if (auto* sound =
          FindHolder([&](auto& s) { return !s.IsIdle() && s.Audio && s.Audio->clip.Get() == &clip; }))
    StopSound(*sound);
}

void SoundPlayer::Stop(std::string_view name) {
  if (auto* sound = FindHolder([&](auto& s) { return s.Holds(name) && !s.IsIdle(); })) StopSound(*sound);
}

bool SoundPlayer::IsPlaying(std::string_view name) const {
  return FindHolder([&](auto& s) { return s.Holds(name) && s.Plays(); }) != nullptr;
}

float SoundPlayer::GetClipLength(std::string_view name) const {
  // A sound that has ended keeps its clip, so the length is still found.
  auto* sound = FindHolder([&](auto& s) { return s.Holds(name); });
  return sound ? sound->Audio->clip->Length() : 0;
}

std::vector<SoundSource*> SoundPlayer::GetAudioSources() const {
  std::vector<SoundSource*> sources;
  for (auto& sound : _loopSoundList)
    if (sound->Audio) sources.push_back(sound->Audio.Get());
  return sources;
}

void SoundPlayer::SetVolume(float volume) {
  _volume = std::clamp(volume, 0.0f, 1.0f);
  for (auto* pool : {&_oneShotSoundList, &_loopSoundList})
    for (auto& sound : *pool)
      if (sound->Audio) sound->Audio->volume = _volume * sound->VolumeScale;
}

void SoundPlayer::SetSpeed(SoundSource& source, float speed) {
  source.pitch = speed;
  // At speed 2 the mixer gets 0.5, which brings the raised tone down again.
  source.output.SetFloat("PitchShifter_Pitch", 1 / speed);
}

}  // namespace Tarsel
