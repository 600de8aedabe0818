#pragma once

#include "data/run/data_stage_map.h"
#include "data/run/data_world_info.h"
#include "engine/core/stream.h"

namespace Korvane {

// One run through a world: its maps in order, and what was laid on the player. It lives through all scenes of
// the run.
class DataWorld : public std::enable_shared_from_this<DataWorld> {
 public:
  using Penalties = std::vector<Shared<DataStagePenalty>>;
  using Bonuses = std::vector<Shared<DataStageBonus>>;

  // Its maps are laid out by InitializeAsync.
  explicit DataWorld(int worldId);
  Task<> InitializeAsync();

  // Where the run is and what it bears, and back. Load throws where the tables have changed too much.
  DataWorldRawData GetRawData() const;
  void Load(const DataWorldRawData& raw);

  // False, and nothing changes, on the last map.
  bool NextMap();
  void GoToMap(int index);
  bool IsLastMap() const { return CurrentMapIndex + 1 == StageMapCount(); }
  const std::vector<Shared<DataStageMap>>& Maps() const { return _maps; }
  int StageMapCount() const { return static_cast<int>(_maps.size()); }

  // Over all maps, or those before the current one.
  int ClearRoomCount() const;
  int GetTotalRoomCount() const;
  int GetPreviousStagesRoomCount() const;
  int GetCurrentRoomCount() const { return GetPreviousStagesRoomCount() + CurrentMap->OpenRoomCount() + 1; }
  int GetMaxSoul() const;

  const Penalties& StagePenalties() const { return _penalties; }
  const Bonuses& StageBonuses() const { return _bonuses; }
  void AddStagePenalty(Shared<DataStagePenalty> penalty);
  void RemoveStagePenalty(const Shared<DataStagePenalty>& penalty);
  void AddStageBonus(Shared<DataStageBonus> bonus);
  void RemoveStageBonus(const Shared<DataStageBonus>& bonus) { std::erase(_bonuses, bonus); }
  // Counts one more room, and ends the penalties whose time is over.
  void StagePenaltyProcessByRoomClear();
  Stream<Penalties> OnReleasePenalty() const { return _releasedPenalties; }
  // Ends these bonuses in the running battle. None ends by itself.
  Subject<Bonuses> OnReleaseBonus;

  const int WorldId;
  const Row<WorldMaster> Master;
  const E_WorldType WorldType;
  const int StartSoul;
  const bool IsGoldDropAvailable;  // the world shows coins among its rewards
  int CurrentMapIndex = 0;
  Shared<DataStageMap> CurrentMap;

 private:
  std::vector<Shared<DataStageMap>> _maps;
  Penalties _penalties;
  Bonuses _bonuses;
  Subject<Penalties> _releasedPenalties;
};

}  // namespace Korvane
