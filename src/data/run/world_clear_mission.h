#pragma once

#include <deque>

#include "data/enums/game_enums.h"
#include "framework/hook.h"
#include "master/world_masters.h"

namespace Korvane {

class DataWorld;

// How the running battle stands.
struct BattleProgress {
  Shared<const DataWorld> World;
  bool IsRoomClear = false;  // the current one
  int ChargeStartCount = 0;
  int TagCount = 0;
  int ReviveCount = 0;
  int PlayerDamageCount = 0;  // hits taken
  int BattleTimeSec = 0;
  std::vector<float> HpRates;  // of each hero, from 0 to 1
};
// Nothing until a battle has started. The battle sets this.
inline Hook<std::optional<BattleProgress>()> CurrentBattleProgress{"CurrentBattleProgress",
                                                                   [] { return std::nullopt; }};

// A condition that earns one of a world's stars.
struct WorldClearMission {
  // `json` is like {"MissionType": "UntilHitClear", "CompleteValue": 3}.
  WorldClearMission(std::string_view json, std::string descKey, bool baseStar);

  // Whether the running battle earns it now.
  bool GainedStar() const;
  bool IsNewStar() const { return !BaseStar && GainedStar(); }
  bool CurrentStar() const { return BaseStar || GainedStar(); }
  std::string MissionText() const;

  E_WorldClearMissionType MissionType{};
  int TargetValue;  // a count, a percentage or seconds
  bool BaseStar;    // the player had it before

 private:
  std::string _descKey;
};

// The star missions of a world: three, or none.
struct DataWorldClearMission {
  // `ownedStars` are the world's stars that the player has already.
  DataWorldClearMission(int worldId, const std::deque<bool>& ownedStars);

  std::vector<WorldClearMission> Missions;
};

}  // namespace Korvane
