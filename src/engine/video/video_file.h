#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/draw/texture.h"
#include "engine/sound/sound_clip.h"

namespace engine {

// A video that is missing, cut off or damaged.
struct VideoError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct VideoFrame {
  double time = 0;                     // seconds
  std::vector<Texture::Pixel> pixels;  // rows from the top
};

// Reads an .mp4 file, on whatever thread. Everything here throws VideoError.
class VideoFile {
 public:
  // Goes through the whole file once, for its sound and to see that nothing is missing.
  explicit VideoFile(const std::string& path);
  ~VideoFile();

  int Width() const { return _width; }
  int Height() const { return _height; }
  double Length() const { return _length; }  // seconds
  // Without values for a silent one.
  const SoundSamples& Sound() const { return _sound; }

  // Nothing after the last.
  std::optional<VideoFrame> NextFrame();
  void Rewind();

 private:
  struct Decoding;
  void ReadThrough();

  std::unique_ptr<Decoding> _decoding;
  int _width = 0, _height = 0;
  double _length = 0;
  SoundSamples _sound{.channels = 2};
};

}  // namespace engine
