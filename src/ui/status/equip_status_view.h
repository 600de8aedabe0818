#pragma once

#include "data/equipment/data_equip.h"
#include "ui/status/status_text_with_icon_view.h"

namespace Korvane {

// The name and level of a piece of equipment, and a row for each stat that it has.
class EquipStatusView : public StatusPanel {
  COMPONENT(EquipStatusView, StatusPanel)
  SETTINGS((Ptr<StatusTextWithIconView>, _bossDamage), (Ptr<StatusTextWithIconView>, _elementDamage),
           (Ptr<StatusTextWithIconView>, _evasionMelee))
 public:
  // With `isChange` the stats, but for the battle power, are compared with those of the last plain fill.
  void Initialize(const DataEquip& dataEquip, bool isChange);
  // Hides the row where the list lacks its stat.
  void CheckAndSetStatus(StatusTextWithIconView& status, const StatusList& entities, E_CharacterStatus type);
  // Hides attack, health, both speeds and the critical hits.
  void ClearStatusTexts();
};

}  // namespace Korvane
