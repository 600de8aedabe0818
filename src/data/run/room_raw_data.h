/*
 * Plain records that rooms turn into JSON and read back; each kind of room adds to the common
 * fields what it needs to rebuild itself.
 */
#pragma once

#include "engine/reflect/type.h"

// Snapshots of rooms. `MasterId` and `BattleMasterId` are keys of StageMaster.
namespace Korvane {

struct DataStageRoomRawData {
  FIELDS((int, RoomType), (int, RoomId), (bool, IsOpened), (bool, IsComplete), (int, TopId),
         (int, RandomSeed))
};
struct DataStageRoomEventRawData : DataStageRoomRawData {
  FIELDS_AFTER(DataStageRoomRawData, (int, EventMasterId))
};
struct DataStageRoomRelicRawData : DataStageRoomRawData {
  // Holds the room's SkillGroupId, in spite of the name.
  FIELDS_AFTER(DataStageRoomRawData, (int, RelicMasterId))
};
struct DataStageRoomBattleRawData : DataStageRoomRawData {
  FIELDS_AFTER(DataStageRoomRawData, (int, MasterId), (int, Level), (int, Soul), (int, EventMasterId))
};
struct DataStageRoomTutorialRawData : DataStageRoomRawData {
  // The inner battle is kept only as a stage key and a level; loading makes a new battle from
  // them.
  FIELDS_AFTER(DataStageRoomRawData, (std::string, EventBehaviourName), (int, BattleMasterId),
               (int, BattleMonsterLevel))
};
struct DataStageRoomInvasionRawData : DataStageRoomRawData {
  FIELDS_AFTER(DataStageRoomRawData, (int, MasterId), (int, Level))
};

}  // namespace Korvane
