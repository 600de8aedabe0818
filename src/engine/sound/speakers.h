#pragma once

#include <atomic>
#include <memory>
#include <span>

#include "engine/sound/sound_clip.h"

namespace engine {

// One playing of a clip, as it is heard. The thread that fills the device's buffer reads it.
class Voice {
 public:
  struct Look {
    float volume = 1;
    float pitch = 1;
    float tone = 1;  // changes the pitch without the speed
  };
  Voice(std::shared_ptr<const SoundData> data, double startSeconds, bool loop, Look look);

  void Set(Look look);
  void Stop() { _stopped = true; }
  // Adds what comes next, left and right in turn, at so many pairs a second. False when it is over.
  bool AddTo(std::span<float> pairs, int rate);

 private:
  float ReadAt(const SoundData::Part& sound, double position, int side) const;

  std::shared_ptr<const SoundData> _data;
  std::atomic<float> _volume, _pitch, _tone;
  std::atomic<bool> _stopped = false;
  double _startSeconds;
  double _position = -1;  // in samples, once they are there
  bool _loop;
  float _loudness;  // follows the volume without a click
  int _grain = 0;
};

// The sound device. While it is closed, sounds run silently.
class Speakers {
 public:
  // False where there is no device.
  static bool Open();
  static void Close();
  static bool IsOpen();
  static void Play(std::shared_ptr<Voice> voice);
};

}  // namespace engine
