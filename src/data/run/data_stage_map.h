#pragma once

#include "data/run/data_relic_price_table.h"
#include "data/run/data_stage_event.h"
#include "data/run/data_stage_room_base.h"
#include "data/run/run_raw_data.h"
#include "master/mode_masters.h"

namespace Korvane {

// Rooms that a run has drawn so far; its maps share the list.
using PickedRooms = std::shared_ptr<std::vector<int>>;

// One map of a run: a chain of rooms. It draws them itself; then the server names each room that the player
// enters, and has the last word.
class DataStageMap {
 public:
  // Maps count from 0. Throws where no room can be built.
  DataStageMap(int worldId, int index, PickedRooms pickedRooms);

  // Puts the server's room at its place and makes it the current one. Throws for one that can't be built, and
  // then changes nothing.
  void UpdateRoom(int sequenceNumber, int roomId);
  void NextRoom(Shared<DataStageRoomBase> room) { CurrentRoom = std::move(room); }

  // Its rooms, and back. Load throws where one of them can't be built any more.
  DataStageMapRawData GetRawData() const;
  void Load(const DataStageMapRawData& raw);

  const DataStageRoomBase::RoomList& Rooms() const { return _rooms; }
  const Shared<DataStageRoomBase>& StartRoom() const { return _rooms.front(); }
  const Shared<DataStageRoomBase>& EndRoom() const { return _rooms.back(); }
  // -1 for a room that was replaced meanwhile.
  int CurrentRoomIndex() const;
  int OpenRoomCount() const;
  int ClearRoomCount() const;
  // The soul that all rooms of the map pay together.
  int GetTotalSoul() const;

  // The row of the current room.
  const Row<StageMaster>& Master() const { return CurrentRoom->StageMaster; }
  bool IsFogEnable() const { return Master()->FogIntensity != 0; }
  float FogIntensity() const;
  float FogRadius() const;
  // What each hit costs in the tower: ‰ of a room's points.
  int PerHitPenaltyPoint() const { return _tower ? _tower->BehitReducePoint : 0; }

  int WorldId;
  int MapIndex;
  Shared<DataStageRoomBase> CurrentRoom;
  DataRelicPriceTable RelicPriceTable{"SkillPriceByGrade"};
  Row<GimmickDamageTableMaster> GimmickDamageTable;  // for the traps of all its rooms

 private:
  void PutRoom(int sequenceNumber, Shared<DataStageRoomBase> room);
  // Null, with an error, for a relic room that offers nothing.
  Shared<DataStageRoomBase> Create(const Row<StageMaster>& row);
  Row<StageMaster> PickRoom(int sequenceNumber);
  Row<StageMaster> FindRoom(int sequenceNumber, int roomId) const;
  Row<SpecialRoomConfigMaster> PickEventMaster(int roomId);
  void RefreshConnectedRooms();
  void SetBaseLevels();

  DataStageRoomBase::RoomList _rooms;
  PickedRooms _pickedRooms;
  Row<DurirudeMaster> _tower;             // null in other modes
  std::map<int, DataStageEvent> _events;  // by room id
};

}  // namespace Korvane
