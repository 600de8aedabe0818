/*
 * Shows a world's penalties, one slot each, by splitting three parallel text columns and joining
 * their entries by position before the popup opens.
 */
#include "popups/gloomrift/popup_debuff_info.h"

namespace Korvane {

REGISTER_COMPONENT(PopupDebuffInfoSlot);
REGISTER_COMPONENT(PopupDebuffInfo);

void PopupDebuffInfoSlot::Initialize(const std::string& debuffIcon, const std::string& debuffNameKey,
                                     const std::string& debuffDescKey) {
  Ui::Picture(_icon, Icon::Buff(debuffIcon));
  Ui::Localized(_name, debuffNameKey);
  Ui::Localized(_desc, debuffDescKey);
}

Task<> PopupDebuffInfo::ShowAsync(Row<WorldMaster> world) {
  auto icons = Split(world->WarningDebuffIcon, ';');
  auto names = Split(world->WarningDebuffKey, ';');
  auto texts = Split(world->WarningDebuffDescKey, ';');
  // Cut to the shortest list, because the index from icons is also used on names and texts. With 3
  // icons, 2 names and 3 texts, two slots are filled.
  icons.resize(std::min({icons.size(), names.size(), texts.size()}));
  Ui::FillSlots(_debuffInfoSlots, icons, [&](PopupDebuffInfoSlot& slot, const std::string& icon, int index) {
    slot.Initialize(icon, names[index], texts[index]);
  });
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
