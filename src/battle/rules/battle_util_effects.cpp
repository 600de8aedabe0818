/*
 * Spawns pooled effects and swaps materials on visuals, mostly across asynchronous loads. Objects
 * can go while a load runs, so handles are looked at again after the wait. Adding and removing
 * effect materials meet in the coat that CreateEffectRenderer hangs on a visual: one fills it, the
 * other empties it, and the visual's own materials stay as they are.
 */
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/battle_util.h"
#include "common/pools/simple_pool.h"
#include "engine/draw/particle_system.h"
#include "engine/figures/figure.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

namespace {

// Shows nothing itself: its materials are laid over another.
class EffectCoat final : public WorldVisual {
  COMPONENT(EffectCoat, WorldVisual)
 public:
  void Draw(Painter&) override {}
};
REGISTER_COMPONENT(EffectCoat);

std::string BaseNameOf(const Material& material) {
  std::string name(material.Name());
  // Every occurrence goes, wherever it stands: "Stone_Battle (Instance)" becomes "Stone", so a
  // visual already in battle materials leads to the same path again.
  for (std::string_view ending : {" (Instance)", "_Battle"})
    for (auto at = name.find(ending); at != name.npos; at = name.find(ending)) name.erase(at, ending.size());
  return name;
}

EffectCoat& CreateEffectRenderer(WorldVisual& visual) {
  if (auto* coat = dynamic_cast<EffectCoat*>(visual.coat.Get())) return *coat;
  auto& object = Object::Create(visual.Host().Name() + "_Effect", &visual.Host());
  object.SetLayer(visual.Host().Layer());
  auto& coat = object.Add<EffectCoat>();
  visual.coat = coat;
  return coat;
}

}  // namespace

Task<Ptr<Object>> BattleUtil::CreateEffectAsync(std::string effectName, glm::vec3 pos, float autoDespawnTime,
                                                Ptr<Object> parent) {
  auto battle = BattleManager::Instance();
  if (effectName.empty() || !battle || !battle->PrefabCache) co_return nullptr;
  // Remembered before the wait, since an empty parent afterwards could mean that none was given or
  // that it has gone.
  bool hasParent = parent != nullptr;
  auto pool = battle->EffectPool;
  auto original = co_await battle->PrefabCache->GetOrLoadAsync("Effect/" + effectName);
  // Bodies go on to the next room, but nothing that is hung on them late.
  if (!original || !battle || battle->HasLeft() || (hasParent && !parent)) co_return nullptr;
  auto* effect = pool->Rent(original->Original());
  if (!effect) co_return nullptr;
  if (parent) effect->SetParent(parent.Get());
  // Placed after the parent is set, so that hanging it there can't shift it, and before it is
  // activated, so that it doesn't start at its former place.
  effect->SetPosition(pos);
  effect->SetActive(true);
  if (autoDespawnTime != 0)
    pool->ReturnDelay(*effect, std::max(ParticleSystem::LongestDuration(*effect), autoDespawnTime));
  co_return effect;
}

Task<Ptr<Object>> BattleUtil::CreateEffectWithDirectionAsync(std::string effectName, glm::vec3 pos,
                                                             glm::vec3 direction, float autoDespawnTime) {
  auto effect = co_await CreateEffectAsync(std::move(effectName), pos, autoDespawnTime);
  if (effect) effect->LookAt(pos + direction);
  co_return effect;
}

Task<> BattleUtil::SetBattleMaterialsAsync(Visuals visuals, std::string extension) {
  for (auto& visual : visuals) {
    // The visual and the size are checked on each round, because both may change while the
    // material loads; `worn` isn't touched after the wait for the same reason.
    for (size_t i = 0; visual && i < visual->materials.size(); ++i) {
      auto& worn = visual->materials[i];
      if (!worn) {
        LogError("SharedMaterial not available : {}", visual->Host().Name());
        continue;
      }
      auto path = "Materials/" + BaseNameOf(*worn) + "_" + extension;
      auto material = co_await AssetServices::Loader->LoadAsync<Material>(path);
      if (material && visual && i < visual->materials.size()) visual->materials[i] = material;
    }
  }
}

Task<> BattleUtil::AddEffectMaterialsAsync(Visuals visuals, std::string name) {
  auto material = co_await AssetServices::Loader->LoadAsync<Material>("Effect/_Material/" + name);
  if (!material) {
    LogWarning("Material not found in asset bundle: {}", name);
    co_return;
  }
  // The assignment replaces the whole list, so a coat carries the material added last: after "A"
  // and then "B", removing "A" leaves "B" on.
  for (auto& visual : visuals)
    if (dynamic_cast<Figure*>(visual.Get())) CreateEffectRenderer(*visual).materials = {material};
}

Task<> BattleUtil::RemoveEffectMaterialsAsync(Visuals visuals, std::string name) {
  for (auto& visual : visuals)
    if (visual && visual->coat)
      std::erase_if(visual->coat->materials,
                    [&](auto& material) { return !material || material->Name() == name; });
  return Task<>::FromResult();
}

}  // namespace Korvane
