/*
 * Loads battle templates by name through the application's loader and ties a cache of them to the
 * life of a scene object.
 */
#include "battle/room/battle_prefab_cache.h"

#include "framework/data/assets/asset_services.h"

namespace Korvane {

std::shared_ptr<BattlePrefabCache> BattlePrefabCache::Create(Object& root) {
  auto cache = std::make_shared<BattlePrefabCache>();
  // Holds the cache weakly, so the subscription doesn't keep it alive after its last owner lets
  // go.
  root.Destroyed().Subscribe([weak = std::weak_ptr(cache)] {
    if (auto alive = weak.lock()) alive->ClearAll();
  });
  return cache;
}

Task<Shared<Template>> BattlePrefabCache::NeedAsync(std::string name) {
  auto original = co_await GetOrLoadAsync(name);
  if (!original) throw MissingObject("Prefab not found : " + name);
  co_return original;
}

Task<Shared<Template>> BattlePrefabCache::LoadAsync(std::string name) { return Load(std::move(name)); }

Task<Shared<Template>> BattlePrefabCache::Load(std::string name) {
  return AssetServices::Loader->LoadAsync<Template>(std::move(name));
}

}  // namespace Korvane
