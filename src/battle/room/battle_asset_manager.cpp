/*
 * Lends out characters, missiles, backgrounds and drops from pools that outlive scene loads.
 * Prefabs come through a shared cache, from which the preloads fill a pool with idle copies and
 * the getters rent one. Whoever rents an object has to return it to the pool it came from.
 * Missiles share the character pool, while each kind of drop has a pool of its own, made by
 * InitializeFieldDropsAsync. Clear empties all of this but keeps the manager and its pools for the
 * next map.
 */
#include "battle/room/battle_asset_manager.h"

#include "battle/missiles/missile_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/battle_field_object.h"
#include "battle/stage/field_drop_manager.h"
#include "data/characters/data_character_enemy.h"
#include "data/run/data_stage_room_base.h"

namespace Korvane {

namespace {

constexpr int perFrame = 10;
std::shared_ptr<BattleAssetManager> instance;

}  // namespace

BattleAssetManager& BattleAssetManager::Instance() {
  if (!instance) instance = std::make_shared<BattleAssetManager>();
  return *instance;
}

// The destructor runs once the last shared owner lets go. The next call of Instance builds a new
// manager with empty pools.
void BattleAssetManager::Destroy() { instance = nullptr; }

BattleAssetManager::BattleAssetManager() : _root(Object::Create("BattleAssetManager")) {
  // The pools' roots are hung below this object, so they survive a scene change together with it.
  Scenes::KeepAcrossLoads(*_root);
  _prefabCache = BattlePrefabCache::Create(*_root);
  _characterPool.Root()->SetParent(_root.Get());
  _backgroundPool.Root()->SetParent(_root.Get());
}

BattleAssetManager::~BattleAssetManager() {
  if (_root) _root->Destroy();
}

// ── Characters and borders ──

Task<> BattleAssetManager::PreloadAsync(PathCounts list, SimplePool* pool) {
  // Loads one path after the other. A path without a prefab is passed over without an error,
  // unlike in GetAsync.
  for (auto& [path, count] : list)
    if (auto original = co_await GetOrLoadAsync(path))
      co_await pool->PreloadAsync(original->Original(), count, perFrame);
}

Task<> BattleAssetManager::PreloadCharactersAsync(PathCounts characters) {
  return PreloadAsync(std::move(characters), &_characterPool);
}

Task<> BattleAssetManager::PreloadEnemiesAsync(std::vector<Shared<DataCharacterEnemy>> enemies) {
  PathCounts characters;
  // A boss, a null entry and an ordinary enemy give two entries, with counts 1 and 6. Enemies with
  // the same prefab are not merged.
  for (auto& enemy : enemies)
    if (enemy) characters.emplace_back(enemy->GetPrefabPath(), enemy->Grade == E_EnemyGrade::Boss ? 1 : 6);
  return PreloadCharactersAsync(std::move(characters));
}

Task<> BattleAssetManager::PreloadMissilesAsync(std::vector<DataMissileScript::DataEntity> missiles) {
  PathCounts paths;
  // Readies as many copies as one shot fires. They go to the character pool, so GetCharacterAsync
  // is the way to rent them.
  for (auto& entry : missiles)
    if (entry.DataMissile)
      paths.emplace_back(entry.DataMissile->GetPrefabPath(), entry.ScriptMaster->MissilePerShot);
  return PreloadCharactersAsync(std::move(paths));
}

Task<> BattleAssetManager::PreloadBackgroundAsync(std::string path) {
  return PreloadAsync({{std::move(path), 1}}, &_backgroundPool);
}

Task<> BattleAssetManager::PreloadRoomResourceAsync(Shared<DataStageRoomBase> room) {
  // One background for each side of the room, loaded in turn.
  for (auto side : EnumValues<E_Direction4>()) co_await PreloadBackgroundAsync(room->GetStageAssetPath(side));
}

Task<Ptr<Object>> BattleAssetManager::GetAsync(std::string path, SimplePool* pool) {
  // The path is copied, not moved, because the error below still needs it.
  auto original = co_await GetOrLoadAsync(path);
  if (original) co_return pool->Rent(original->Original());
  LogError("Prefab not found : {}", path);
  co_return nullptr;
}

Task<Ptr<Object>> BattleAssetManager::GetCharacterAsync(std::string path) {
  return GetAsync(std::move(path), &_characterPool);
}
Task<Ptr<Object>> BattleAssetManager::GetBackgroundAsync(std::string path) {
  return GetAsync(std::move(path), &_backgroundPool);
}

void BattleAssetManager::ReturnCharacter(Object& character) {
  // Switches the body off before it goes idle; GetAsync does not switch it on again itself. Pooled
  // objects without such a component are returned as they are.
  if (auto* body = character.Get<BattleFieldObject>()) body->SetEnabled(false);
  _characterPool.Return(character);
}

Task<Shared<Template>> BattleAssetManager::GetOrLoadAsync(std::string path) {
  return _prefabCache->GetOrLoadAsync(std::move(path));
}

// Only looks into the cache and never starts a load.
bool BattleAssetManager::ContainsPrefab(const std::string& path) const {
  return _prefabCache->Datas().contains(path);
}

void BattleAssetManager::ClearUnusedCharacters(const std::vector<std::string>& currentEnemyNames,
                                               const std::vector<std::string>& remainingEnemyNames) {
  // With A, B in the current room and B, C still to come, only A is cleared.
  for (auto& name : currentEnemyNames)
    if (std::ranges::find(remainingEnemyNames, name) == remainingEnemyNames.end())
      _characterPool.ClearByTargetName(name);
}

void BattleAssetManager::Clear() {
  // The order matters: drops and missiles in the field go back first, then the pools are emptied,
  // and the prefabs they were copied from go last. The battle may already be gone, hence the null
  // checks.
  auto battle = BattleManager::Instance();
  if (battle && battle->FieldDrop) battle->FieldDrop->ForceReturnCachedDrops();
  if (battle && battle->MissileManager) battle->MissileManager->ClearFieldMissile();
  _characterPool.Clear();
  _backgroundPool.Clear();
  ReturnFieldDrops();  // those of an event are in nobody's list
  for (auto& pool : {PoolSoul, PoolHeal, PoolGold, PoolObjective})
    if (pool) pool->Clear();
  _prefabCache->ClearAll();
}

// ── Drops ──

Task<> BattleAssetManager::InitializeFieldDropsAsync() {
  using Pool = Shared<ObjectPool> BattleAssetManager::*;
  constexpr std::pair<Pool, const char*> pools[] = {
      {&BattleAssetManager::PoolSoul, "vfx_item_soul_01"},
      {&BattleAssetManager::PoolHeal, "vfx_item_heal_01"},
      {&BattleAssetManager::PoolObjective, "vfx_item_soul_02"},
      {&BattleAssetManager::PoolGold, "vfx_item_coin_01"},
  };
  for (auto& [pool, name] : pools) {
    // Pools that exist are kept, also after Clear, so calling this for every room is cheap.
    if (this->*pool) continue;
    auto original = co_await BattlePrefabCache::Load("Effect/Common/Ingame/" + std::string(name));
    // Checked again because another call may have made the pool during the load; replacing it
    // would lose track of the drops it has lent out.
    if (!(this->*pool)) this->*pool = ObjectPool::Create(original->Original(), _root.Get());
  }
}

void BattleAssetManager::ReturnFieldDrop(Object& drop) {
  // Each pool is asked in turn until one accepts the drop. A drop that none of them accepts is
  // left alone.
  for (auto& pool : {PoolSoul, PoolHeal, PoolGold, PoolObjective})
    if (pool && pool->Return(drop)) return;
}

void BattleAssetManager::ReturnFieldDrops() {
  for (auto& pool : {PoolSoul, PoolHeal, PoolGold, PoolObjective})
    if (pool)
      for (auto& drop : pool->InUse()) pool->Return(*drop);
}

}  // namespace Korvane
