#pragma once

#include "data/equipment/data_equip.h"
#include "engine/core/color.h"

namespace Korvane::DataEquipExtension {

// "ATK + 1,200" with "+" in the centre, for each main stat that the piece has.
std::vector<std::string> GetStatusTexts(const DataEquip& data, std::string_view centerText);
Color GetGradeColor(const DataEquip& data);

}  // namespace Korvane::DataEquipExtension
