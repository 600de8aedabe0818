/*
 * Shows pieces of equipment as list rows or as single slots. Show turns pieces into rows, and each
 * row draws its piece, its wearer and its mark. All rows share one context, through which taps go
 * out to the owner and the selected uid comes in.
 */
#include "scenes/heroes/equip_list_view.h"

#include "data/enums/conversions.h"
#include "ui/kit/parts.h"
#include "ui/lists/lay_out_screen.h"

namespace Korvane {

using namespace HeroScreens;

REGISTER_COMPONENT(EquipListViewItem);
REGISTER_COMPONENT(EquipListView);
REGISTER_COMPONENT(EquipViewItem);

// ── Rows ──

void EquipListViewItem::OnCreated(const EquipListViewData&, int) {
  // Data is read at the time of the tap, so one subscription serves whichever piece UpdateData put
  // here last.
  _equipView->OnClickEquip()
      .Subscribe([this] { Context->SubjectClick.Publish(PiecePtr(Data.Data)); })
      .AddTo(*this);
}

void EquipListViewItem::UpdateData(const EquipListViewData& data) {
  Data = data;
  // RevenantIdx finds the wearer among the player's heroes; his RevenantId then finds the master
  // that the icon needs. Without a wearer it gets null.
  auto wearer = RepositoryMain::Instance().Character.Get(data.Data->RevenantIdx);
  _equipView->Initialize(data.Data->DataEquip);
  _equipView->LoadEquippedCharacterIcon(wearer ? RevenantMaster::Get(wearer->RevenantId) : nullptr);
  _equipView->ActiveDimmed(!data.AvailableEquip);
  _equipView->Select(data.Data->Uid == Context->SelectedUid);
}

// ── The list ──

void EquipListView::Show(const Pieces& models, E_EquipSlot slot) {
  auto type = ConvertEquipType(slot);
  std::vector<EquipListViewData> rows;
  for (auto& piece : models)
    if (piece->DataEquip)
      rows.push_back({piece, slot == E_EquipSlot::Invalid || piece->DataEquip->EquipType == type});
  // Stable, so both halves keep their order: A, b, C, d with b and d unfit becomes A, C, b, d.
  std::ranges::stable_partition(rows, &EquipListViewData::AvailableEquip);
  LayOutScreenOf(*this);
  Initialize(_context);  // a page that is filled while it is still hidden has created nothing yet
  SetList(std::move(rows));
}

void EquipListView::SelectItem(const PiecePtr& model) {
  // Only the uid is kept, so the mark survives a new list; rows compare it when they are updated.
  _context->SelectedUid = model ? model->Uid : 0;
  UpdateViews();
}

void EquipListView::UpdateSelectItem(const UserEquipModel& model) {
  auto row = std::ranges::find(_dataList, model.Uid, [](auto& data) { return data.Data->Uid; });
  // A piece that is not listed moves nothing.
  if (row == _dataList.end()) return;
  UpdateSelection(static_cast<int>(row - _dataList.begin()), {.Mode = ScrollSnapMode::TopLeft});
}

// ── One piece ──

Task<> EquipViewItem::InitializeAsync(PiecePtr model, E_EquipSlot equipSlot, E_WeaponType weaponType) {
  if (!model) co_return SetEmpty(equipSlot, weaponType);
  // Set before the wait, so IsEmpty is already right while the icon loads.
  Data = model;
  Ui::Hide(_emptyEquipType);
  co_await _iconView->InitializeAsync(model);
}

void EquipViewItem::SetEmpty(E_EquipSlot equipSlot, E_WeaponType weaponType) {
  Data = nullptr;
  _iconView->SetEmpty(equipSlot, weaponType);
  _iconView->ShowLockMarker(false);
  // An empty weapon slot shows the hero's own kind of weapon, the others the type of their slot.
  auto type = equipSlot == E_EquipSlot::Weapon ? EnumName(weaponType) : EnumName(ConvertEquipType(equipSlot));
  Ui::Show(_emptyEquipType);
  if (_emptyEquipType) UIExtension::LoadIcon(_emptyEquipType.Get(), Icon::EquipType(type));
}

}  // namespace Korvane
