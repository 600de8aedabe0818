/*
 * Sets up a battle room from its stage row, changes its enemies in place inside Waves, and works
 * out what clearing it pays. The constructor draws the soul while AddSoul is still 0, so a later
 * AddSoul reaches the payment only once a fresh draw is passed to SetSoul.
 */
#include "data/run/data_stage_room_battle.h"

#include "engine/core/random.h"
#include "master/config_masters.h"
#include "master/run_masters.h"

namespace Korvane {
namespace {

bool OffersRelics(const RoomMasterBase& room) {
  return dynamic_cast<const RoomMasterDurirude*>(&room) &&
         SelectSkillRoomClearMaster::First<&SelectSkillRoomClearMaster::RoomId>(room.RoomId);
}

}  // namespace

DataStageRoomBattle::DataStageRoomBattle(Row<Korvane::StageMaster> stageMaster, int deathCallId)
    : DataStageRoomBase(std::move(stageMaster)),
      Waves(RoomMasterExtension::GetWaveEntities(*Master, StageMaster->Level)),
      MonsterLevel(StageMaster->Level),
      DeathcallEventMaster(DeathCallMaster::Get(deathCallId)),
      ShowStartCount(Master->ClearConditionType != E_BattleClearConditionType::Default),
      ForceShowRelicSelect(OffersRelics(*Master)),
      CameraSize(Master->CameraSize),
      ClearConditionType(Master->ClearConditionType),
      TargetConditionCount(Master->TargetCount),
      TimerInterval(GlobalConfigMaster::GetFloat("CollectObjectAppearTime", 5)),
      _soul(GetRandomStageSoul()) {}

void DataStageRoomBattle::SetBaseLevel(int level) {
  MonsterLevel = level;
  for (auto& enemy : EnemiesOf(Waves)) enemy->ApplyLevel(level);
}

int DataStageRoomBattle::GetRandomStageSoul() const {
  auto* storehouse = dynamic_cast<const RoomMasterStorehouse*>(Master.get());
  int soul = Master->SoulMax < 1 ? 0 : Random::Range(Master->SoulMin, Master->SoulMax);
  // A storehouse row with a soul of its own replaces the draw; AddSoul still comes on top, and a
  // sum below zero becomes 0.
  if (storehouse && storehouse->Master->Soul > 0) soul = storehouse->Master->Soul;
  return std::max(soul + AddSoul, 0);
}

int DataStageRoomBattle::Soul() const {
  // Halves go to the even number: 5 soul at a rate of 0.5 is 2.5 and pays 2. _soul keeps the full
  // amount, so the rate can be set again.
  return MathfExt::RoundToEvenInt(_soulPenaltyRate * static_cast<float>(_soul));
}

void DataStageRoomBattle::AdjustEnemyDropCount(int modifiedSoul) {
  auto enemies = EnemiesOf(Waves);
  int count = static_cast<int>(enemies.size());
  // With 10 enemies, 30 soul or more leaves the counts alone, 20 to 29 gives 2 each, and less
  // gives 1, even at 0.
  if (modifiedSoul >= 3 * count) return;
  for (auto& enemy : enemies) enemy->DropCount = modifiedSoul >= 2 * count ? 2 : 1;
}

void DataStageRoomBattle::ApplyFieldDrops(int fieldDropCount) {
  auto enemies = EnemiesOf(Waves);
  if (enemies.empty()) return;
  // Each drop picks its enemy anew, so one enemy may get several.
  for (int i = 0; i < fieldDropCount; ++i)
    ++enemies[static_cast<size_t>(Random::Range(0, static_cast<int>(enemies.size())))]->FieldDropCount;
}

// Goes by the grade of the enemies, not by RoomType as the base does.
bool DataStageRoomBattle::IsBossRoom() const {
  return std::ranges::any_of(EnemiesOf(Waves),
                             [](auto& enemy) { return enemy->Grade == E_EnemyGrade::Boss; });
}

DataStageRoomBattle::BattlePoint DataStageRoomBattle::GetBattlePoint(float clearTime, int hitCount,
                                                                     int perHitPenaltyPercentage) const {
  auto* tower = dynamic_cast<const RoomMasterDurirude*>(Master.get());
  if (!tower) return {};
  auto& row = *tower->Master;
  auto fastest = static_cast<float>(row.MaxPointTime), slowest = static_cast<float>(row.MinPointTime);
  int points = 0;
  if (clearTime <= fastest) {
    points = row.GainMaxPoint;
  } else if (clearTime > slowest) {
    points = row.GainMinPoint;
  } else {
    // Equal limits never get here, so the divisor isn't 0. With 100 points up to 60 s and 40
    // beyond 120 s, 90 s gives a share of 0.5 and 70 points.
    float share = 1 - (clearTime - fastest) / (slowest - fastest);
    points = MathfExt::RoundUpToInt(share * static_cast<float>(row.GainMaxPoint - row.GainMinPoint) +
                                    static_cast<float>(row.GainMinPoint));
  }
  auto full = static_cast<float>(points);
  // At 50‰, 3 hits cost 0.15 of 70 points, and the 59.5 left is cut to 59.
  float penalty = static_cast<float>(perHitPenaltyPercentage) / 1000 * static_cast<float>(hitCount);
  return {std::max(MathfExt::TruncateToInt(full - penalty * full), 0), points};
}

}  // namespace Korvane
