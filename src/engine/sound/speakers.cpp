#include "engine/sound/speakers.h"

#include <future>
#include <mutex>
#include <thread>

#include <SDL.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/io/device.h"

namespace engine {
namespace {

constexpr int outputRate = 44100;
std::atomic<SDL_AudioDeviceID> device = 0;
std::atomic<unsigned> secondsUnasked = 0;  // for sound
Subscription returning;
std::atomic<bool> isResting = false;
std::mutex voicesLock;

std::vector<std::shared_ptr<Voice>>& Voices() {
  static auto* voices = new std::vector<std::shared_ptr<Voice>>();
  return *voices;
}

void FillBuffer(void*, Uint8* bytes, int byteCount) {
  secondsUnasked = 0;
  std::span pairs(reinterpret_cast<float*>(bytes), static_cast<size_t>(byteCount) / sizeof(float));
  std::ranges::fill(pairs, 0.0f);
  if (!isResting) {
    std::lock_guard lock(voicesLock);
    std::erase_if(Voices(), [&](auto& voice) { return !voice->AddTo(pairs, outputRate); });
  }
  for (float& value : pairs) value = std::clamp(value, -1.0f, 1.0f);
}

void OpenDevice() {
  SDL_AudioSpec format{
      .freq = outputRate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024, .callback = &FillBuffer};
  // Without allowed changes: what the device wants instead is made of this.
  device = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
  if (device) SDL_PauseAudioDevice(device, 0);
}

// A sound server that starts again, as after an update, has forgotten its programs. Only its driver is asked:
// another might take the sound card from it.
void ReturnToServer() {
  static const std::string driver = SDL_GetCurrentAudioDriver();
  static std::atomic<bool> isTrying = false;
  if (isTrying) return;
  unsigned seconds = ++secondsUnasked;
  // Not every driver tells that its server has gone.
  if (device && SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_STOPPED && seconds < 4) return;
  // Ever more seldom, since each try in vain may cost a thread and open files.
  if (!std::has_single_bit(seconds)) return;
  device = 0;
  isTrying = true;
  // A server that is still starting may answer late, and no frame waits for it.
  std::thread([name = driver] {
    if (SDL_AudioInit(name.c_str()) == 0) OpenDevice();
    isTrying = false;
  }).detach();
}

}  // namespace

bool Speakers::Open() {
  if (device) return true;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) OpenDevice();
  if (!device) {
    LogWarning("no sound device: {}", SDL_GetError());
    return false;
  }
  // Nothing is heard of a game in the background, and each sound goes on where it was.
  static auto resting = Device::Pauses().Subscribe([](bool isPaused) { isResting = isPaused; });
  returning = Interval(1, Clock::Unscaled).Subscribe(ReturnToServer);
  return true;
}

void Speakers::Close() {
  returning.Dispose();
  if (!device) return;
  // A sound card or server that stands still must not keep the program from ending.
  std::packaged_task<void()> closing([id = device.exchange(0)] {
    SDL_CloseAudioDevice(id);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  });
  auto closed = closing.get_future();
  std::thread(std::move(closing)).detach();
  closed.wait_for(std::chrono::seconds(1));
  std::lock_guard lock(voicesLock);
  Voices().clear();
}

bool Speakers::IsOpen() { return device != 0; }

void Speakers::Play(std::shared_ptr<Voice> voice) {
  if (!device) return;
  std::lock_guard lock(voicesLock);
  Voices().push_back(std::move(voice));
}

Voice::Voice(std::shared_ptr<const SoundData> data, double startSeconds, bool loop, Look look)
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

float Voice::ReadAt(const SoundData::Part& sound, double position, int side) const {
  auto count = static_cast<double>(sound.Count());
  if (_loop && sound.isWhole) {
    position = std::fmod(position, count);
    if (position < 0) position += count;
  }
  if (position < 0 || position >= count) return 0;
  auto first = static_cast<size_t>(position);
  size_t second = first + 1 < sound.Count() ? first + 1 : _loop ? 0 : first;
  auto channels = static_cast<size_t>(sound.channels);
  size_t channel = std::min(static_cast<size_t>(side), channels - 1);
  float between = static_cast<float>(position - static_cast<double>(first));
  float a = sound.values[first * channels + channel], b = sound.values[second * channels + channel];
  return (a + (b - a) * between) / 32768;
}

bool Voice::AddTo(std::span<float> pairs, int rate) {
  auto sound = _data->Read();
  auto count = static_cast<double>(sound.Count());
  if (count == 0) return !sound.isWhole && !_stopped;
  if (_position < 0) _position = _startSeconds * sound.rate;

  float wanted = _stopped ? 0 : _volume.load();
  double step = static_cast<double>(_pitch) * sound.rate / rate;
  double shift = step * (_tone - 1.0);
  // Another tone at the same speed: short overlapping pieces, each played faster or slower.
  int grainLength = rate / 20;
  for (size_t i = 0; i + 1 < pairs.size(); i += 2) {
    if (!sound.isWhole && _position + 1 >= count) return !_stopped;  // the rest is still to come
    _loudness += (wanted - _loudness) * 0.005f;
    for (int side = 0; side < 2; ++side) {
      float value = 0;
      if (shift == 0) {
        value = ReadAt(sound, _position, side);
      } else {
        for (int age : {_grain, (_grain + grainLength / 2) % grainLength}) {
          float weight = 1 - std::abs(2.0f * static_cast<float>(age) / static_cast<float>(grainLength) - 1);
          value += weight * ReadAt(sound, _position + shift * age, side);
        }
      }
      pairs[i + static_cast<size_t>(side)] += value * _loudness;
    }
    _grain = (_grain + 1) % grainLength;
    _position += step;
    if (_position < count || !sound.isWhole) continue;
    if (!_loop) return false;
    _position = std::fmod(_position, count);
  }
  return !_stopped || _loudness > 0.001f;
}

}  // namespace engine
