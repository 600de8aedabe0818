#include "engine/sound/sound_clip.h"

#include <future>

#include "engine/core/ordered_map.h"
#include "engine/core/recently_used.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

const bool soundClipRegistered = [] {
  for (std::string extension : {".ogg", ".wav", ".mp3", ".flac"})
    RegisterAssetDecoder(AssetKind::Sound, extension, [extension](std::string bytes, auto&) {
      if (!SoundClip::DecodeFile) throw std::runtime_error("this program plays no files");
      return SoundClip::DecodeFile(std::move(bytes), extension);
    });
  return true;
}();

// Samples for as long as anybody listens. Who writes them doesn't count.
struct Heard {
  std::shared_ptr<SoundData> data;
  AssetRef clip;  // stays with them, so that its file isn't read again
  ~Heard() { data->Drop(); }
};

struct SoundMemory {
  std::vector<std::future<void>> writing;  // the program's end waits for them
  RecentlyUsed kept{100 << 20};            // goes before, so that what nobody hears any more ends at once

  // Each sound has a thread of its own, so that none waits for another.
  void Write(std::function<void()> work) {
    std::erase_if(writing, [](auto& each) {
      return each.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    });
    writing.push_back(
        std::async(std::launch::async, [work = std::move(work)]() mutable { std::exchange(work, {})(); }));
  }
  static SoundMemory& Instance() {
    static SoundMemory memory;
    return memory;
  }
};

bool Fits(std::string_view pattern, std::string_view name) {
  return pattern.ends_with('*') ? name.starts_with(pattern.substr(0, pattern.size() - 1)) : name == pattern;
}

// The list of stand-ins, and the tunes that were asked for so far.
class StandInTunes {
 public:
  explicit StandInTunes(std::shared_ptr<TextAsset> list)
      : _list(std::move(list)), _names(RecordIn<OrderedMap<std::string, std::string>>(*_list)) {}

  bool IsOf(const std::shared_ptr<TextAsset>& list) const { return list == _list; }

  SoundClip* For(const std::string& path) {
    for (auto& [pattern, name] : _names) {
      if (!Fits(pattern, path)) continue;
      auto& tune = _tunes[name];
      if (!tune) tune = LoadAsset<SoundClip>(name);
      return tune.get();
    }
    return nullptr;
  }

 private:
  std::shared_ptr<TextAsset> _list;
  OrderedMap<std::string, std::string> _names;  // by the pattern of paths
  std::map<std::string, std::shared_ptr<SoundClip>> _tunes;
};

}  // namespace

std::shared_ptr<SoundClip> SoundClip::StandIn(const std::string& path) {
  auto list = LoadAsset<TextAsset>("Sound/StandIns");
  if (!list) return nullptr;
  static auto& tunes = *new std::optional<StandInTunes>();
  if (!tunes || !tunes->IsOf(list)) tunes.emplace(list);
  auto* tune = tunes->For(path);
  if (!tune) return nullptr;
  auto named = std::make_shared<SoundClip>(*tune);
  named->SetPath(path);
  return named;
}

std::shared_ptr<SoundData> SoundClip::Data() {
  if (_given) return _given;
  auto& memory = SoundMemory::Instance();
  auto data = _data->lock();
  if (!data) {
    auto written = std::make_shared<SoundData>();
    memory.Write([written, write = _write] {
      try {
        write(*written);
      } catch (const std::exception&) {  // what is damaged ends early
      }
      written->End();
    });
    std::shared_ptr<Heard> heard(new Heard{written, weak_from_this().lock()});
    *_data = data = std::shared_ptr<SoundData>(heard, written.get());
  }
  constexpr float bytesPerSecond = 44100 * 2 * sizeof(int16_t);  // at most
  memory.kept.Use(data, _fileSize + static_cast<size_t>(_length * bytesPerSecond));
  return data;
}

SoundSamples SoundClip::Samples() const {
  SoundData made;
  if (!_given) _write(made);
  auto sound = (_given ? *_given : made).Read();
  return {sound.rate, sound.channels, {sound.values.begin(), sound.values.end()}};
}

RecentlyUsed& SoundClip::Kept() { return SoundMemory::Instance().kept; }

}  // namespace engine
