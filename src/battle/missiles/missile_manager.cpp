/*
 * Keeps account of the missiles in flight, from their making to their return to the pool. A
 * request gets one from the factory, initializes it, applies the speed and obstacle rules, then
 * lists it and gives it a light if the map has fog. When a missile ends, its event takes it off
 * the list and hands it back to the factory. The clearing methods force that end for all or for
 * one side.
 */
#include "battle/missiles/missile_manager.h"

#include "battle/characters/go_character_hero.h"
#include "battle/missiles/missile_factory.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "data/run/data_stage_map.h"

namespace Korvane {

MissileManager::MissileManager(std::shared_ptr<BattlePrefabCache> prefabCache)
    : _factory(std::make_unique<MissileFactory>(std::move(prefabCache))) {}
MissileManager::~MissileManager() = default;

Task<> MissileManager::InitializeAsync() {
  auto box = co_await BattlePrefabCache::Load("Prefabs/ForwardOnlyCheckBox");
  if (box) ForwardOnlyBoxPool = ObjectPool::Create(box->Original());
}

Task<> MissileManager::PreloadAsync(std::vector<DataMissileScript::DataEntity> missiles) {
  // Only the entries passed in are followed, not those appended here, so a script that names
  // itself can't make the loop endless. Access is by index, because the insertion can move the
  // vector's storage.
  for (size_t i = 0, given = missiles.size(); i < given; ++i) {
    auto missile = missiles[i].DataMissile;
    if (!missile) continue;
    for (std::string_view script : {std::string_view(missile->Master->DestroyMissileScript),
                                    std::string_view(missile->MoveMissileScript),
                                    std::string_view(missile->Master->PenetrateMissileScript)}) {
      if (script.empty()) continue;
      auto entries = DataMissileScript(script).Scripts;
      missiles.insert(missiles.end(), entries.begin(), entries.end());
    }
  }
  if (ForwardOnlyBoxPool) co_await ForwardOnlyBoxPool->PreloadAsync(1, 1);
  MissileFactory::PathCounts paths;
  for (auto& entry : missiles)
    if (entry.DataMissile)
      paths.emplace_back(entry.DataMissile->GetPrefabPath(), entry.ScriptMaster->MissilePerShot);
  co_await _factory->PreLoadAsync(std::move(paths));
}

Task<Ptr<GoMissileBase>> MissileManager::GetAsync(E_Team myTeam, Shared<DataMissile> data,
                                                  std::shared_ptr<DamageParameter> damageParameter,
                                                  std::shared_ptr<MissileShooter> shooter,
                                                  std::optional<glm::vec3> targetPos, int inheritCount) {
  auto missile = co_await _factory->GetAsync(data);
  if (!missile) co_return nullptr;
  // Has to come before the speed and obstacle settings, which build on an initialized missile.
  missile->Initialize(shared_from_this(), myTeam, data, damageParameter, shooter, targetPos, inheritCount);
  if (int modifier = _speedModifiers[static_cast<size_t>(myTeam)]) missile->AddSpeed(modifier);
  auto* hero = shooter && shooter->Parent() ? shooter->Parent()->Get<GoCharacterHero>() : nullptr;
  if (hero && hero->ShootsOverObstacles()) missile->SetIgnoreObstacles();
  _fieldMissiles.push_back(missile);
  AttachLight(*missile);
  co_return missile;
}

void MissileManager::AttachLight(GoMissileBase& missile) {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->DataMap || !battle->DataMap->IsFogEnable() || !battle->LightFogPool) return;
  Ptr light(battle->LightFogPool->Rent());
  light->SetParent(&missile.Host());
  light->SetLocalScale(2);
  light->SetLocalPosition({0, 0, 0});
  // The light stays with the missile but is switched on only by the shot. This subscription is
  // disposed when the missile ends, so a later shot of the reused missile can't switch on a light
  // that went back to its pool.
  auto shown = missile.OnShootEvent.Subscribe([light] { light->SetActive(true); });
  missile.OnDestroyEvent.Subscribe([light, shown, pool = battle->LightFogPool]() mutable {
    shown.Dispose();
    if (!light) return;
    light->SetParent(nullptr);
    pool->Return(*light);
  });
}

void MissileManager::OnDestroyMissileEvent(GoMissileBase& missile) {
  // Only a missile still on the list is returned, so a second call for the same one doesn't put it
  // into the pool twice.
  if (std::erase(_fieldMissiles, &missile) > 0) _factory->Return(missile);
}

void MissileManager::ClearFieldMissile() {
  // Goes through a copy, since the end of a missile can come back through OnDestroyMissileEvent
  // and change the list.
  for (auto& missile : std::vector(_fieldMissiles))
    if (missile) missile->ForceDestroy(true);
  // Drops the entries whose object is gone and for which no event came.
  std::erase(_fieldMissiles, nullptr);
  if (ForwardOnlyBoxPool) ForwardOnlyBoxPool->Clear();
}

void MissileManager::ClearFieldMissileByTeam(E_Team targetTeam) {
  for (auto& missile : std::vector(_fieldMissiles))
    if (missile && missile->MyTeam == targetTeam) missile->ForceDestroy(true);
}

void MissileManager::Clear() {
  ClearFieldMissile();
  _factory->Clear();
}

void MissileManager::SetGlobalSpeedModifier(E_Team team, int speedModifierRate) {
  // The team's number is the index, so it must stay within the three places of the array.
  _speedModifiers[static_cast<size_t>(team)] = speedModifierRate;
}

}  // namespace Korvane
