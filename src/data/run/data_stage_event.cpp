/*
 * Draws the event of a special room and holds the relic and penalty choices that an event needs
 * while it runs. Events are drawn without being removed, so a DataStageEvent never runs out.
 */
#include "data/run/data_stage_event.h"

namespace Korvane {

DataStageEvent::DataStageEvent(int roomId, int seed) : _choice(DiceOf(seed)) {
  auto rows = SpecialRoomConfigMaster::Where<&SpecialRoomConfigMaster::RoomId>(roomId);
  if (rows.empty()) {
    LogError("SpecialRoomConfigMaster is empty => {}", roomId);
    // An unknown room id still yields an event: the first row of the whole table, whatever its
    // rate.
    rows = SpecialRoomConfigMaster::GetList();
    if (!rows.empty()) _choice.Add(rows.front(), 1);
    return;
  }
  for (auto& row : rows) {
    if (row->Rate > 0) _choice.Add(row, row->Rate);
  }
}

Row<SpecialRoomConfigMaster> DataStageEvent::Pick() {
  return _choice.Count() > 0 ? _choice.Choice().first : nullptr;
}

DataStageEventEntityBase::DataStageEventEntityBase(int skillGroupId, int randomSeed) {
  if (skillGroupId > 0) _offers.emplace(skillGroupId, randomSeed);
}

// The base reads the parameter before it is moved from. PenaltyGroup has to read the member
// instead, and so Master must stay declared before it.
DataStageEventDeathCall::DataStageEventDeathCall(Row<DeathCallMaster> master, int randomSeed)
    : DataStageEventEntityBase(master->SkillGroupID, randomSeed),
      Master(std::move(master)),
      PenaltyGroup(Master->PenaltyId, randomSeed) {}

// The same order matters here: `_heals` is built from Master, not from the emptied parameter.
DataStageEventPomeranian::DataStageEventPomeranian(Row<PomeranianMaster> master, int randomSeed)
    : DataStageEventEntityBase(master->SkillGroupID, randomSeed),
      Master(std::move(master)),
      _heals(Master->RelicChangeSkillGroupID, randomSeed) {}

}  // namespace Korvane
