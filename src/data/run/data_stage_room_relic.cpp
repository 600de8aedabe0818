/*
 * Looks up the limits of a relic offer by its skill group and renews the seed behind it.
 */
#include "data/run/data_stage_room_relic.h"

#include "data/run/seeds.h"
#include "master/run_masters.h"

namespace Korvane {

int DataStageRoomRelic::SelectSkillCount() const {
  return SelectSkillConditionMaster::Get(SkillGroupId)->Count;
}
int DataStageRoomRelic::SelectSkillLimit() const {
  return SelectSkillConditionMaster::Get(SkillGroupId)->SelectLimit;
}

// Pick builds its table from this seed, so there is no stored table to rebuild.
void DataStageRoomRelic::RefreshRelicTable() { _randomSeed = NewSeed(); }

}  // namespace Korvane
