#pragma once

#include "engine/draw/sprite.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// Loads atlases for whoever needs one that isn't there yet. The lobby and the first battle wait until all have
// come.
class AtlasLoader : public Component {
  COMPONENT(AtlasLoader, Component)
 public:
  std::vector<std::string> AtlasList;  // those in progress; one may be asked for several times
  std::function<void()> OnLoaded;

  // `callback` isn't called where there is no such atlas.
  void RequestAtlas(std::string tag, std::function<void(Shared<Atlas>)> callback) {
    LoadAsync(std::move(tag), std::move(callback)).Forget();
  }

 protected:
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  Task<> LoadAsync(std::string tag, std::function<void(Shared<Atlas>)> callback);
};

// Replaces the picture of the image beside it by the one of the same name in an atlas that is downloaded.
class AssetBundleImageLoader : public Component {
  COMPONENT(AssetBundleImageLoader, Component)
  SETTINGS((std::string, _atlasName))
 protected:
  void OnCreated() override { LoadAsync().Forget(); }

 private:
  Task<> LoadAsync();
};

}  // namespace Korvane
