#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/draw/texture.h"
#include "engine/sound/sound_data.h"

namespace engine {

struct VideoFrame {
  double time = 0;  // seconds
  int width = 0, height = 0;
  std::vector<Texture::Pixel> pixels;  // rows from the top
};

// Reads an .mp4 file, on whatever thread. Everything here throws std::runtime_error where the file is missing, cut off
// or damaged.
class VideoFile {
 public:
  // Goes through the whole file once, for its sound and to see that nothing is missing.
  explicit VideoFile(const std::string& path);
  ~VideoFile();

  double Length() const { return _length; }  // seconds
  // As long as the pictures. Null for a silent one.
  const std::shared_ptr<SoundData>& Sound() const { return _sound; }

  // Nothing after the last.
  std::optional<VideoFrame> NextFrame();
  void Rewind();

 private:
  struct Decoding;
  void ReadThrough();

  std::unique_ptr<Decoding> _decoding;
  int _width = 0, _height = 0;
  double _length = 0;
  std::shared_ptr<SoundData> _sound;
};

}  // namespace engine
