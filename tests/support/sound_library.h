#pragma once

#include "core/sound/sound_manager.h"
#include "engine/core/loop.h"
#include "engine_test.h"

namespace Korvane {

// Silent sounds by their paths, which may take a while to load.
class SoundLibrary : public IAssetLoader {
 public:
  using IAssetLoader::LoadAsync;
  Task<AssetRef> LoadAsync(std::string path, AssetKind) override {
    if (loadTime > 0) co_await Delay(loadTime);
    auto found = lengths.find(path);
    if (found == lengths.end()) co_return nullptr;
    auto clip = std::make_shared<SoundClip>(found->second, [] { return SoundSamples(); });
    clip->SetPath(path);
    co_return clip;
  }
  std::map<std::string, float> lengths;  // seconds
  float loadTime = 0;
};

// The sound manager with sounds of this test.
class SoundTest : public EngineTest {
 protected:
  SoundTest() {
    Time::SetRealClock([] { return Time::Now(Clock::Unscaled); });
    sounds = {};
    sounds.Initialize(library);
  }
  ~SoundTest() override { Time::SetRealClock(nullptr); }

  // The names of what is heard now.
  static std::vector<std::string> Heard() {
    std::vector<std::string> names;
    for (auto* source : Object::FindAnywhere("SoundManager")->GetAll<SoundSource>())
      if (source->IsPlaying()) names.emplace_back(source->clip->Name());
    return names;
  }

  std::shared_ptr<SoundLibrary> library = std::make_shared<SoundLibrary>();
  SoundManager& sounds = SoundManager::Instance();
};

}  // namespace Korvane
