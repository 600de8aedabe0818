/*
 * Draws the bag's grid from `_items`, which holds one row for each piece, item, free place or
 * offer of slots. Both Initialize overloads build rows and pass them to ShowRows, which refreshes
 * the list or shows it anew; the list then fills its places from `_items` by index. Marking
 * therefore means changing flags there and calling Refresh. It has to follow Initialize, which
 * replaces the rows with unmarked ones. Taps leave through the subjects in `_context`.
 */
#include "popups/inventory/popup_inventory_list_view.h"

#include <unordered_map>

#include "master/hero_masters.h"
#include "ui/kit/popup_kit.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(PopupInventoryListViewItem);
REGISTER_COMPONENT(PopupInventoryListView);

namespace {

constexpr int HighestEquipGrade = 5;

}  // namespace

std::unordered_map<int64_t, int> HeroIdsByWornPiece() {
  std::unordered_map<int64_t, int> heroIds;
  for (auto& [heroId, worn] : UserCharacterUseCase().GetEquippedListWithHeroId())
    for (auto uid : worn)
      if (uid != 0) heroIds.emplace(uid, heroId);
  return heroIds;
}

void ShowMemoryPiece(ItemIconView& icon, const UserItemModel& piece) {
  int needed = piece.Data.Master->MaxAmount;
  if (auto hero = ItemIconView::CheckMemoryPiece(piece.Data))
    icon.Initialize(*hero, piece.Count, needed);
  else
    icon.Initialize(piece.Data, piece.Count, needed);
}

// ── One place ──

void PopupInventoryListViewItem::UpdateData(const PopupInventoryData& data,
                                            const PopupInventoryContext& context) {
  auto item = data.ItemData;
  bool isMemoryPiece = item && item->Data.Master->InvenType == "MemoryPiece";
  // One place can be filled repeatedly with different rows, so each part is shown or hidden anew;
  // otherwise the former content would stay visible.
  Ui::Show(_equipView, data.EquipModel != nullptr);
  Ui::Show(_itemView, item && !isMemoryPiece);
  Ui::Show(_pieceIconView, isMemoryPiece);
  Ui::Show(_emptySetting, data.IsEmpty);
  if (data.IsEmpty) {
    Ui::Look(_emptySetting, data.IsLast ? 1 : 0);
    OnTap(_slotPlusBtn, this, [taps = context.SubjectClickExpand] { taps.Publish(); });
  } else if (data.EquipModel && _equipView) {
    ShowEquip(data);
    OnTap(_equipView, this,
          [taps = context.SubjectClickEquip, piece = data.EquipModel] { taps.Publish(piece); });
  } else if (auto& icon = isMemoryPiece ? _pieceIconView : _itemView; item && icon) {
    if (isMemoryPiece)
      ShowMemoryPiece(*icon, *item);
    else
      icon->Initialize(*item);
    // The dot appears once the pieces suffice: with 20 needed, at 20 but not at 19. For other
    // items it is switched off explicitly.
    icon->SetRedDot(isMemoryPiece && item->Count >= item->Data.Master->MaxAmount);
    icon->SetSelect(data.IsSelect);
    OnTap(icon, this, [taps = context.SubjectClickItem, item] { taps.Publish(item); });
  }
}

void PopupInventoryListViewItem::ShowEquip(const PopupInventoryData& data) {
  auto& piece = *data.EquipModel;
  auto& icon = *_equipView;
  icon.Initialize(piece.DataEquip);
  icon.ShowLockMarker(piece.IsLock);
  icon.ActiveDimmed(data.IsDisable);
  icon.ShowMarker(false);
  // NotiType is read as a set of bits. The dot is for pieces that a hero wears and that have an
  // empty sub skill slot.
  if (static_cast<int>(data.NotiType) & static_cast<int>(E_InventoryNotiType::EmpySkillSlot))
    icon.ShowRedDot(piece.RevenantIdx != 0 && piece.IsEmptySubSkillSlot());
  icon.LoadEquippedCharacterIcon(data.EquippedHeroId != 0 ? RevenantMaster::Get(data.EquippedHeroId)
                                                          : nullptr);
  icon.Select(data.IsSelect);
  icon.SetSelect(data.IsSelect, true);
}

// ── The grid ──

void PopupInventoryListView::Initialize(const HeldEquips& equipModels, const EquipGridOptions& options) {
  // Has to be set before the rows are built, as both fusion checks below read it.
  _fusionableList = options.FusionableList;
  auto heroIds = HeroIdsByWornPiece();
  std::vector<PopupInventoryData> rows;
  // A fusion list takes precedence over the sale: with one, being barred from fusion decides the
  // dimming and SellMode has no say.
  for (auto& piece : equipModels) {
    auto wearer = heroIds.find(piece->Uid);
    rows.push_back(
        {.EquipModel = piece,
         .EquippedHeroId = wearer == heroIds.end() ? 0 : wearer->second,
         .IsDisable = _fusionableList ? IsBarredFromFusion(*piece) : options.SellMode && piece->IsLock,
         .IsFusionable = IsInFusionableList(*piece),
         .NotiType = options.NotiType});
  }
  // 12 pieces and 18 free places make 30 rows, and the offer makes 31. A negative count adds none.
  rows.resize(rows.size() + static_cast<size_t>(std::max(0, options.EmptySlotCount)), {.IsEmpty = true});
  if (options.HasExpandRow) rows.push_back({.IsEmpty = true, .IsLast = true});
  ShowRows(std::move(rows), options.SelectEquipModel);
}

