#pragma once

#include "battle/stage/stage_initializer_base.h"
#include "data/enums/game_enums.h"
#include "engine/core/stream.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class DataStageMap;
class DataStageRoomBase;
class DataWorld;
class EnemyManager;
class PlayerManager;
class StageBackgroundManager;
class StageBonusManager;
class StageEventManager;
class StageInitializerBattle;
class StagePenaltyManager;

// Builds a room and knows when it is finished.
class StageManager : public std::enable_shared_from_this<StageManager> {
 public:
  StageManager(std::shared_ptr<PlayerManager> playerManager = nullptr,
               std::shared_ptr<EnemyManager> enemyManager = nullptr);
  ~StageManager();

  // Throws for a room that can't be played.
  Task<> CreateStageAsync(Shared<DataWorld> dataWorld, Shared<DataStageRoomBase> dataRoom,
                          E_RoomStartPosition enterDirection, int fieldDropCount);
  // Once the heroes are there, and once the start has been played.
  Task<> PostProcessAsync() { return _stageInitializer->PostProcessAsync(); }
  Task<> LastProcessAsync() { return _stageInitializer->LastProcessAsync(); }
  // The room begins.
  void Start() { _stageInitializer->StartAsync().Forget(); }

  // The first one is the room's end.
  Stream<E_RoomType> OnStageComplete() const { return _stageInitializer->OnStageComplete; }
  Subject<E_Direction4> OnEnterExit;  // the hero stands in the door on that side
  bool IsComplete() const { return _stageInitializer->IsComplete; }
  bool IsSpawnComplete() const;  // it is a fight, and nobody is on the way
  // The room counts as finished; so do those without a fight.
  bool IsBattleComplete() const;

  int GetTotalEnemyCount() const;
  int GetTotalBossCount() const;
  // The templates of the enemies in the rooms after this one.
  std::vector<std::string> GetRemainingUniqueEnemyNames() const;
  // Somewhere in the room where one can walk.
  glm::vec3 GetRandomStagePosition() const;

  // Choices after a fight; nothing in other rooms.
  Task<> ProcessLevelUpAsync(int levelUpCount, bool isDeathCall, int currentLevel);
  Task<> ProcessForceSkillGetAsync(int levelUpCount, bool isDeathCall, int currentLevel, bool isBossRoom);
  Task<> ProcessDeathCallAsync();

  // From 0 to 1.
  Task<> EnableFogAsync(float fogIntensity);
  void EnableFog(float fogIntensity) { EnableFogAsync(fogIntensity).Forget(); }

  Object* WorldRoot() const;
  std::shared_ptr<StageBackgroundManager> BackgroundManager;
  std::shared_ptr<StagePenaltyManager> PenaltyManager;
  std::shared_ptr<StageBonusManager> BonusManager;
  std::shared_ptr<StageEventManager> EventManager;  // null before the room is built
  // Where the hero must go before he can leave: to a portal, or where the dog comes by.
  std::vector<Ptr<Object>> PlacesToReach;

 private:
  friend class BattleTest;

  std::shared_ptr<StageInitializerBattle> Fight() const;  // null in rooms without one

  std::shared_ptr<PlayerManager> _playerManager;
  std::shared_ptr<EnemyManager> _enemyManager;
  Shared<DataStageMap> _dataStageMap;
  Shared<DataStageRoomBase> _dataRoom;
  Shared<StageInitializerBase> _stageInitializer;
  Subscriptions _room;
};

}  // namespace Korvane
