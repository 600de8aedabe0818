/*
 * Fills the panel of one piece of equipment, row by row through CheckAndSetStatus, which reads the
 * isChangeStat that Initialize sets beforehand.
 */
#include "ui/status/equip_status_view.h"

#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(EquipStatusView);

void EquipStatusView::Initialize(const DataEquip& dataEquip, bool isChange) {
  using enum E_CharacterStatus;
  isChangeStat = isChange;
  Ui::Text(_nameText, dataEquip.Name());
  Ui::Text(_levelText, std::to_string(dataEquip.Level()));
  auto stats = GetStatusEntities(dataEquip);
  auto rows = RowsWith(
      {{_evasionMelee, EvasionMelee}, {_bossDamage, BossDamageRate}, {_elementDamage, ElementDamageRate}});
  for (auto& [view, stat] : rows) CheckAndSetStatus(*view, stats, stat);
}

void EquipStatusView::CheckAndSetStatus(StatusTextWithIconView& status, const StatusList& entities,
                                        E_CharacterStatus type) {
  auto* entity = FindStatus(entities, type);
  // Initiailze hides a row but doesn't show it again, so one hidden for an earlier piece is
  // switched on here.
  if (entity) status.Host().SetActive(true);
  // Battle power is filled plainly even in a comparison, so its base moves along and no difference
  // appears.
  status.Initiailze(entity, isChangeStat && type != E_CharacterStatus::BattlePower);
}

void EquipStatusView::ClearStatusTexts() {
  for (auto& row : {_atk, _hp, _atkSpeed, _critical, _criticalDamage, _moveSpeed}) Ui::Show(row, false);
}

}  // namespace Korvane
