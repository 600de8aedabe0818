#include "popups/gloomrift/popup_debuff_info.h"

#include "common/localization/localize.h"
#include "engine/core/text.h"
#include "ui/extension/ui_extension.h"

namespace Korvane {

REGISTER_COMPONENT(PopupDebuffInfoSlot);
REGISTER_COMPONENT(PopupDebuffInfo);

void PopupDebuffInfoSlot::Initialize(const std::string& debuffIcon, const std::string& debuffNameKey,
                                     const std::string& debuffDescKey) {
  UIExtension::LoadIcon(_icon.Get(), Icon::Buff(debuffIcon));
  _name->text = Localize::Get(debuffNameKey);
  _desc->text = Localize::Get(debuffDescKey);
}

Task<> PopupDebuffInfo::ShowAsync(Row<WorldMaster> world) {
  auto icons = Split(world->WarningDebuffIcon, ';');
  auto names = Split(world->WarningDebuffKey, ';');
  auto texts = Split(world->WarningDebuffDescKey, ';');
  size_t count = std::min({icons.size(), names.size(), texts.size()});
  for (size_t i = 0; i < _debuffInfoSlots.size(); ++i) {
    _debuffInfoSlots[i]->Host().SetActive(i < count);
    if (i < count) _debuffInfoSlots[i]->Initialize(icons[i], names[i], texts[i]);
  }
  Show(true);
  co_await WaitInputAsync();
  co_await HideAsync();
}

}  // namespace Korvane
