#pragma once

#include "data/characters/data_character_enemy.h"
#include "data/run/room_master.h"

namespace Korvane {

// One wave of a battle room, which hands out its enemies in batches.
class WaveEntity {
 public:
  using Enemy = Shared<DataCharacterEnemy>;
  // An enemy with its place, counted from 0.
  using Spawn = std::pair<int, Enemy>;

  WaveEntity(int index, std::vector<Enemy> enemies, E_ExtraWaveConditionType conditionType,
             int conditionValue, int limitSpawn, int repeatCount, bool randomOrder);

  // `targets` are places counted from 1, like "1,3".
  void SetReinforceValues(std::string id, int probability, int limitCount, std::string_view targets);

  // The next batch. Its enemies are the wave's own: clone them.
  std::vector<Spawn> GetSpawnTable();
  // What all its enemies drop together.
  int GetSoulDropCount() const;
  // Without empty places and repeats.
  int EnemyCount() const;
  // The wave never ends.
  bool IsInfiniteWave() const { return RepeatCount > 98; }

  int Index;  // 0 is the room's own wave, extra ones follow
  E_ExtraWaveConditionType ConditionType;
  int ConditionValue;
  std::vector<Enemy> Enemies;  // one for each place; null for an empty one
  int LimitSpawn;              // enemies in a batch; 0 for all
  int RepeatCount;
  bool RandomOrder;
  bool IsDone = false;

  std::string ReinforceId;
  int ReinforceProb = 0;        // ‰
  int ReinforceLimitCount = 0;  // in a batch; 0 for no limit
  std::vector<int> ReinforceTargetIndexes;

 private:
  int _spawned = 0;
  size_t _next = 0;
};

using Waves = std::vector<Shared<WaveEntity>>;

// All enemies of all waves in their order, without empty places.
std::vector<WaveEntity::Enemy> EnemiesOf(const Waves& waves);

namespace RoomMasterExtension {

// The room's own wave, then those of its extra waves' key.
Waves GetWaveEntities(const RoomMasterBase& master, int level);

}  // namespace RoomMasterExtension

}  // namespace Korvane
