#pragma once

#include "data/run/data_stage_room_base.h"
#include "data/run/wave_entity.h"
#include "master/battle_masters.h"

namespace Korvane {

class DataStageRoomBattle final : public DataStageRoomBase {
 public:
  // The death call follows a boss; 0 for none.
  DataStageRoomBattle(Row<Korvane::StageMaster> stageMaster, int deathCallId = 0);

  // The level of its enemies.
  void SetBaseLevel(int level);

  // The soul that clearing the room pays: drawn at first, then what the server says.
  int Soul() const;
  // Another such draw, and its bounds.
  int GetRandomStageSoul() const;
  int GetMinStageSoul() const { return std::max(Master->SoulMin + AddSoul, 0); }
  int GetMaxStageSoul() const { return std::max(Master->SoulMax + AddSoul, 0); }
  void SetSoul(int soul) { _soul = soul; }
  void SetSoulPenaltyRate(float rate) { _soulPenaltyRate = rate; }

  // Lowers the drops of each enemy to two or one where the soul is too little for three.
  void AdjustEnemyDropCount(int modifiedSoul);
  // Spreads further drops over the enemies.
  void ApplyFieldDrops(int fieldDropCount);

  // A room without enemies.
  bool IsTrapRoom() const { return EnemiesOf(Waves).empty(); }
  bool IsBossRoom() const override;

  // The points of a tower room, with and without what the hits taken cost; none in other modes. The time is
  // in seconds, the cost in ‰ for each hit.
  struct BattlePoint {
    int Points = 0;
    int MaxPoints = 0;
  };
  BattlePoint GetBattlePoint(float clearTime, int hitCount, int perHitPenaltyPercentage) const;

  std::string CreateRawData() const override;
  void Load(std::string_view json, int deathcallId) override;

  Korvane::Waves Waves;
  int CurrentWaveIndex = 0;
  int MonsterLevel;
  int AddSoul = 0;  // on top of every draw
  Row<DeathCallMaster> DeathcallEventMaster;
  bool ShowStartCount;
  bool ForceShowRelicSelect;  // relics are offered once it is cleared
  float CameraSize;

  E_BattleClearConditionType ClearConditionType;
  int TargetConditionCount;
  int ObjectiveCount = 0;  // how much of it is done
  float TimerInterval;     // seconds between things to collect

 private:
  int _soul;
  float _soulPenaltyRate = 1;
};

}  // namespace Korvane
