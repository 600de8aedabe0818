#include "engine/sound/sound_clip.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/core/log.h"
#include "engine/core/ordered_map.h"
#include "engine/reflect/json.h"
#include "engine/sound/speakers.h"

namespace engine {
namespace {

const bool soundClipRegistered = [] {
  for (auto* extension : {".ogg", ".wav", ".mp3"})
    RegisterAssetDecoder(AssetKind::Sound, extension,
                         [](std::string_view bytes, auto&) { return SoundClip::Decode(bytes); });
  return true;
}();

SDL_RWops* Open(const std::string& bytes) {
  return SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
}

SoundSamples DecodeSamples(const std::string& bytes) {
  std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)> chunk(Mix_LoadWAV_RW(Open(bytes), 1), &Mix_FreeChunk);
  if (!chunk) return {};
  auto* values = reinterpret_cast<const int16_t*>(chunk->abuf);
  return {.channels = 2, .values = {values, values + chunk->alen / sizeof(int16_t)}};
}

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

std::shared_ptr<SoundClip> SoundClip::Decode(std::string_view bytes) {
  Speakers::PrepareDecoders();
  auto content = std::make_shared<const std::string>(bytes);
  std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)> music(Mix_LoadMUS_RW(Open(*content), 1),
                                                             &Mix_FreeMusic);
  if (!music) throw std::runtime_error(Mix_GetError());
  auto length = static_cast<float>(std::max(0.0, Mix_MusicDuration(music.get())));
  return std::make_shared<SoundClip>(length, [content] { return DecodeSamples(*content); });
}

std::shared_ptr<SoundClip> SoundClip::StandIn(const std::string& path) {
  auto list = LoadAsset<TextAsset>("Sound/StandIns");
  if (!list) return nullptr;
  static auto& tunes = *new std::optional<StandInTunes>();
  if (!tunes || !tunes->IsOf(list)) tunes.emplace(list);
  auto* tune = tunes->For(path);
  if (!tune) return nullptr;
  // A short one is made once, and all its copies share the samples.
  constexpr float longestKept = 5;  // seconds
  if (Speakers::IsOpen() && tune->Length() <= longestKept) tune->Data();
  auto named = std::make_shared<SoundClip>(*tune);
  named->SetPath(path);
  return named;
}

SoundData SoundClip::Data() {
  if (!_data.valid()) _data = std::async(std::launch::async, _decode).share();
  return _data;
}

}  // namespace engine
