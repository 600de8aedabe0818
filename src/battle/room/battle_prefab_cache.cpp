#include "battle/room/battle_prefab_cache.h"

#include "framework/data/assets/asset_services.h"

namespace Korvane {

std::shared_ptr<BattlePrefabCache> BattlePrefabCache::Create(Object& root) {
  auto cache = std::make_shared<BattlePrefabCache>();
  root.Destroyed().Subscribe([weak = std::weak_ptr(cache)] {
    if (auto alive = weak.lock()) alive->ClearAll();
  });
  return cache;
}

Task<std::shared_ptr<Template>> BattlePrefabCache::LoadAsync(std::string name) {
  return Load(std::move(name));
}

Task<std::shared_ptr<Template>> BattlePrefabCache::Load(std::string name) {
  return AssetServices::Loader->LoadAsync<Template>(std::move(name));
}

}  // namespace Korvane
