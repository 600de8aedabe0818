/*
 * Fills a scroll list with pieces to pick from, and a row of slots for the materials of an
 * upgrade. The list marks the worn pieces and hands its context to the rows, where a tap publishes
 * the piece on the subject behind OnClick.
 */
#include "popups/inventory/equip_list_popup_views.h"

#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(EquipListPopupListViewItem);
REGISTER_COMPONENT(EquipListPopupListView);
REGISTER_COMPONENT(EquipDetailPopupMaterialView);

void EquipListPopupListViewItem::UpdateData(const EquipListPopupData& data,
                                            const EquipListPopupContext& context) {
  _equipView->Initialize(data.Data->DataEquip);
  Ui::Show(_equiped, data.IsEquiped);
  // Both are captured by copy, as the references may be gone by the time of the tap.
  OnTap(_equipView, this, [data, context] {
    if (!data.IsEquiped) context.SubjectClick.Publish(data.Data);
  });
}

void EquipListPopupListView::Initialize(const HeldEquips& models, const std::vector<int64_t>& equipedList) {
  // Gives each list a new subject, so listeners must subscribe to OnClick after this call.
  _context = {};
  std::vector<EquipListPopupData> rows;
  for (auto& piece : models)
    rows.push_back({piece, std::ranges::find(equipedList, piece->Uid) != equipedList.end()});
  Need<ScrollList>().Show<EquipListPopupListViewItem>(
      std::move(rows), [this](EquipListPopupListViewItem& row, const EquipListPopupData& data) {
        row.UpdateData(data, _context);
      });
}

void EquipDetailPopupMaterialView::Initialize(const UpgradeTable& upgradeTable) {
  Ui::FillCopies(_materialPrefab, upgradeTable.NeedItems, [](Object&, const DataItem&) {});
}

}  // namespace Korvane
