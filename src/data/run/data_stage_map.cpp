/*
 * Builds a map as a chain of rooms, one for each sequence number, and keeps it up to date while
 * the run goes on. The constructor draws a row for each number, Create turns it into a room of the
 * right type, and RefreshConnectedRooms links the neighbours. UpdateRoom and Load later swap
 * single rooms through PutRoom, which finds the place and links the chain anew. `_rooms` stays
 * sorted by sequence number, as the searches rely on it, and CurrentRoom must be set before
 * Master() or anything built on it is used.
 */
#include "data/run/data_stage_map.h"

#include "data/characters/units.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_event.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_stage_room_relic.h"
#include "data/run/data_stage_room_tutorial.h"
#include "data/run/data_world_info.h"
#include "engine/reflect/json.h"

namespace Korvane {
namespace {

using Room = Shared<DataStageRoomBase>;

int SequenceOf(const Room& room) { return room->StageMaster->Sequence; }

}  // namespace

DataStageMap::DataStageMap(int worldId, int index, PickedRooms pickedRooms)
    : WorldId(worldId),
      MapIndex(index),
      _pickedRooms(std::move(pickedRooms)),
      _tower(DurirudeMaster::GetOrDefault(worldId)) {
  // The set makes several rows of one number into a single room and gives the numbers in ascending
  // order, which is the order `_rooms` needs.
  std::set<int> sequences;
  // Maps count from 0 but StageId from 1, so map 0 takes the rows with StageId 1.
  for (auto& row : StageMaster::Where<&StageMaster::WorldId>(worldId))
    if (row->StageId == index + 1) sequences.insert(row->Sequence);
  for (int sequence : sequences) {
    if (auto room = Create(PickRoom(sequence)))
      _rooms.push_back(std::move(room));
    else
      LogError("Room data is null");
  }
  // StartRoom, EndRoom and the lines below need at least one room.
  if (_rooms.empty()) throw FormatError(fmt::format("map {} of world {} has no rooms", index, worldId));
  RefreshConnectedRooms();
  SetBaseLevels();
  CurrentRoom = _rooms.front();
  // Master() reads the row of CurrentRoom, so this has to follow the assignment above.
  GimmickDamageTable = GimmickDamageTableMaster::Get(Master()->GimmickDamageTable);
}

// A room that the run has not had yet, if there is one.
Row<StageMaster> DataStageMap::PickRoom(int sequenceNumber) {
  std::vector<Row<StageMaster>> all, fresh;
  for (auto& row : StageMaster::Where<&StageMaster::WorldId>(WorldId)) {
    if (row->StageId != MapIndex + 1 || row->Sequence != sequenceNumber) continue;
    all.push_back(row);
    if (std::ranges::find(*_pickedRooms, row->RoomId) == _pickedRooms->end()) fresh.push_back(row);
  }
  // Rooms repeat only when every candidate has been drawn before: of rooms 7, 8 and 9 with 7 and 8
  // already drawn, 9 is certain; with all three drawn, each can come again.
  auto& candidates = fresh.empty() ? all : fresh;
  auto row = candidates.at(static_cast<size_t>(Random::Range(0, static_cast<int>(candidates.size()))));
  // The list is shared, so this also makes the room count as drawn for the other maps of the run.
  _pickedRooms->push_back(row->RoomId);
  return row;
}

Room DataStageMap::Create(const Row<StageMaster>& row) {
  Room room;
  switch (RequireEnum<E_RoomType>(row->RoomType)) {
    case E_RoomType::Battle:
      room = std::make_shared<DataStageRoomBattle>(row);
      break;
    case E_RoomType::Boss: {
      // A boss room without a row here gets the event id 0.
      auto event = BossRoomAfterEventMaster::First<&BossRoomAfterEventMaster::Roomid>(row->RoomId);
      room = std::make_shared<DataStageRoomBattle>(row, event ? event->BossEventId : 0);
      break;
    }
    case E_RoomType::Relic: {
      auto offer = SelectSkillRelicRoomMaster::First<&SelectSkillRelicRoomMaster::RoomId>(row->RoomId);
      if (!offer) {
        LogError("SelectSkillRelicRoomMaster Room ID not found : {}", row->RoomId);
        return nullptr;
      }
      room = std::make_shared<DataStageRoomRelic>(row, offer->SkillGroupID);
      break;
    }
    case E_RoomType::Special:
      // The event is drawn now, when the room is built, and may be null if the draw finds nothing.
      // Building the same room again draws anew, which is why UpdateRoom calls KeepEvent.
      room = std::make_shared<DataStageRoomEvent>(PickEventMaster(row->RoomId), row);
      break;
    case E_RoomType::Tutorial:
      room = std::make_shared<DataStageRoomTutorial>(std::make_shared<DataStageRoomBattle>(row));
      break;
    case E_RoomType::Invasion:
      room = std::make_shared<DataStageRoomInvasion>(row);
      break;
  }
  // Both flags are provisional; RefreshConnectedRooms sets them once the room has its place in the
  // chain.
  room->Initialize(WorldMaster::Get(WorldId)->BackgroundKey, false, false);
  return room;
}

Row<SpecialRoomConfigMaster> DataStageMap::PickEventMaster(int roomId) {
  // try_emplace builds the chooser from (roomId, 0) only the first time an id is asked for; later
  // calls draw from the same one.
  auto event = _events.try_emplace(roomId, roomId, 0).first->second.Pick();
  if (!event) LogError("Room ID invalid : {}", roomId);
  return event;
}

void DataStageMap::RefreshConnectedRooms() {
  for (size_t i = 0; i < _rooms.size(); ++i) {
    DataStageRoomBase::RoomList neighbors;
    if (i > 0) neighbors.push_back(_rooms[i - 1]);
    if (i + 1 < _rooms.size()) neighbors.push_back(_rooms[i + 1]);
    _rooms[i]->SetConnectedRooms(neighbors);
    _rooms[i]->IsStartRoom = i == 0;
    _rooms[i]->IsEndRoom = i + 1 == _rooms.size();
  }
}

// In the tower the enemies' level drifts from battle to battle, but below the first nobody could live.
void DataStageMap::SetBaseLevels() {
  // Worlds of other types keep the levels of their rows, even if a tower row exists for their id.
  if (!_tower || GetWorldType(WorldId) != E_WorldType::Durirude) return;
  const std::array changes{_tower->TowerLevelUp_1, _tower->TowerLevelUp_2, -_tower->TowerLevelReduce_1,
                           -_tower->TowerLevelReduce_2};
  const std::array weights{_tower->TowerLevelUpProb_1, _tower->TowerLevelUpProb_2,
                           _tower->TowerLevelReduceProb_1, _tower->TowerLevelReduceProb_2};
  WeightedChoice<size_t> choice(DiceOf(0));
  for (size_t i = 0; i < changes.size(); ++i) choice.Add(i, weights[i]);
  // Without any weight there is nothing to draw from, so the levels stay as they are.
  if (choice.Sum() <= 0) return;
  int drift = 0;
  for (auto& room : _rooms) {
    auto battle = std::dynamic_pointer_cast<DataStageRoomBattle>(room);
    if (!battle) continue;
    // The drift adds up over the battles. With changes of +2 and then -3, two rooms of level 10
    // become 12 and 9, since the second has a drift of -1. The lower bound of 1 applies to the
    // room's level and not to the drift, so a low drift carries on.
    drift += changes[choice.Choice().first];
    battle->SetBaseLevel(std::max(room->StageMaster->Level + drift, 1));
  }
}

// The same room may stand in several maps, for enemies of other levels.
Row<StageMaster> DataStageMap::FindRoom(int sequenceNumber, int roomId) const {
  auto row = StageMaster::First<&StageMaster::WorldId, &StageMaster::Sequence, &StageMaster::RoomId,
                                &StageMaster::StageId>(WorldId, sequenceNumber, roomId, MapIndex + 1);
  return row ? row
             : StageMaster::First<&StageMaster::WorldId, &StageMaster::Sequence, &StageMaster::RoomId>(
                   WorldId, sequenceNumber, roomId);
}

// The map has shown who waits there, and a run that is taken up again has met him.
static void KeepEvent(const DataStageRoomBase& before, DataStageRoomBase& room) {
  auto* known = dynamic_cast<const DataStageRoomEvent*>(&before);
  auto* now = dynamic_cast<DataStageRoomEvent*>(&room);
  // Only the same room keeps its event; if the server names another room id, the newly drawn one
  // stands.
  if (known && now && known->RoomId() == now->RoomId() && known->EventMaster)
    now->EventMaster = known->EventMaster;
}

void DataStageMap::UpdateRoom(int sequenceNumber, int roomId) {
  auto room = Create(roomId > 0 ? FindRoom(sequenceNumber, roomId) : PickRoom(sequenceNumber));
  // Stops before `_rooms` or CurrentRoom has been touched.
  if (!room) throw MissingObject(fmt::format("room {} can't be built", roomId));
  auto before = std::ranges::find(_rooms, sequenceNumber, SequenceOf);
  // This must come before PutRoom, which overwrites the place where the old room is found.
  if (before != _rooms.end()) KeepEvent(**before, *room);
  PutRoom(sequenceNumber, room);
  CurrentRoom = std::move(room);
}

void DataStageMap::PutRoom(int sequenceNumber, Room room) {
  auto place = std::ranges::find(_rooms, sequenceNumber, SequenceOf);
  if (place != _rooms.end())
    *place = std::move(room);
  else
    _rooms.insert(std::ranges::upper_bound(_rooms, sequenceNumber, {}, SequenceOf), std::move(room));
  // The neighbours would otherwise still refer to the replaced room, and the new one would have no
  // links or end flags.
  RefreshConnectedRooms();
}

DataStageMapRawData DataStageMap::GetRawData() const {
  // CurrentRoomNodeId is a position in `_rooms`, not a sequence number. A current room that is no
  // longer in the chain is saved as position 0.
  DataStageMapRawData raw{.StageMasterKey = Master()->Id,
                          .WorldId = WorldId,
                          .CurrentRoomNodeId = std::max(CurrentRoomIndex(), 0),
                          .BaseLevel = Master()->Level};
  for (auto& room : _rooms) raw.RoomDatas.push_back(room->CreateRawData());
  return raw;
}

// Replaces the rooms drawn by the constructor, one for each saved text, and takes the sequence
// numbers from the chain itself because the texts are matched by order.
void DataStageMap::Load(const DataStageMapRawData& raw) {
  int sequence = 0;
  for (auto& text : raw.RoomDatas) {
    // The numbers may have gaps.
    auto next = std::ranges::upper_bound(_rooms, sequence, {}, SequenceOf);
    // For rooms numbered 1, 2 and 4, the saved texts go to 1, 2 and 4; a fourth text would be
    // looked up as 5.
    sequence = next == _rooms.end() ? sequence + 1 : SequenceOf(*next);
    auto row = FindRoom(sequence, FromJson<DataStageRoomRawData>(text).RoomId);
    auto room = row ? Create(row) : nullptr;
    if (!room) throw MissingObject(fmt::format("world {} has another room {} now", WorldId, sequence));
    auto* battle = dynamic_cast<DataStageRoomBattle*>(room.get());
    auto deathCall = battle ? battle->DeathcallEventMaster : nullptr;
    room->Load(text, deathCall ? deathCall->Id : 0);
    PutRoom(sequence, std::move(room));
  }
  // Only now are all rooms in place, so the position points at a loaded room. One outside the
  // chain makes `at` throw.
  CurrentRoom = _rooms.at(static_cast<size_t>(raw.CurrentRoomNodeId));
}

int DataStageMap::CurrentRoomIndex() const {
  // Compares pointers, so a rebuilt room with the same id doesn't count as the current one.
  auto place = std::ranges::find(_rooms, CurrentRoom);
  return place == _rooms.end() ? -1 : static_cast<int>(place - _rooms.begin());
}

int DataStageMap::OpenRoomCount() const {
  return static_cast<int>(std::ranges::count_if(_rooms, [](auto& room) { return room->IsOpened; }));
}
int DataStageMap::ClearRoomCount() const {
  return static_cast<int>(std::ranges::count_if(_rooms, [](auto& room) { return room->IsComplete; }));
}

int DataStageMap::GetTotalSoul() const {
  int soul = 0;
  // Rooms of types other than these two add nothing.
  for (auto& room : _rooms) {
    if (auto* battle = dynamic_cast<const DataStageRoomBattle*>(room.get())) soul += battle->Soul();
    if (auto* invasion = dynamic_cast<const DataStageRoomInvasion*>(room.get()))
      soul += invasion->TotalSoul();
  }
  return soul;
}

float DataStageMap::FogIntensity() const { return ConvertIntToRate(Master()->FogIntensity); }
float DataStageMap::FogRadius() const { return ConvertIntToDistance(Master()->FogRadius); }

}  // namespace Korvane
