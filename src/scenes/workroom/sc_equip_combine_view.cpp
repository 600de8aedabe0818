/*
 * Lets the player put together one equipment fusion from a filtered list and publishes it once its
 * slots are full. A tapped piece becomes the base, clears the board if it is the base already, or
 * goes into or out of a slot. The list draws from the view's board through a pointer, so changes
 * go to the board first and are drawn afterwards. A filter that excludes the base makes the list
 * ask the view to clear the board.
 */
#include "scenes/workroom/sc_equip_combine_view.h"

#include "popups/inventory/popup_inventory_list_view.h"

namespace Korvane {

REGISTER_COMPONENT(ScEquipCombineInventoryView);
REGISTER_COMPONENT(ScEquipCombineRecipeCard);
REGISTER_COMPONENT(ScEquipCombineView);

// ── The list ──

void ScEquipCombineInventoryView::Initialize(const EquipBoard& board) {
  _board = &board;
  _filterEquipment->OnChangeEquipType()
      .Subscribe([this](E_EquipType type) { ChangeFilter(type, _curGrade); })
      .AddTo(*this);
  _filterEquipment->OnChangeGrade()
      .Subscribe([this](E_EquipGrade grade) { ChangeFilter(_curEquipType, grade); })
      .AddTo(*this);
}

void ScEquipCombineInventoryView::ChangeFilter(E_EquipType type, E_EquipGrade grade) {
  LogTrace("Click Equip Type : {}, Current Grade : {}", EnumName(type), EnumName(grade));
  SoundExtension::Play(E_Se::Touch);
  // The base stays only where the player has just asked for its own type or rarity.
  auto base = _board->Base;
  // Only one of the two filters differs per call. If the type has changed, the base must be of the
  // new type; otherwise the grade was tapped, and the base's rarity must have the same number.
  // This has to be worked out before _curEquipType is overwritten below.
  bool keepsBase =
      base && (type != _curEquipType ? base->DataEquip->EquipType == type
                                     : static_cast<int>(base->Rarity()) == static_cast<int>(grade));
  _curEquipType = type;
  _curGrade = grade;
  // The list is drawn on either path: the view answers the event by clearing the board, which
  // calls ShowList. The filter fields must be set by then.
  if (base && !keepsBase)
    OnBaseFilteredOut.Publish();
  else
    ShowList();
}

void ScEquipCombineInventoryView::SetPieces(const HeldEquips& pieces) {
  auto wearers = HeroIdsByWornPiece();
  auto bases = EquipFusion::Bases(pieces);
  _items.clear();
  // Pieces without data are left out, as the filter and the cards read DataEquip without asking.
  for (auto& piece : pieces)
    if (piece->DataEquip) _items.push_back({piece, wearers[piece->Uid], !bases.contains(piece->Uid)});
  // Descending, with true above false: possible bases come first, then the higher grade, rarity,
  // level and id.
  std::ranges::stable_sort(_items, std::greater(), [](auto& row) {
    auto& piece = *row.EquipData;
    return std::tuple(!row.IsDisable, piece.Grade(), piece.Rarity(), piece.Level, piece.EquipId);
  });
}

std::vector<ScEquipInventoryData> ScEquipCombineInventoryView::Rows() const {
  auto rows = _items;
  std::erase_if(rows, [&](auto& row) {
    return ObjFilterEquipment::Filter({row.EquipData}, _curEquipType, _curGrade).empty();
  });
  if (!_board->Base) return rows;

  // The order of these values matters twice: rows are sorted by it, and whatever comes after
  // Material is dimmed. So worn materials stand right behind the free ones but can't be chosen.
  enum Place { TheBase, Material, WornMaterial, Other };
  auto placeOf = [&](const ScEquipInventoryData& row) {
    auto& piece = *row.EquipData;
    if (_board->IsBase(piece)) return TheBase;
    if (!_board->Base->IsMaterial(piece)) return Other;
    return piece.RevenantIdx == 0 ? Material : WornMaterial;
  };
  // Stable, so within each place the order from SetPieces remains.
  std::ranges::stable_sort(rows, {}, placeOf);
  for (auto& row : rows) row.IsDisable = placeOf(row) > Material;
  return rows;
}

void ScEquipCombineInventoryView::ShowList() {
  _list->Show<EquipIconView>(
      Rows(), [this](EquipIconView& icon, const ScEquipInventoryData& row) { ShowRow(icon, row); });
}

void ScEquipCombineInventoryView::ShowRow(EquipIconView& icon, const ScEquipInventoryData& row) {
  auto piece = row.EquipData;
  // The base counts as held, so on a full board it and the placed materials stay bright, and can
  // be tapped to undo the choice.
  bool isChosen = _board->Holds(*piece), isDimmed = row.IsDisable || (_board->IsReady() && !isChosen);
  icon.InitializeAsync(piece).Forget();
  icon.LoadEquippedCharacterIcon(RevenantMaster::Get(row.EquippedHeroId));
  icon.SetSelect(isChosen, _board->IsBase(*piece));
  icon.SetEnable(isDimmed);
  // Unlike in the hero list, a dimmed piece isn't published, so there is no preview of a base that
  // lacks materials. The handler keeps the state as drawn, which is why the marks are refreshed
  // after each change of a slot.
  OnTap(&icon, this, [this, piece, isDimmed] {
    if (!isDimmed) OnClickEquip.Publish(piece);
  });
}

// ── The board ──

void ScEquipCombineRecipeCard::ShowNotUsed() {
  // For a card beyond the number of materials that the base takes.
  Ui::Hide(_selectCard);
  Ui::Show(_emptyCard);
  _emptyCard->SetEmpty();
  _emptyCard->SetNotUse(true);
}

void ScEquipCombineRecipeCard::Show(const Shared<DataEquip>& asked, const HeldEquip& placed) {
  Ui::Show(_emptyCard, !placed);
  Ui::Show(_selectCard, placed != nullptr);
  if (placed) return _selectCard->Initialize(placed->DataEquip);
  _emptyCard->Initialize(asked, true);
  // An open slot shows the kind of piece asked for, not a certain one, so it has no level. The
  // mark that ShowNotUsed may have left is taken off again.
  _emptyCard->HideLevelText();
  _emptyCard->SetNotUse(false);
  _emptyCard->SetEnable(true);
}

void ScEquipCombineView::Initialize() {
  BindHelp(E_GuideType::CraftEquipCombine);
  _inventoryView->Initialize(_board);
  OnTap(_inventoryView->OnClickEquip, this, &ScEquipCombineView::SetEquipCard);
  OnTap(_inventoryView->OnBaseFilteredOut, this, &ScEquipCombineView::ClearSelectCard);
  OnTap(_mainCard, this, &ScEquipCombineView::ClearSelectCard);
  OnTap(_resultCard, this, &ScEquipCombineView::ClearSelectCard);
  OnTap(_combineBtn, this, [this] {
    if (_board.IsReady()) OnClickEquipCombine.Publish(_board.Set());
  });
  OnTap(_autoCombineBtn, this, [this] {
    if (_autoCombine.empty()) return Ui::Toast("UI_WORKROOM_TXT_EQUIP_FUSION_TOASTMSG_01");
    OnClickAutoCombine.Publish(_autoCombine);
  });
}

void ScEquipCombineView::UpdateInventoryView(HeldEquips pieces) {
  // Stored before the board is cleared or a base is chosen, since ShowSlots searches these pieces
  // for the material to picture.
  _equipModels = std::move(pieces);
  _autoCombine = EquipFusion::Propose(_equipModels, GlobalConfigMaster::GetInt("EquipEvolutionMaxCount", 0));
  ShowAutoButton(!_autoCombine.empty(), UserEquipUseCase().CanFusion());
  _inventoryView->SetPieces(_equipModels);
  ClearSelectCard();
}

void ScEquipCombineView::ClearSelectCard() {
  _board = {};
  ShowBoard();
}

void ScEquipCombineView::SetEquipCard(const HeldEquip& piece) {
  if (_board.IsBase(*piece)) return ClearSelectCard();
  if (!_board.Base) {
    // The slots start out null, one for each material needed. A base that needs two gets two open
    // slots, and the board is ready when both are filled.
    _board = {piece, HeldEquips(static_cast<size_t>(piece->MaterialsNeeded()))};
    return ShowBoard();
  }
  // With slots {A, null}, a tap on A releases it and places nothing, while a tap on B gives {A,
  // B}. On a full board a further piece finds no open slot and is ignored.
  auto open = std::ranges::find(_board.Slots, nullptr);
  if (!_board.Release(*piece) && open != _board.Slots.end()) *open = piece;
  ShowSlots();
}

void ScEquipCombineView::ShowBoard() {
  _inventoryView->ShowList();
  ShowSlots();
  auto base = _board.Base;
  if (!base) return;
  auto result = EquipFusion::Preview(*base);
  _mainCard->Initialize(base->DataEquip);
  // Where no preview exists, the base itself is shown as the result.
  _resultCard->Initialize((result ? result : base)->DataEquip);
}

void ScEquipCombineView::ShowSlots() {
  ShowProgress(_board.Base != nullptr, _board.IsReady());
  _inventoryView->ShowMarks();
  // Without a base there is no material to look up, and ShowProgress has just hidden the recipe.
  if (!_board.Base) return;
  // A base always has materials: the list offers no other.
  auto asked =
      *std::ranges::find_if(_equipModels, [&](auto& piece) { return _board.Base->IsMaterial(*piece); });
  // With four cards and two slots, cards 0 and 1 show their slots, and 2 and 3 are marked as not
  // used. One matching piece is enough for all open slots, as only its data is drawn.
  for (size_t i = 0; i < _recipeCards.size(); ++i) {
    if (i >= _board.Slots.size()) {
      _recipeCards[i]->ShowNotUsed();
      continue;
    }
    _recipeCards[i]->Show(asked->DataEquip, _board.Slots[i]);
    // Tapping a filled card sends its piece through SetEquipCard again, which releases it. The
    // piece is captured by value, so each redraw binds the current one.
    OnTap(_recipeCards[i]->_selectCard, this, [this, placed = _board.Slots[i]] { SetEquipCard(placed); });
  }
}

}  // namespace Korvane
