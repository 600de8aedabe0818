#pragma once

#include "data/enums/game_enums.h"
#include "framework/data/util/sprite_table_base.h"

namespace Korvane {

// The signs of the stats.
struct CommonIconTable : SpriteTableBase<CommonIconTable, E_CharacterStatus> {};

}  // namespace Korvane
