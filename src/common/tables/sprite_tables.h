#pragma once

#include "data/characters/common_icon_table.h"
#include "data/enums/game_enums.h"
#include "framework/data/util/sprite_table_base.h"

namespace Korvane {

// Pictures that come with the application, each table in "SpriteTable/" and its name.
struct BattleSelectRoomIconTable : SpriteTableBase<BattleSelectRoomIconTable, E_BattleSelectRoomType> {};
struct EquipFrameTable : SpriteTableBase<EquipFrameTable, int> {};
struct StageEventRoomIconTable : SpriteTableBase<StageEventRoomIconTable, E_StageEventType> {};
struct StageRoomTypeIconTable : SpriteTableBase<StageRoomTypeIconTable, E_RoomType> {};

}  // namespace Korvane
