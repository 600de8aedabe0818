/*
 * Turns a piece's stats and grade into display texts and a colour.
 */
#include "data/equipment/data_equip_extension.h"

#include "engine/core/text.h"

namespace Korvane::DataEquipExtension {

std::vector<std::string> GetStatusTexts(const DataEquip& data, std::string_view centerText) {
  // The order here is the order of the texts.
  const std::pair<const char*, int> stats[] = {{"HP", data.Hp()},
                                               {"DEF", data.Def()},
                                               {"ATK", data.Atk()},
                                               {"ATK SPD", data.AtkSpeed()},
                                               {"CRI", data.Critical()},
                                               {"MOV", data.MoveSpeed()},
                                               {"CRI DMG", data.CriticalDamage()}};
  std::vector<std::string> texts;
  // Stats of 0 or less are left out: HP 500, DEF 0 and ATK 70 give two texts when the rest are 0.
  for (auto [name, value] : stats)
    if (value > 0) texts.push_back(fmt::format("{} {} {}", name, centerText, GroupDigits(value)));
  return texts;
}

Color GetGradeColor(const DataEquip& data) {
  // Grade 1 is white, as is any grade that is not listed.
  switch (data.Grade()) {
    case 2:
      return Color::green;
    case 3:
      return Color::blue;
    case 4:
      return Color::magenta;
    default:
      return Color::white;
  }
}

}  // namespace Korvane::DataEquipExtension
