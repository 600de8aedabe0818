#pragma once

#include "framework/presentation/list/list_item_view_animation.h"
#include "framework/presentation/list/list_view.h"
#include "scenes/heroes/hero_types.h"
#include "ui/icons/equip_icon_view.h"

namespace Korvane {

struct EquipListViewContext {
  Subject<HeroScreens::PiecePtr> SubjectClick;
  int64_t SelectedUid = 0;  // 0 for none
};

struct EquipListViewData {
  HeroScreens::PiecePtr Data;
  bool AvailableEquip = true;  // it fits the list's slot
};

class EquipListViewItem final
    : public ListItemViewAnimation<EquipListViewData, std::shared_ptr<EquipListViewContext>> {
  using Base = ListItemViewAnimation<EquipListViewData, std::shared_ptr<EquipListViewContext>>;
  COMPONENT(EquipListViewItem, Base)
  SETTINGS((Ptr<EquipIconView>, _equipView))
 public:
  EquipListViewData Data;

  void OnCreated(const EquipListViewData& data, int index) override;
  void UpdateData(const EquipListViewData& data) override;
};

// Pieces of equipment, each with the hero who wears it.
class EquipListView final
    : public VerticalListView<EquipListViewItem, EquipListViewData, std::shared_ptr<EquipListViewContext>> {
  using Base = VerticalListView<EquipListViewItem, EquipListViewData, std::shared_ptr<EquipListViewContext>>;
  COMPONENT(EquipListView, Base)
 public:
  // Its owner listens before it is first shown.
  EquipListView() { _context = std::make_shared<EquipListViewContext>(); }

  Stream<HeroScreens::PiecePtr> OnClick() const { return _context->SubjectClick; }
  // In this order, but those that don't fit the slot last and dimmed. All fit the slot Invalid.
  void Show(const HeroScreens::Pieces& models, E_EquipSlot slot);
  // The mark stays with the piece, whichever list is shown. Null for none.
  void SelectItem(const HeroScreens::PiecePtr& model);
  // Scrolls to the piece.
  void UpdateSelectItem(const UserEquipModel& model);
};

// One piece, or the sign of what belongs in its slot.
class EquipViewItem : public Component {
  COMPONENT(EquipViewItem, Component)
  SETTINGS((Ptr<EquipIconView>, _iconView), (Ptr<Image>, _emptyEquipType))
 public:
  HeroScreens::PiecePtr Data;  // null while it is empty

  Task<> InitializeAsync(HeroScreens::PiecePtr model, E_EquipSlot equipSlot, E_WeaponType weaponType);
  void SetEmpty(E_EquipSlot equipSlot, E_WeaponType weaponType);
  bool IsEmpty() const { return Data == nullptr; }
};

}  // namespace Korvane
