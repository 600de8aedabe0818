#pragma once

#include <functional>

#include "engine/assets/asset.h"
#include "engine/sound/sound_data.h"

namespace engine {

class RecentlyUsed;

// A sound or a piece of music. Its samples are made on another thread when they are needed, and are heard from the
// first one on.
class SoundClip : public Asset, public std::enable_shared_from_this<SoundClip> {
 public:
  static constexpr AssetKind Kind = AssetKind::Sound;
  using Writer = std::function<void(SoundData&)>;

  // With the size of the file that it holds, in bytes.
  SoundClip(float length, Writer write, size_t fileSize = 0)
      : _length(length), _fileSize(fileSize), _write(std::move(write)) {}
  SoundClip(float length, std::function<SoundSamples()> make)
      : SoundClip(length, [make = std::move(make)](SoundData& data) { data.Set(make()); }) {}
  // Of samples that are there.
  SoundClip(float length, std::shared_ptr<SoundData> data) : _length(length), _given(std::move(data)) {}
  // Of a file's content. Set by engine/video/sound_file.cpp, so programs without films play no files.
  static inline std::shared_ptr<SoundClip> (*DecodeFile)(std::string bytes,
                                                         const std::string& extension) = nullptr;
  // For a sound that does not exist: the tune that "Sound/StandIns" gives for its path, or null.
  static std::shared_ptr<SoundClip> StandIn(const std::string& path);

  float Length() const { return _length; }  // seconds
  std::shared_ptr<SoundData> Data();
  // All of them, made here and now.
  SoundSamples Samples() const;
  // The samples that were heard last stay in memory, so that they needn't be made again.
  static RecentlyUsed& Kept();

 private:
  float _length;
  size_t _fileSize = 0;
  Writer _write;
  std::shared_ptr<SoundData> _given;
  std::shared_ptr<std::weak_ptr<SoundData>> _data =
      std::make_shared<std::weak_ptr<SoundData>>();  // of all copies
};

}  // namespace engine
