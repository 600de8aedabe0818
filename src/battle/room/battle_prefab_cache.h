#pragma once

#include "engine/templates/template.h"
#include "framework/data/assets/cache.h"

namespace Korvane {

// The templates that a battle has needed so far.
//
//   auto original = co_await battle->PrefabCache->NeedAsync("Prefabs/GoPortal");
//   auto& portal = Instantiate(*original);
class BattlePrefabCache final : public Cache<Template> {
 public:
  // For what can't do without it: throws MissingObject, with its name, where there is none.
  Task<Shared<Template>> NeedAsync(std::string name);
  // Of the application, without keeping it. Null for a miss.
  static Task<Shared<Template>> Load(std::string name);
  // Forgets them when that object is destroyed.
  static std::shared_ptr<BattlePrefabCache> Create(Object& root);

 private:
  Task<Shared<Template>> LoadAsync(std::string name) override;
};

}  // namespace Korvane
