/*
 * Goes from the lowest-numbered group of Invasion worlds to that group's battle contents, and
 * takes the mission group of the row whose Id is the event's target.
 */
#include "data/missions/invasion_missions.h"

#include "master/world_masters.h"

namespace Korvane {

int InvasionMissionGroup(const EventPacket& event) {
  auto worlds = WorldMaster::Where<&WorldMaster::WorldType>("Invasion");
  auto first = std::ranges::min_element(worlds, {}, [](auto& world) { return world->GroupId; });
  if (first == worlds.end()) return 0;
  auto rows = EventBattleContentsMaster::Where<&EventBattleContentsMaster::WorldGroupId>((*first)->GroupId);
  auto own = std::ranges::find(rows, event.EventTargetId, [](auto& row) { return row->Id; });
  // An event without a row of its own takes the group's first, so 0 remains for a group without
  // rows.
  if (own == rows.end()) own = rows.begin();
  return own == rows.end() ? 0 : (*own)->MissionGroupID;
}

}  // namespace Korvane
