/*
 * Looks up the Icon cell of each row of eight tables in one parsed sheet and complains where the
 * sheet has no such entry; an std::invalid_argument on the way becomes one complaint about the
 * whole file.
 */
#include "icons.h"

#include "engine/draw/icon_sheet.h"
#include "engine/io/files.h"

namespace Korvane {

void CheckIcons(const std::string& file, const SourceTables& tables, Complaints& complaints) {
  try {
    // A file that can't be read counts as empty text.
    IconSheet sheet(Files::Read(file).value_or(""));
    for (auto name : {"CosmeticMaster", "EquipMaster", "EquipSkillMaster", "HeroSkillMaster",
                      "HeroTagSkillMaster", "ItemMaster", "RevenantAbilityMaster", "TimeEffectMaster"}) {
      auto& table = tables.find(name)->second;
      for (size_t row = 0; row < table.Count(); ++row) {
        auto icon = table.Text(row, *table.Column("Icon"));
        if (!icon.empty() && !sheet.Find(icon))
          complaints.push_back(fmt::format("{}{} has no line in {}", table.Place(row, "Icon"), icon, file));
      }
    }
  } catch (const std::invalid_argument& error) {
    complaints.push_back(fmt::format("{}: {}", file, error.what()));
  }
}

}  // namespace Korvane
