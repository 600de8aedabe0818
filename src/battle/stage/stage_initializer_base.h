#pragma once

#include <optional>

#include "data/run/data_world.h"
#include "data/run/wave_entity.h"
#include "engine/core/stream.h"

namespace Korvane {

class EnemyManager;
class StageManager;

// Runs a room of one kind: what happens in it, and when it is complete. This base sends waves of enemies.
class StageInitializerBase : public std::enable_shared_from_this<StageInitializerBase> {
 public:
  using Penalties = DataWorld::Penalties;

  // Null for rooms that nobody runs.
  static Shared<StageInitializerBase> Get(E_RoomType roomType);
  virtual ~StageInitializerBase();

  void Initialize(StageManager& manager, std::shared_ptr<EnemyManager> enemyManager,
                  Shared<DataStageRoomBase> dataRoom, Shared<DataStageMap> stageMap);

  virtual E_RoomType RoomType() const = 0;
  // While the room is built, before the heroes are there.
  virtual Task<> CreateAsync(Penalties penalties) = 0;
  // Once the heroes are there.
  virtual Task<> PostProcessAsync() { return Task<>::FromResult(); }
  virtual Task<> StartAsync() = 0;
  // Once the start has been played.
  virtual Task<> LastProcessAsync() { return Task<>::FromResult(); }
  virtual bool CheckBattleClearCondition() { return true; }

  Subject<E_RoomType> OnStageComplete;
  bool IsComplete = false;
  bool IsSpawning() const { return _isSpawning; }
  // No more enemies come.
  void ForceStop() { _forceStop = true; }
  // A wave that waits is called off.
  void StopWaveProcess() { _waveProcess.Clear(); }
  // Its enemies belong to an event and drop nothing.
  void SetEventBattle() { _eventBattle = true; }

 protected:
  // Sends the wave's next batch once its time has come. The first batch of a room stands there from the
  // start. Without penalties nobody is reinforced.
  Task<> WaveProcessAsync(Shared<WaveEntity> wave, std::optional<Penalties> penalties,
                          bool isInitializeSpawn);
  // False where nobody came.
  Task<bool> SpawnWaveAsync(Shared<WaveEntity> wave, std::optional<Penalties> penalties,
                            bool isInitializeSpawn);
  // The battle is over, or has gone on to another room.
  bool IsLeft() const;
  static bool GaveUp();
  // The room's data is complete too, and those who wait for it are told.
  void CompleteRoom();
  // Waits for a part of the room and only reports its failure: nobody is to be shut in by it.
  static Task<> Tolerate(Task<> part, std::string name);

  std::weak_ptr<StageManager> _manager;
  Shared<DataStageRoomBase> _dataRoom;
  Shared<DataStageMap> _dataStageMap;
  std::shared_ptr<EnemyManager> _enemyManager;
  bool _forceStop = false;

 private:
  struct Reinforcement;
  // Ends with false when the wave isn't needed any more.
  Task<bool> WaitForStart(const WaveEntity& wave);
  void NoteCurrentWave(const WaveEntity& wave);
  std::vector<glm::vec3> FindPlaces(std::vector<WaveEntity::Spawn>& batch, bool isShuffled) const;
  Task<> SpawnEnemyAsync(Shared<DataCharacterEnemy> enemy, glm::vec3 position, bool isInitializeSpawn);

  bool _eventBattle = false;
  bool _isSpawning = false;
  Subscriptions _waveProcess;
};

}  // namespace Korvane
