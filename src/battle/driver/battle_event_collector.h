#pragma once

namespace Korvane {

// Counts what happens in a run, from its first room to its last.
class BattleEventCollector {
 public:
  int PlayTimeSec = 0;
  int BattleTimeSec = 0;
  int StagePlayTimeSec = 0;  // on this map
  int EnemyKillCount = 0;
  int BossKillCount = 0;
  int EnemyDamageCount = 0;
  int EventDeathCallCount = 0;
  int EventMonsterSpawnCount = 0;
  int PlayerDamageCount = 0;
  int PlayerRoomDamageCount = 0;
  int TotalSoul = 0;
  int RelicBuyCount = 0;
  int RelicBuyPoint = 0;
  int GainPoint = 0;
  int HitPenaltyPoint = 0;  // the tower's, lost to hits
  int RemainingHpPercentage = 0;
  int BestBattleClearTimeSec = 0;
  int TagCount = 0;
  int MaxTagCount = 0;
  int MaxChargeAttackCount = 0;
  int ChargeStartCount = 0;
  int NormalHitCount = 0;
  int TrapFireDeathCount = 0;
  int TrapSpikeDeathCount = 0;
  int ReviveCount = 0;
};

}  // namespace Korvane
