/*
 * Holds the maps of a run, the place reached in them, and the penalties and bonuses in force. The
 * constructor reads only the world's row; InitializeAsync has to make the maps before Load,
 * NextMap or the room counts that use the current map make sense. GoToMap keeps CurrentMap and
 * CurrentMapIndex in step, and a saved run holds just the index.
 */
#include "data/run/data_world.h"

#include "data/rewards/reward_extension.h"

namespace Korvane {
namespace {

Row<WorldMaster> FindWorld(int worldId) {
  auto world = WorldMaster::GetOrDefault(worldId);
  if (!world) LogError("master is null => world index : {}", worldId);
  return world;
}

bool ShowsCoins(const Row<WorldMaster>& world) {
  if (!world) return false;
  return std::ranges::any_of(RewardMaster::Where<&RewardMaster::GroupKey>(world->DisplayItemIds),
                             [](auto& row) {
                               // A reward row that yields no item is passed over.
                               auto item = RewardMasterExtension::ToDataItem(row);
                               return item && item->ItemType == E_ItemType::Coin;
                             });
}

}  // namespace

DataWorld::DataWorld(int worldId)
    : WorldId(worldId),
      Master(FindWorld(worldId)),
      WorldType(GetWorldType(worldId)),
      StartSoul(Master ? Master->StartSoul : 0),
      IsGoldDropAvailable(ShowsCoins(Master)) {}

Task<> DataWorld::InitializeAsync() {
  _maps.clear();
  // Several rows may share a StageId; the set leaves one map for each, in ascending order. Rows
  // with stages 2, 1, 2 make two maps, which are given 0 and 1.
  std::set<int> stages;
  for (auto& row : StageMaster::Where<&StageMaster::WorldId>(WorldId)) stages.insert(row->StageId);
  // One list goes to all maps of the run, so what one map puts there is visible to the others.
  auto pickedRooms = std::make_shared<std::vector<int>>();
  for (int stage : stages) _maps.push_back(std::make_shared<DataStageMap>(WorldId, stage - 1, pickedRooms));
  if (_maps.empty()) throw MissingObject(fmt::format("world {} has no maps", WorldId));
  CurrentMap = _maps.front();
  co_return;
}

DataWorldRawData DataWorld::GetRawData() const {
  DataWorldRawData raw{.WorldIndex = WorldId, .CurrentMapIndex = CurrentMapIndex};
  // Load matches maps by position, so they are written in the order of _maps.
  for (auto& map : _maps) raw.MapDatas.push_back(map->GetRawData());
  for (auto& penalty : _penalties) raw.Penalties.push_back(penalty->GetRawData());
  for (auto& bonus : _bonuses) raw.Bonuses.push_back(bonus->GetRawData());
  return raw;
}

void DataWorld::Load(const DataWorldRawData& raw) {
  // Checked before anything is changed, since the saved maps are matched by index below.
  if (raw.MapDatas.size() != _maps.size())
    throw MissingObject(fmt::format("world {} has other maps now", WorldId));
  for (size_t i = 0; i < _maps.size(); ++i) _maps[i]->Load(raw.MapDatas[i]);
  GoToMap(raw.CurrentMapIndex);
  // These are added to what the world already bears, so Load is meant for one that has no
  // penalties or bonuses yet.
  for (auto& penalty : raw.Penalties) _penalties.push_back(std::make_shared<DataStagePenalty>(penalty));
  for (auto& bonus : raw.Bonuses) _bonuses.push_back(std::make_shared<DataStageBonus>(bonus));
}

bool DataWorld::NextMap() {
  if (IsLastMap()) return false;
  GoToMap(CurrentMapIndex + 1);
  return true;
}

void DataWorld::GoToMap(int index) {
  // An index out of range, a negative one too, throws here before either field changes.
  CurrentMap = _maps.at(static_cast<size_t>(index));
  CurrentMapIndex = index;
}

int DataWorld::ClearRoomCount() const {
  int count = 0;
  for (auto& map : _maps) count += map->ClearRoomCount();
  return count;
}
int DataWorld::GetTotalRoomCount() const {
  size_t count = 0;
  for (auto& map : _maps) count += map->Rooms().size();
  return static_cast<int>(count);
}
int DataWorld::GetPreviousStagesRoomCount() const {
  size_t count = 0;
  // The current map is left out: with maps of 8, 10 and 9 rooms and index 2, the count is 18.
  for (auto& map : std::span(_maps).first(static_cast<size_t>(CurrentMapIndex))) count += map->Rooms().size();
  return static_cast<int>(count);
}
int DataWorld::GetMaxSoul() const {
  int soul = 0;
  for (auto& map : _maps) soul += map->GetTotalSoul();
  return soul;
}

void DataWorld::AddStagePenalty(Shared<DataStagePenalty> penalty) {
  // Logged first, because the pointer is empty after the move.
  LogTrace("StagePenalty : {}", penalty->Master->PenaltyType);
  _penalties.push_back(std::move(penalty));
}
void DataWorld::RemoveStagePenalty(const Shared<DataStagePenalty>& penalty) {
  LogTrace("Removing StagePenalty : {}", penalty->Master->PenaltyType);
  // Compares pointers, so it takes the very object that was added; an equal copy removes nothing.
  std::erase(_penalties, penalty);
}
void DataWorld::AddStageBonus(Shared<DataStageBonus> bonus) {
  LogTrace("StageBonus : {} => {}", bonus->Master->BonusType, bonus->Master->ParamString);
  _bonuses.push_back(std::move(bonus));
}

// Ended penalties are gathered first and removed later, so that _penalties isn't changed while the
// loop runs over it.
void DataWorld::StagePenaltyProcessByRoomClear() {
  Penalties ended;
  for (auto& penalty : _penalties) {
    penalty->RoomClearProcess();
    if (penalty->IsPenaltyEnd()) ended.push_back(penalty);
  }
  if (ended.empty()) return;
  // Published before the removal and only when something ended, so subscribers don't get an empty
  // list from here.
  _releasedPenalties.Publish(ended);
  std::erase_if(_penalties, [&](auto& penalty) { return std::ranges::find(ended, penalty) != ended.end(); });
}

}  // namespace Korvane
