#pragma once

#include "popups/inventory/inventory_types.h"
#include "ui/icons/equip_icon_view.h"

namespace Korvane {

struct EquipListPopupData {
  HeldEquip Data;
  bool IsEquiped = false;
};

struct EquipListPopupContext {
  Subject<HeldEquip> SubjectClick;
};

class EquipListPopupListViewItem final : public Component {
  COMPONENT(EquipListPopupListViewItem, Component)
  SETTINGS((Ptr<EquipIconView>, _equipView), (Ptr<Object>, _equiped))
 public:
  void UpdateData(const EquipListPopupData& data, const EquipListPopupContext& context);
};

// Pieces to pick one from, beside a ScrollList. Those that are worn can't be picked.
class EquipListPopupListView final : public Component {
  COMPONENT(EquipListPopupListView, Component)
 public:
  void Initialize(const HeldEquips& models, const std::vector<int64_t>& equipedList);
  // Of the present list.
  Stream<HeldEquip> OnClick() const { return _context.SubjectClick; }

 private:
  EquipListPopupContext _context;
};

// An empty slot for each item that an upgrade needs.
class EquipDetailPopupMaterialView final : public Component {
  COMPONENT(EquipDetailPopupMaterialView, Component)
  SETTINGS((Ptr<Object>, _materialPrefab))  // the slots stand beside it
 public:
  void Initialize(const UpgradeTable& upgradeTable);
};

}  // namespace Korvane
