#pragma once

#include "popups/inventory/inventory_types.h"
#include "ui/icons/equip_icon_view.h"
#include "ui/icons/item_icon_view.h"
#include "ui/kit/scroll_list.h"

namespace Korvane {

// One place of the grid: a piece of equipment, an item, a free slot or the offer of more slots.
struct PopupInventoryData {
  HeldEquip EquipModel;
  int EquippedHeroId = 0;  // in the tables; 0 for nobody
  bool IsDisable = false;  // dimmed
  bool IsFusionable = false;
  HeldItem ItemData;
  E_InventoryNotiType NotiType{};
  bool IsEmpty = false;
  bool IsLast = false;  // the offer
  bool IsSelect = false;
};

struct PopupInventoryContext {
  Subject<HeldEquip> SubjectClickEquip;
  Subject<HeldItem> SubjectClickItem;
  Subject<Unit> SubjectClickExpand;
};

// A layout gives it the parts for what its grid holds.
class PopupInventoryListViewItem final : public Component {
  COMPONENT(PopupInventoryListViewItem, Component)
  SETTINGS((Ptr<EquipIconView>, _equipView), (Ptr<ItemIconView>, _itemView),
           (Ptr<ItemIconView>, _pieceIconView),
           (Ptr<UITypeSetting>, _emptySetting),  // a free slot, the offer
           (Ptr<Button>, _slotPlusBtn))
 public:
  void UpdateData(const PopupInventoryData& data, const PopupInventoryContext& context);

 private:
  void ShowEquip(const PopupInventoryData& data);
};

// By the uid of each worn piece, the id of its hero in the tables.
std::unordered_map<int64_t, int> HeroIdsByWornPiece();

// "30/20", with the portrait of its hero where it has one.
void ShowMemoryPiece(ItemIconView& icon, const UserItemModel& piece);

struct EquipGridOptions {
  E_InventoryNotiType NotiType{};
  HeldEquip SelectEquipModel;  // where the grid begins, unless it keeps its place
  bool SellMode = false;       // dims what is locked
  int EmptySlotCount = 0;      // after the pieces
  bool HasExpandRow = false;
  std::optional<std::vector<int64_t>> FusionableList;  // dims what can't be fused
};

// The grid of the bag, beside a ScrollList: the template Prefabs/UI/Inventory/EquipGrid. It only tells of
// taps. Pieces are known by their uids, items by their ids.
class PopupInventoryListView final : public Component {
  COMPONENT(PopupInventoryListView, Component)
 public:
  // Nothing is marked afterwards. With as many places as before, it stays scrolled as it is.
  void Initialize(const HeldEquips& equipModels, const EquipGridOptions& options);
  void Initialize(const HeldItems& itemModels);

  void SelectItem(const UserEquipModel& equip, bool isSelect);
  void SelectItem(const UserItemModel& item, bool isSelect);
  // Marks these and no others.
  void SelectItems(const HeldEquips& equips);
  void ClearSelectItem() { SelectItems({}); }
  // Marks these, and dims what can't be fused with them.
  void SelectFusionItem(const HeldEquips& models);
  // The pieces that are neither locked, dimmed nor marked. It marks none.
  HeldEquips SelectAllItems() const;

  void ScrollTo(int index);
  // Back to the last piece where only free places are left to see.
  void KeepPiecesInSight();
  // Scrolls to the piece.
  void UpdateSelectItem(const UserEquipModel& equip);
  // The same, after its model has been replaced by this one.
  void UpdateEquipModel(HeldEquip equip);

  Stream<HeldEquip> OnClickEquip() const { return _context.SubjectClickEquip; }
  Stream<HeldItem> OnClickItem() const { return _context.SubjectClickItem; }
  Stream<Unit> OnClickExpandSlot() const { return _context.SubjectClickExpand; }

 private:
  ScrollList& List() const { return Need<ScrollList>(); }
  void ShowRows(std::vector<PopupInventoryData> rows, const HeldEquip& first);
  // -1 for a piece that isn't there.
  int IndexOf(const UserEquipModel& equip) const;
  bool IsInFusionableList(const UserEquipModel& equip) const;
  bool IsBarredFromFusion(const UserEquipModel& equip) const;

  std::vector<PopupInventoryData> _items;
  std::optional<std::vector<int64_t>> _fusionableList;
  PopupInventoryContext _context;
};

}  // namespace Korvane
