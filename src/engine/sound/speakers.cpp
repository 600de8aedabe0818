#include "engine/sound/speakers.h"

#include <mutex>

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/core/log.h"
#include "engine/io/device.h"

namespace engine {
namespace {

constexpr int outputRate = 44100;
std::atomic<bool> isOpen = false, isResting = false;
bool isPrepared = false;
std::mutex voicesLock;

std::vector<std::shared_ptr<Voice>>& Voices() {
  static auto* voices = new std::vector<std::shared_ptr<Voice>>();
  return *voices;
}

void FillBuffer(void*, Uint8* bytes, int byteCount) {
  static std::vector<float> sum;
  auto* out = reinterpret_cast<int16_t*>(bytes);
  auto count = static_cast<size_t>(byteCount) / sizeof(int16_t);
  sum.assign(count, 0);
  if (!isResting) {
    std::lock_guard lock(voicesLock);
    std::erase_if(Voices(), [](auto& voice) { return !voice->AddTo(sum, outputRate); });
  }
  for (size_t i = 0; i < count; ++i)
    out[i] = static_cast<int16_t>(std::clamp(sum[i], -1.0f, 1.0f) * INT16_MAX);
}

bool OpenMixer(const char* driver) {
  SDL_SetHint(SDL_HINT_AUDIODRIVER, driver);
  return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(outputRate, AUDIO_S16SYS, 2, 1024) == 0;
}

}  // namespace

bool Speakers::Open() {
  if (isOpen) return true;
  if (isPrepared) Close();
  if (!OpenMixer(nullptr)) {
    LogWarning("no sound device: {}", SDL_GetError());
    return false;
  }
  Mix_HookMusic(&FillBuffer, nullptr);
  // Nothing is heard of a game in the background, and each sound goes on where it was.
  static auto resting = Device::Pauses().Subscribe([](bool isPaused) { isResting = isPaused; });
  isPrepared = isOpen = true;
  return true;
}

void Speakers::Close() {
  if (!isPrepared) return;
  isPrepared = isOpen = false;
  Mix_HookMusic(nullptr, nullptr);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  std::lock_guard lock(voicesLock);
  Voices().clear();
}

bool Speakers::IsOpen() { return isOpen; }

void Speakers::PrepareDecoders() {
  if (!isPrepared) isPrepared = OpenMixer("dummy");
}

void Speakers::Play(std::shared_ptr<Voice> voice) {
  if (!isOpen) return;
  std::lock_guard lock(voicesLock);
  Voices().push_back(std::move(voice));
}

Voice::Voice(SoundData data, double startSeconds, bool loop, Look look)
    : _data(std::move(data)),
      _volume(look.volume),
      _pitch(look.pitch),
      _tone(look.tone),
      _startSeconds(startSeconds),
      _loop(loop),
      _loudness(look.volume) {}

void Voice::Set(Look look) {
  _volume = look.volume;
  _pitch = look.pitch;
  _tone = look.tone;
}

float Voice::ReadAt(const SoundSamples& samples, double position, int side) const {
  auto count = static_cast<double>(samples.Count());
  if (_loop) {
    position = std::fmod(position, count);
    if (position < 0) position += count;
  }
  if (position < 0 || position >= count) return 0;
  auto first = static_cast<size_t>(position);
  size_t second = first + 1 < samples.Count() ? first + 1 : _loop ? 0 : first;
  auto channels = static_cast<size_t>(samples.channels);
  size_t channel = std::min(static_cast<size_t>(side), channels - 1);
  float between = static_cast<float>(position - static_cast<double>(first));
  float a = samples.values[first * channels + channel], b = samples.values[second * channels + channel];
  return (a + (b - a) * between) / 32768;
}

bool Voice::AddTo(std::span<float> pairs, int rate) {
  if (_data.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return !_stopped;
  auto& samples = _data.get();
  auto count = static_cast<double>(samples.Count());
  if (count == 0) return false;
  if (_position < 0) _position = _startSeconds * samples.rate;

  float wanted = _stopped ? 0 : _volume.load();
  double step = static_cast<double>(_pitch) * samples.rate / rate;
  double shift = step * (_tone - 1.0);
  // Another tone at the same speed: short overlapping pieces, each played faster or slower.
  int grainLength = rate / 20;
  for (size_t i = 0; i + 1 < pairs.size(); i += 2) {
    _loudness += (wanted - _loudness) * 0.005f;
    for (int side = 0; side < 2; ++side) {
      float value = 0;
      if (shift == 0) {
        value = ReadAt(samples, _position, side);
      } else {
        for (int age : {_grain, (_grain + grainLength / 2) % grainLength}) {
          float weight = 1 - std::abs(2.0f * static_cast<float>(age) / static_cast<float>(grainLength) - 1);
          value += weight * ReadAt(samples, _position + shift * age, side);
        }
      }
      pairs[i + static_cast<size_t>(side)] += value * _loudness;
    }
    _grain = (_grain + 1) % grainLength;
    _position += step;
    if (_position < count) continue;
    if (!_loop) return false;
    _position = std::fmod(_position, count);
  }
  return !_stopped || _loudness > 0.001f;
}

}  // namespace engine
