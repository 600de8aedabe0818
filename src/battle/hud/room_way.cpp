/*
 * Lists the room types of a map in walking order and finds the player's index among them. One
 * constructor climbs from the start room through upper neighbours, the other reads the layouts of
 * the current stage, in the order given.
 */
#include "battle/hud/room_way.h"

#include "data/packets/battle_packets.h"
#include "data/run/data_stage_map.h"

namespace Korvane {

RoomWay::RoomWay(const DataStageMap& map) {
  auto start = std::ranges::find_if(map.Rooms(), &DataStageRoomBase::IsStartRoom);
  auto room = start == map.Rooms().end() ? nullptr : *start;
  while (room) {
    if (room == map.CurrentRoom) Current = static_cast<int>(Rooms.size());
    Rooms.push_back(room->RoomType);
    auto next = room->GetNeighborRooms(E_Direction4::Up);
    auto player = std::ranges::find(next, map.CurrentRoom);
    room = next.empty() ? nullptr : player != next.end() ? *player : next.front();
  }
}

RoomWay::RoomWay(const DataStageMap& map, const std::vector<RoomLayoutPacket>& layouts) {
  const auto& here = *map.CurrentRoom->StageMaster;
  for (auto& layout : layouts) {
    if (layout.StageNum != here.StageId) continue;
    if (layout.RoomNum == here.Sequence && Current < 0) Current = static_cast<int>(Rooms.size());
    // The two enums are matched by name, not by value; an unknown name counts as a battle.
    Rooms.push_back(TryParseEnum<E_RoomType>(EnumName(layout.RoomType)).value_or(E_RoomType::Battle));
  }
  // Without a matching layout the sequence decides, counted from 1: sequence 3 gives index 2.
  if (Current < 0) Current = here.Sequence - 1;
}

RoomWay RoomWay::Of(const DataStageMap& map, const std::vector<RoomLayoutPacket>& layouts) {
  return layouts.empty() ? RoomWay(map) : RoomWay(map, layouts);
}

}  // namespace Korvane
