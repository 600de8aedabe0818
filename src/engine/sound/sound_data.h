#pragma once

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

struct SoundSamples {
  int rate = 44100;
  int channels = 1;
  std::vector<int16_t> values;  // of all channels in turn
  size_t Count() const { return values.size() / static_cast<size_t>(channels); }
};

// The samples of a clip. One thread writes them while others hear those that are there already.
class SoundData {
 public:
  // What is there now. More values follow in the same place until it is whole.
  struct Part {
    int rate = 0, channels = 1;
    std::span<const int16_t> values;
    bool isWhole = false;
    size_t Count() const { return values.size() / static_cast<size_t>(channels); }
  };
  Part Read() const {
    bool isWhole = _isWhole;  // asked first, as more may come meanwhile
    size_t count = _count;
    if (count == 0) return {.isWhole = isWhole};
    return {_samples.rate, _samples.channels, {_samples.values.data(), count}, isWhole};
  }

  // For who writes: either all at once, or piece by piece and then the end.
  void Set(SoundSamples samples) {
    _samples = std::move(samples);
    _count = _samples.values.size();
    _isWhole = true;
  }
  void Begin(int rate, int channels, size_t room) {
    _samples = {.rate = rate, .channels = channels};
    _samples.values.reserve(room);  // they must stay in place
  }
  // What has no room is left out. False where no more is wanted.
  bool Add(std::span<const int16_t> values) {
    auto& all = _samples.values;
    auto fitting = values.first(std::min(values.size(), all.capacity() - all.size()));
    all.insert(all.end(), fitting.begin(), fitting.end());
    _count = all.size();
    return _isWanted && all.size() < all.capacity();
  }
  void End() { _isWhole = true; }
  // With silence, to the length that it was begun with.
  void FillUp() {
    _samples.values.resize(_samples.values.capacity());
    _count = _samples.values.size();
    _isWhole = true;
  }

  // Nobody hears them any more.
  void Drop() { _isWanted = false; }

 private:
  SoundSamples _samples;
  std::atomic<size_t> _count = 0;
  std::atomic<bool> _isWhole = false, _isWanted = true;
};

}  // namespace engine
