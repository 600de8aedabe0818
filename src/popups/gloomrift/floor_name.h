/*
 * Builds a floor's display name from two localized parts; the number comes from identifier, not
 * from the World id.
 */
#pragma once

#include "common/localization/localize.h"
#include "master/world_masters.h"

namespace Korvane {

// "Floor 2 Sunken Mill".
inline std::string FloorNameOf(const WorldMaster& world) {
  return Localize::Get("UI_WORLD_MAIN_SELECT_TXT_FLOOR_NUMBER", {world.identifier}) + " " +
         Localize::Get(world.NameKey);
}

}  // namespace Korvane
