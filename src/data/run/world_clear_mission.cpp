/*
 * Decides which of a world's star missions the player earns. DataWorldClearMission finds the
 * world's mission group and builds three missions from its JSON texts, each marked if its star is
 * owned already. GainedStar asks CurrentBattleProgress anew at each call, so its answer can change
 * during a battle. Missions that count rooms, charge attacks or tag skills can be earned midway;
 * the others need the world cleared.
 */
#include "data/run/world_clear_mission.h"

#include "data/run/data_world.h"
#include "engine/core/text.h"
#include "framework/upward.h"

namespace Korvane {
namespace {

// Clearing the end room of an earlier map isn't enough.
bool IsWorldClear(const BattleProgress& battle) {
  return battle.IsRoomClear && battle.World->IsLastMap() && battle.World->CurrentMap->CurrentRoom->IsEndRoom;
}

// Rates from 0 to 1 become a percentage: 1 and 0.5 give 75. An empty list gives 0 instead of a
// division by zero.
float AverageHp(const std::vector<float>& rates) {
  float sum = 0;
  for (float rate : rates) sum += rate;
  return rates.empty() ? 0 : sum / static_cast<float>(rates.size()) * 100;
}

}  // namespace

WorldClearMission::WorldClearMission(std::string_view json, std::string descKey, bool baseStar)
    : TargetValue(FromJsonToInt(json, "CompleteValue")), BaseStar(baseStar), _descKey(std::move(descKey)) {
  ReadEnum(FromJson(json, "MissionType"), MissionType);
}

std::string WorldClearMission::MissionText() const { return LocalizeText(_descKey); }

bool WorldClearMission::GainedStar() const {
  auto battle = CurrentBattleProgress();
  if (!battle) return false;
  switch (MissionType) {
    case E_WorldClearMissionType::StageClear:
      return IsWorldClear(*battle);
    case E_WorldClearMissionType::RoomClear:
      return battle->World->ClearRoomCount() >= TargetValue;
    case E_WorldClearMissionType::ChargeAttackUseCount:
      return battle->ChargeStartCount >= TargetValue;
    case E_WorldClearMissionType::NoResurrectClear:
      return IsWorldClear(*battle) && battle->ReviveCount == 0;
    case E_WorldClearMissionType::TagSkillUseCount:
      return battle->TagCount >= TargetValue;
    case E_WorldClearMissionType::UntilHitClear:
      // The target itself still counts: with 3, a third hit is allowed and a fourth loses the
      // star.
      return IsWorldClear(*battle) && battle->PlayerDamageCount <= TargetValue;
    case E_WorldClearMissionType::RemainHPClear:
      return IsWorldClear(*battle) && AverageHp(battle->HpRates) >= static_cast<float>(TargetValue);
    case E_WorldClearMissionType::UntilTimeClear:
      return IsWorldClear(*battle) && battle->BattleTimeSec <= TargetValue;
  }
  return false;
}

DataWorldClearMission::DataWorldClearMission(int worldId, const std::deque<bool>& ownedStars) {
  auto world = WorldMaster::Get(worldId);
  if (!world || world->ClearMissionGroup == 0) {
    // Missions stays empty here and below, but only a group number without a row is logged as an
    // error.
    LogTrace("No mission group found for world : {}", worldId);
    return;
  }
  auto row = WorldClearMissionMaster::First<&WorldClearMissionMaster::MissionGroup>(world->ClearMissionGroup);
  if (!row) {
    LogError("DataWorldClearMission missionGroup not found : {}", world->ClearMissionGroup);
    return;
  }
  // A star beyond the end of the list counts as not owned.
  auto isOwned = [&](size_t star) { return star < ownedStars.size() && ownedStars[star]; };
  Missions = {{row->MissionList1, row->MissionListText1, isOwned(0)},
              {row->MissionList2, row->MissionListText2, isOwned(1)},
              {row->MissionList3, row->MissionListText3, isOwned(2)}};
}

}  // namespace Korvane
