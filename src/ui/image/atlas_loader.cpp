/*
 * Fetches sprite atlases at run time and hands on what they hold. While an AtlasLoader is active,
 * SceneManager's check for loaded atlases reads its list of requests in progress and fails until
 * that list is empty. AssetBundleImageLoader loads by itself, past that list, so the check doesn't
 * wait for it.
 */
#include "ui/image/atlas_loader.h"

#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {

REGISTER_COMPONENT(AtlasLoader);
REGISTER_COMPONENT(AssetBundleImageLoader);

void AtlasLoader::OnActivated() {
  // A loader that is gone counts as having nothing to wait for.
  SceneManager::AreAtlasesLoaded = [self = Ptr(*this)] { return !self || self->AtlasList.empty(); };
}

void AtlasLoader::OnDeactivated() {
  SceneManager::AreAtlasesLoaded = [] { return true; };
}

Task<> AtlasLoader::LoadAsync(std::string tag, std::function<void(Shared<Atlas>)> callback) {
  AtlasList.push_back(tag);
  Shared<Atlas> atlas;
  try {
    atlas = co_await AssetServices::Loader->LoadAsync<Atlas>("SpriteAtlas/" + tag);
  } catch (const std::exception& error) {
    LogError("SpriteAtlas/{} : {}", tag, error.what());
  }
  // One entry goes per request, after a failed load too, so a tag asked for twice stays listed
  // until both are done.
  AtlasList.erase(std::ranges::find(AtlasList, tag));
  if (OnLoaded) OnLoaded();
  if (atlas) callback(atlas);
}

Task<> AssetBundleImageLoader::LoadAsync() {
  Ptr<Image> image = Get<Image>();
  if (_atlasName.empty() || !image || !image->sprite) co_return;
  auto name = ReplaceAll(std::string(image->sprite->Name()), "(Clone)", "");
  auto atlas = co_await AssetServices::Loader->LoadAsync<Atlas>("SpriteAtlas/" + _atlasName);
  auto sprite = atlas ? atlas->Find(Trim(name)) : nullptr;
  if (!sprite)
    LogError("no sprite {}, Atlas : SpriteAtlas/{}", name, _atlasName);
  else if (image)
    image->sprite = sprite;
}

}  // namespace Korvane
