#pragma once

#include "battle/room/battle_manager.h"
#include "engine/reflect/type.h"

namespace Korvane {

class ICollisionAttacker;

// A run's counts as a suspended battle stores them.
struct BattleEventCollectorRawData {
  FIELDS((int, ChargeHitCount), (int, PlayTimeSec), (int, BattleTimeSec), (int, StagePlayTimeSec),
         (int, EnemyKillCount), (int, EnemyDamageCount), (int, BossKillCount), (int, PlayerDamageCount),
         (int, TotalSoul), (int, EventDeathCallCount), (int, EventMonsterSpawnCount), (int, RelicBuyCount),
         (int, RelicBuyPoint), (int, GainPoint), (int, HitPanaltyPoint), (int, BestBattleClearTimeSec),
         (int, TagCount), (int, MaxTagCount), (int, MaxChargeAttackCount), (int, TrapFireDeathCount),
         (int, TrapSpikeDeathCount), (int, ReviveCount))
};

// Counts what happens in a run, from its first room to its last.
class BattleEventCollector {
 public:
  BattleEventCollector() = default;
  explicit BattleEventCollector(const BattleEventCollectorRawData& raw);
  BattleEventCollectorRawData GetRawData() const;

  // Counts from now on what happens in this room, at most until its end.
  void Start(BattleManager& manager);
  void Stop();

  // ── Of the run ──
  int PlayTimeSec = 0;       // in its rooms
  int BattleTimeSec = 0;     // fighting
  int StagePlayTimeSec = 0;  // on this map
  int EnemyKillCount = 0, BossKillCount = 0;
  int EnemyDamageCount = 0, PlayerDamageCount = 0;  // hits
  int EventDeathCallCount = 0, EventMonsterSpawnCount = 0;
  int TotalSoul = 0, RelicBuyCount = 0, RelicBuyPoint = 0;
  int GainPoint = 0, HitPenaltyPoint = 0;
  int RemainingHpPercentage = 0;   // of both heroes, at its end
  int BestBattleClearTimeSec = 0;  // 0 before a room is cleared
  int TagCount = 0, ChargeStartCount = 0, NormalHitCount = 0;
  int MaxTagCount = 0, MaxChargeAttackCount = 0;  // in one room
  int TrapFireDeathCount = 0, TrapSpikeDeathCount = 0, ReviveCount = 0;

  // ── Of the fight in this room ──
  float BattleClearTime() const { return _battleTime; }  // seconds
  int PlayerRoomDamageCount = 0;
  int CurrentRoomEnemyKillCount = 0, CurrentRoomBossKillCount = 0;
  // Of each hero, from 0 to 1. What heals them after the end doesn't count.
  std::vector<float> HpRates(const PlayerManager& players) const;

 private:
  void WatchRunEnd(BattleManager& manager);
  void ResetRoomCounts();
  void WatchHero(GoCharacterHero& hero);
  void CountDeath(ICollisionAttacker* killer);
  void StartBattle();
  void EndBattle(bool isClear);

  LifePtr<BattleManager> _manager;
  Subscriptions _dispose, _disposeBattleTimer;
  int _battleTimeSec = 0;
  float _battleTime = 0;
  int _addedSeconds = 0;  // of that, which BattleTimeSec has already
  int _tagCount = 0, _chargeAttackCount = 0;
  std::optional<std::vector<float>> _lastHpRates;  // once the counting has stopped
};

}  // namespace Korvane
