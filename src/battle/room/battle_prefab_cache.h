#pragma once

#include "engine/templates/template.h"
#include "framework/data/assets/cache.h"

namespace Korvane {

// The templates that a battle has needed so far.
//
//   auto original = co_await battle->PrefabCache->GetOrLoadAsync("Prefabs/OverlapAttackMarker");
//   auto& marker = Instantiate(*original);
class BattlePrefabCache final : public Cache<Template> {
 public:
  // Of the application, without keeping it. Null for a miss.
  static Task<std::shared_ptr<Template>> Load(std::string name);
  // Forgets them when that object is destroyed.
  static std::shared_ptr<BattlePrefabCache> Create(Object& root);

 private:
  Task<std::shared_ptr<Template>> LoadAsync(std::string name) override;
};

}  // namespace Korvane
