/*
 * Turns the world id of the described battle into type, group and index, or defaults when no world
 * is found.
 */
#include "core/analytics/battle_summary.h"

#include "data/characters/data_character_hero.h"
#include "master/world_masters.h"

namespace Korvane {

BattleInfo BattleInfo::Current() {
  auto world = WorldMaster::Get(DescribeBattle().WorldId);
  if (!world) return {};
  return {ParseEnum(world->WorldType, E_WorldType::None), world->GroupId, world->Index};
}

}  // namespace Korvane