void PopupInventoryListView::Initialize(const HeldItems& itemModels) {
  std::vector<PopupInventoryData> rows;
  for (auto& item : itemModels) rows.push_back({.ItemData = item});
  ShowRows(std::move(rows), nullptr);
}

void PopupInventoryListView::ShowRows(std::vector<PopupInventoryData> rows, const HeldEquip& first) {
  // Compared before `_items` is replaced. If 2 of 12 pieces in 30 slots are sold, 10 pieces, 20
  // free places and the offer still make 31 rows, so the list is only refreshed and `first` is
  // ignored.
  bool keepsItsPlace = !rows.empty() && rows.size() == _items.size();
  _items = std::move(rows);
  if (keepsItsPlace) return List().Refresh();
  auto fill = [this](PopupInventoryListViewItem& row, Unit, int index) {
    row.UpdateData(_items.at(static_cast<size_t>(index)), _context);
  };
  // The units only tell the list how many places there are; the content comes from `_items`
  // through `fill`. A `first` that isn't in the grid gives -1 and so begins at the top.
  List().Show<PopupInventoryListViewItem>(std::vector<Unit>(_items.size()), fill,
                                          first ? std::max(0, IndexOf(*first)) : 0);
}

int PopupInventoryListView::IndexOf(const UserEquipModel& equip) const {
  auto row = std::ranges::find_if(
      _items, [&](auto& row) { return row.EquipModel && row.EquipModel->Uid == equip.Uid; });
  return row == _items.end() ? -1 : static_cast<int>(row - _items.begin());
}

bool PopupInventoryListView::IsInFusionableList(const UserEquipModel& equip) const {
  return _fusionableList && std::ranges::find(*_fusionableList, equip.Uid) != _fusionableList->end();
}

// Being in the list isn't enough: a locked piece or one of the highest grade is barred as well.
// Without a list nothing is barred.
bool PopupInventoryListView::IsBarredFromFusion(const UserEquipModel& equip) const {
  return _fusionableList &&
         (!IsInFusionableList(equip) || equip.IsLock || equip.Grade() == HighestEquipGrade);
}

void PopupInventoryListView::SelectItem(const UserEquipModel& equip, bool isSelect) {
  // A piece that isn't in the grid changes no flag.
  if (int index = IndexOf(equip); index >= 0) _items[static_cast<size_t>(index)].IsSelect = isSelect;
  List().Refresh();
}

void PopupInventoryListView::SelectItem(const UserItemModel& item, bool isSelect) {
  for (auto& row : _items)
    if (row.ItemData && row.ItemData->ItemId == item.ItemId) row.IsSelect = isSelect;
  List().Refresh();
}

void PopupInventoryListView::SelectItems(const HeldEquips& equips) {
  for (auto& row : _items) row.IsSelect = row.EquipModel && HasPiece(equips, *row.EquipModel);
  List().Refresh();
}

void PopupInventoryListView::SelectFusionItem(const HeldEquips& models) {
  for (auto& row : _items) {
    if (!row.EquipModel) continue;
    auto& piece = *row.EquipModel;
    // One or two chosen models keep the pieces with the same EquipId undimmed, while other
    // unmarked ones are dimmed. From three models on nothing more is wanted, so all unmarked
    // pieces are dimmed. With no models the dimming goes back to what the fusion list bars.
    bool isWanted = models.size() <= 2 &&
                    std::ranges::find(models, piece.EquipId, &UserEquipModel::EquipId) != models.end();
    row.IsSelect = HasPiece(models, piece);
    row.IsDisable = models.empty() ? IsBarredFromFusion(piece) : !row.IsSelect && !isWanted;
    row.IsFusionable = !row.IsSelect && (models.empty() || isWanted) && IsInFusionableList(piece);
  }
  List().Refresh();
}

HeldEquips PopupInventoryListView::SelectAllItems() const {
  HeldEquips pieces;
  for (auto& row : _items)
    if (row.EquipModel && !row.EquipModel->IsLock && !row.IsDisable && !row.IsSelect)
      pieces.push_back(row.EquipModel);
  return pieces;
}

void PopupInventoryListView::ScrollTo(int index) {
  // An index out of range is ignored, so callers can pass the -1 of IndexOf, or the last index of
  // an empty grid, without a check.
  if (index >= 0 && index < std::ssize(_items))
    List().UpdateSelection(index, {.Mode = ScrollSnapMode::TopLeft});
}

void PopupInventoryListView::KeepPiecesInSight() {
  // Pieces come before the free places, so this count also bounds their indices: they are 0 to
  // `pieces` - 1.
  auto pieces = static_cast<int>(std::ranges::count_if(_items, [](auto& row) { return !row.IsEmpty; }));
  // The list also has rows that have just left at its upper end.
  float passed = List()._contentRectTransform->anchoredPosition.y;
  // Positions run downwards as negative numbers. Scrolled by 400, a row at -300 has passed the
  // upper end (300 is not above 400), while one at -500 is still in sight and ends the search.
  for (int i = 0; i < pieces; ++i)
    if (auto* row = List().RowAt(i); row && -row->Rectangle()->anchoredPosition.y > passed) return;
  ScrollTo(pieces - 1);
}

void PopupInventoryListView::UpdateSelectItem(const UserEquipModel& equip) { ScrollTo(IndexOf(equip)); }

void PopupInventoryListView::UpdateEquipModel(HeldEquip equip) {
  // `equip` must not be null. The row is found by uid, so the new model takes the place of the old
  // one; for an unknown uid nothing is replaced or scrolled.
  int index = IndexOf(*equip);
  if (index >= 0) _items[static_cast<size_t>(index)].EquipModel = std::move(equip);
  ScrollTo(index);
}

}  // namespace Korvane
