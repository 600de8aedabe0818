/*
 * Counts what happens in a run, for its saved record, its analytics and its result. The totals
 * enter through the constructor and leave through GetRawData, while the counts of a single room
 * begin anew with it. Start subscribes to a room's events and Stop drops them, but the listeners
 * for the end of the run hang on the manager's life and go on after Stop. Within a room,
 * StartBattle and EndBattle run the fight's own clocks, which have a separate disposer so that
 * they can end before the rest.
 */
#include "battle/driver/battle_event_collector.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/damage_parameter.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_event_manager.h"
#include "battle/stage/stage_manager.h"
#include "core/analytics/analytics.h"
#include "data/run/data_stage_map.h"

namespace Korvane {

// Restores the run's totals; the room's counters aren't among them, as Start sets those.
// ChargeStartCount is stored under the name ChargeHitCount, here and in GetRawData.
BattleEventCollector::BattleEventCollector(const BattleEventCollectorRawData& raw)
    : PlayTimeSec(raw.PlayTimeSec),
      BattleTimeSec(raw.BattleTimeSec),
      StagePlayTimeSec(raw.StagePlayTimeSec),
      EnemyKillCount(raw.EnemyKillCount),
      BossKillCount(raw.BossKillCount),
      EnemyDamageCount(raw.EnemyDamageCount),
      PlayerDamageCount(raw.PlayerDamageCount),
      EventDeathCallCount(raw.EventDeathCallCount),
      EventMonsterSpawnCount(raw.EventMonsterSpawnCount),
      TotalSoul(raw.TotalSoul),
      RelicBuyCount(raw.RelicBuyCount),
      RelicBuyPoint(raw.RelicBuyPoint),
      GainPoint(raw.GainPoint),
      HitPenaltyPoint(raw.HitPanaltyPoint),
      BestBattleClearTimeSec(raw.BestBattleClearTimeSec),
      TagCount(raw.TagCount),
      ChargeStartCount(raw.ChargeHitCount),
      MaxTagCount(raw.MaxTagCount),
      MaxChargeAttackCount(raw.MaxChargeAttackCount),
      TrapFireDeathCount(raw.TrapFireDeathCount),
      TrapSpikeDeathCount(raw.TrapSpikeDeathCount),
      ReviveCount(raw.ReviveCount) {}

BattleEventCollectorRawData BattleEventCollector::GetRawData() const {
  // Has to match the constructor, for a total missing from either is lost when a run is resumed.
  // Designated initializers must follow the order in which the raw struct declares its fields, so
  // this order differs from the constructor's.
  return {.ChargeHitCount = ChargeStartCount,
          .PlayTimeSec = PlayTimeSec,
          .BattleTimeSec = BattleTimeSec,
          .StagePlayTimeSec = StagePlayTimeSec,
          .EnemyKillCount = EnemyKillCount,
          .EnemyDamageCount = EnemyDamageCount,
          .BossKillCount = BossKillCount,
          .PlayerDamageCount = PlayerDamageCount,
          .TotalSoul = TotalSoul,
          .EventDeathCallCount = EventDeathCallCount,
          .EventMonsterSpawnCount = EventMonsterSpawnCount,
          .RelicBuyCount = RelicBuyCount,
          .RelicBuyPoint = RelicBuyPoint,
          .GainPoint = GainPoint,
          .HitPanaltyPoint = HitPenaltyPoint,
          .BestBattleClearTimeSec = BestBattleClearTimeSec,
          .TagCount = TagCount,
          .MaxTagCount = MaxTagCount,
          .MaxChargeAttackCount = MaxChargeAttackCount,
          .TrapFireDeathCount = TrapFireDeathCount,
          .TrapSpikeDeathCount = TrapSpikeDeathCount,
          .ReviveCount = ReviveCount};
}

void BattleEventCollector::Start(BattleManager& manager) {
  _manager = &manager;
  // Without this a second Start would leave the old subscriptions in place and count every event
  // twice.
  _dispose.Clear();
  _disposeBattleTimer.Clear();
  // From here HpRates reads the living heroes again, not what Stop has kept.
  _lastHpRates.reset();
  ResetRoomCounts();
  WatchRunEnd(manager);
  auto& enemies = *manager.EnemyManager;
  // A relic may strike before the fight has begun, also a boss who still makes his entrance.
  CurrentRoomEnemyKillCount = 0;
  CurrentRoomBossKillCount = enemies.BossKillCount();
  // Bosses that died before the subscription below raised no event here, so they are taken from
  // the enemy manager. With one such boss, the room's count begins at 1 and the run's total goes
  // up by 1.
  BossKillCount += CurrentRoomBossKillCount;
  enemies.OnEnemyDieBefore
      .Subscribe([this](const Ptr<GoCharacterEnemy>& enemy) {
        // Bosses and other enemies are counted apart: three enemies and a boss make 3 and 1, not 4
        // and 1.
        ++(enemy->IsBoss() ? BossKillCount : EnemyKillCount);
        ++(enemy->IsBoss() ? CurrentRoomBossKillCount : CurrentRoomEnemyKillCount);
      })
      .AddTo(_dispose);
  enemies.OnDamage.Subscribe([this](auto&) { ++EnemyDamageCount; }).AddTo(_dispose);
  for (auto& hero : manager.PlayerManager->Heroes())
    if (hero) WatchHero(*hero);
  if (auto events = manager.Stage->EventManager)
    events->OnEventAccept
        .Subscribe([this](E_StageEventType type) {
          if (type == E_StageEventType::Pome) ++EventMonsterSpawnCount;
        })
        .AddTo(_dispose);

  manager.OnGetSoul.Subscribe([this](int soul) { TotalSoul += soul; }).AddTo(_dispose);
  manager.OnRelicBuy.Subscribe([this](Unit) { ++RelicBuyCount; }).AddTo(_dispose);
  manager.OnRelicBuyPoint.Subscribe([this](int points) { RelicBuyPoint += points; }).AddTo(_dispose);
  manager.OnBattleStart.Subscribe([this](Unit) { StartBattle(); }).AddTo(_dispose);
  manager.OnBattleClear.Subscribe([this](Unit) { EndBattle(true); }).AddTo(_dispose);
  manager.OnGameOver.Subscribe([this](Unit) { EndBattle(false); }).AddTo(_dispose);
  manager.OnGameStart
      .Subscribe([this](Unit) {
        // Only a start room sets it back, so it runs on through the rooms that follow and measures
        // the whole stage.
        if (_manager->DataMap->CurrentRoom->IsStartRoom) StagePlayTimeSec = 0;
      })
      .AddTo(_dispose);
  Timer(0, 1, Clock::Unscaled)  // pauses count
      .Subscribe([this](int) {
        // The time spent before the offer to continue isn't play time. Counting resumes once the
        // revival has taken the flag back.
        if (_manager->IsGameOver) return;
        ++PlayTimeSec;
        ++StagePlayTimeSec;
      })
      .AddTo(_dispose);
}

// The run's last events come after the counting has stopped. So may a hero's fall in a room that is won.
void BattleEventCollector::WatchRunEnd(BattleManager& manager) {
  // Clearing _dispose doesn't reach the three subscriptions here. Start may therefore run only
  // once for each manager, or a single continue would count as two.
  manager.OnContinue.Subscribe([this](Unit) { ++ReviveCount; }).AddTo(manager.Life());
  manager.OnGameEnd
      .Subscribe([this](Unit) {
        float hp = 0, maxHp = 0;
        for (auto& hero : _manager->PlayerManager->Heroes()) {
          if (!hero) continue;
          auto info = hero->Status()->GetHpInfo();
          hp += static_cast<float>(info.Hp), maxHp += static_cast<float>(info.MaxHp);
        }
        // Health is pooled, not averaged by hero: 300 of 1000 and 500 of 600 make 800 of 1600, so
        // 50. The fraction is cut off, and with no hero present the result is 0.
        RemainingHpPercentage = maxHp > 0 ? static_cast<int>(hp / maxHp * 100) : 0;
      })
      .AddTo(manager.Life());
  manager.OnNextStageClear
      .Subscribe([this](auto&) {
        Analytics::FirebaseEventLogger.LogCustomEvent("Battle_StageClear", "StageClearTimeSec",
                                                      std::to_string(StagePlayTimeSec));
      })
      .AddTo(manager.Life());
}

void BattleEventCollector::Stop() {
  _dispose.Clear();
  _disposeBattleTimer.Clear();
  // Keeps the heroes' health as it is when the counting ends, whatever befalls them later. A
  // second Stop changes nothing, since HpRates then returns what is already kept. Without a Start
  // before it there is no manager to ask.
  if (_manager && _manager->PlayerManager) _lastHpRates = HpRates(*_manager->PlayerManager);
}

std::vector<float> BattleEventCollector::HpRates(const PlayerManager& players) const {
  if (_lastHpRates) return *_lastHpRates;
  // Missing heroes are left out, so a position in the list is not always the hero's slot.
  std::vector<float> rates;
  for (auto& hero : players.Heroes())
    if (hero) rates.push_back(hero->Status()->GetHpInfo().Rate);
  return rates;
}

void BattleEventCollector::WatchHero(GoCharacterHero& hero) {
  hero.OnDamage
      .Subscribe([this, hero = Ptr(hero)](const std::shared_ptr<DamageInfo>& damage) {
        if (!hero->IsActive() || damage->Damage <= 0) return;  // immune
        ++PlayerDamageCount;
        ++PlayerRoomDamageCount;
      })
      .AddTo(_dispose);
  hero.OnNormalAttackStart.Subscribe([this](auto&) { ++NormalHitCount; }).AddTo(_dispose);
  hero.OnChargeAttackStart
      .Subscribe([this](auto&) {
        // One count is for this fight, from which EndBattle draws the record, and the other for
        // the whole run. Tags below are counted in the same two ways.
        ++_chargeAttackCount;
        ++ChargeStartCount;
      })
      .AddTo(_dispose);
  hero.OnTagSkill
      .Subscribe([this](Unit) {
        ++TagCount;
        ++_tagCount;
      })
      .AddTo(_dispose);
  hero.OnHeroDie.Subscribe([this](ICollisionAttacker* killer) { CountDeath(killer); }).AddTo(_dispose);
}

void BattleEventCollector::CountDeath(ICollisionAttacker* killer) {
  // Only deaths by traps are told apart. A ground trap is checked first, so damage that is of both
  // types counts as spikes. Another trap counts only if its object's name contains "Fire", in just
  // that spelling; everything else, a missing killer included, is passed over.
  auto damage = killer ? killer->DamageParam() : nullptr;
  if (!damage) return;
  if (damage->IsDamageType(E_DamageType::GroundTrap))
    ++TrapSpikeDeathCount;
  else if (damage->IsDamageType(E_DamageType::Trap) &&
           killer->AttackerObject().Name().find("Fire") != std::string::npos)
    ++TrapFireDeathCount;
}

void BattleEventCollector::ResetRoomCounts() {
  // The room's kill counts are not reset here but in Start. StartBattle calls this too, and would
  // otherwise wipe out kills made before the fight began.
  _battleTimeSec = _addedSeconds = _tagCount = _chargeAttackCount = PlayerRoomDamageCount = 0;
  _battleTime = 0;
}

void BattleEventCollector::StartBattle() {
  _disposeBattleTimer.Clear();
  ResetRoomCounts();
  // Two clocks run side by side: whole seconds for the best clear time, and the player team's own
  // battle time, summed by frame, for BattleTimeSec. Both check for a pause at each tick.
  Timer(0, 1)
      .Subscribe([this](int) {
        if (!_manager->PauseTimer()) ++_battleTimeSec;
      })
      .AddTo(_disposeBattleTimer);
  EveryFrame()
      .Subscribe([this](Unit) {
        if (!_manager->PauseTimer()) _battleTime += BattleTime::GetDeltaTime(E_Team::Player);
      })
      .AddTo(_disposeBattleTimer);
}

// After a defeat the clocks only stand still, for the player may go on.
void BattleEventCollector::EndBattle(bool isClear) {
  int seconds = static_cast<int>(_battleTime);
  // Adds only what hasn't been added yet, as a fight may end more than once. A defeat at 40.6
  // seconds adds 40; after a continue, the clear at 65.2 adds 65 - 40 = 25, which makes 65 and not
  // 105.
  BattleTimeSec += seconds - std::exchange(_addedSeconds, seconds);
  if (!isClear) return;
  _disposeBattleTimer.Clear();
  // Zero stands for no clear so far, so the first one is taken as it is. After that the shorter
  // time wins: 50 and then 42 leave 42.
  BestBattleClearTimeSec =
      BestBattleClearTimeSec == 0 ? _battleTimeSec : std::min(BestBattleClearTimeSec, _battleTimeSec);
  // Records are for a single won fight. Lost ones have returned above, and their counts carry on
  // if the player continues.
  MaxTagCount = std::max(MaxTagCount, _tagCount);
  MaxChargeAttackCount = std::max(MaxChargeAttackCount, _chargeAttackCount);
}

}  // namespace Korvane
