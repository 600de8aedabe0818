#pragma once

#include "common/pools/simple_pool.h"
#include "data/skills/data_missile_script.h"
#include "engine/templates/template.h"

namespace Korvane {

class BattlePrefabCache;
class DataCharacterEnemy;
class DataStageRoomBase;

// What is heavy to make goes on from room to room: characters, the borders of rooms, and what lies about.
class BattleAssetManager : public std::enable_shared_from_this<BattleAssetManager> {
 public:
  static BattleAssetManager& Instance();
  // Drops everything. Only tests do.
  static void Destroy();
  BattleAssetManager();
  ~BattleAssetManager();

  // Idle ones are made ready. Those that can't be had are left out.
  using PathCounts = std::vector<std::pair<std::string, int>>;
  Task<> PreloadCharactersAsync(PathCounts characters);
  Task<> PreloadEnemiesAsync(std::vector<Shared<DataCharacterEnemy>> enemies);
  Task<> PreloadMissilesAsync(std::vector<DataMissileScript::DataEntity> missiles);
  Task<> PreloadBackgroundAsync(std::string path);
  Task<> PreloadRoomResourceAsync(Shared<DataStageRoomBase> room);

  // Hidden; null, with an error, for a path that leads nowhere.
  Task<Ptr<Object>> GetCharacterAsync(std::string path);
  Task<Ptr<Object>> GetBackgroundAsync(std::string path);
  void ReturnCharacter(Object& instance);
  void ReturnBackground(Object& instance) { _backgroundPool.Return(instance); }

  Task<Shared<Template>> GetOrLoadAsync(std::string path);
  bool ContainsPrefab(const std::string& path) const;

  // Makes the pools of drops once.
  Task<> InitializeFieldDropsAsync();
  void ReturnFieldDrop(Object& drop);
  void ReturnFieldDrops();  // that still lie about
  Shared<ObjectPool> PoolSoul, PoolHeal, PoolObjective, PoolGold;

  // Destroys the idle enemies that no later room has.
  void ClearUnusedCharacters(const std::vector<std::string>& currentEnemyNames,
                             const std::vector<std::string>& remainingEnemyNames);
  // Between maps and at the end of a battle.
  void Clear();

 private:
  Task<> PreloadAsync(PathCounts list, SimplePool* pool);
  Task<Ptr<Object>> GetAsync(std::string path, SimplePool* pool);

  Ptr<Object> _root;
  std::shared_ptr<BattlePrefabCache> _prefabCache;
  SimplePool _characterPool{"CharacterPool"}, _backgroundPool{"BackgroundPool"};
};

}  // namespace Korvane
