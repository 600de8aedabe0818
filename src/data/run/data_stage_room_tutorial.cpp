/*
 * Wraps a battle room and, where the tables have an offer for it, adds a relic room on the same
 * stage row.
 */
#include "data/run/data_stage_room_tutorial.h"

#include "master/run_masters.h"

namespace Korvane {

// The base reads battle before it is moved into DataBattle; it must not be null.
DataStageRoomTutorial::DataStageRoomTutorial(Shared<DataStageRoomBattle> battle)
    : DataStageRoomBase(battle->StageMaster), DataBattle(std::move(battle)) {
  if (auto offer = SelectSkillRelicRoomMaster::First<&SelectSkillRelicRoomMaster::RoomId>(RoomId()))
    DataStageRoomRelic = std::make_shared<Korvane::DataStageRoomRelic>(StageMaster, offer->SkillGroupID);
}

}  // namespace Korvane
