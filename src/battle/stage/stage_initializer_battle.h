#pragma once

#include <deque>

#include "battle/stage/stage_initializer_base.h"
#include "data/enums/server_enums.h"

namespace Korvane {

class DataStageRoomBattle;
class StageEventBase;

// A room to be fought for, with or without a boss.
class StageInitializerBattle final : public StageInitializerBase {
 public:
  E_RoomType RoomType() const override { return E_RoomType::Battle; }
  Task<> CreateAsync(Penalties penalties) override;
  Task<> StartAsync() override;
  bool CheckBattleClearCondition() override;

  // Without gimmicks.
  int GetTotalEnemyCount() const;
  int GetTotalBossCount() const;

  // Choices of skills, after the fight.
  Task<> ProcessLevelUpAsync(int levelUpCount, bool isDeathCall, int currentLevel,
                             BattleSkillGetCauseType causeType);
  Task<> ProcessDeathCallAsync();

 private:
  DataStageRoomBattle& Room() const;
  Task<> CreateFirstWave(bool isEmpty);
  Task<> StartEnemies();
  Task<> SendWaves();
  void DropObjectives();
  template <class Accept>
  int CountEnemies(Accept accept) const;
  bool IsFought() const;
  bool Reached(int count, bool isShown);
  std::optional<int> FindSkillGroup(int currentLevel) const;

  bool _reachedGoal = false;
  bool _isWavePreloadDone = false;
  bool _isSending = false;                // waves are still to come
  Shared<StageEventBase> _eventExecutor;  // the death call, or null
  std::deque<Shared<WaveEntity>> _waves;  // still to come
  Penalties _penalties;
  Subscriptions _room;
};

}  // namespace Korvane
