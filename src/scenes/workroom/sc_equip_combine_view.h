#pragma once

#include "popups/workroom/fusion_rules.h"
#include "scenes/workroom/fusion_board.h"
#include "ui/lists/sort_and_filter.h"

namespace Korvane {

using EquipBoard = FusionBoard<UserEquipModel>;

struct ScEquipInventoryData {
  HeldEquip EquipData;
  int EquippedHeroId = 0;  // in the tables; 0 for nobody
  bool IsDisable = false;
};

// The pieces that are held: first those that can be a base, or the chosen base and its materials.
class ScEquipCombineInventoryView final : public Component {
  COMPONENT(ScEquipCombineInventoryView, Component)
  SETTINGS((Ptr<ScrollList>, _list), (Ptr<ObjFilterEquipment>, _filterEquipment))
 public:
  Subject<HeldEquip> OnClickEquip;  // not for a dimmed one
  Subject<Unit> OnBaseFilteredOut;

  // The board outlives the list.
  void Initialize(const EquipBoard& board);
  void SetPieces(const HeldEquips& pieces);
  // From its first row, after a change of the pieces, the base or the filter.
  void ShowList();
  // After a change of the materials.
  void ShowMarks() { _list->Refresh(); }

 private:
  std::vector<ScEquipInventoryData> Rows() const;
  void ShowRow(EquipIconView& icon, const ScEquipInventoryData& row);
  void ChangeFilter(E_EquipType type, E_EquipGrade grade);

  const EquipBoard* _board = nullptr;
  std::vector<ScEquipInventoryData> _items;  // as they are listed without a base
  E_EquipType _curEquipType = E_EquipType::Default;
  E_EquipGrade _curGrade = E_EquipGrade::Default;
};

// A slot for a material, which shows what it asks for while it is open.
class ScEquipCombineRecipeCard final : public Component {
  COMPONENT(ScEquipCombineRecipeCard, Component)
  SETTINGS((Ptr<EquipIconView>, _emptyCard), (Ptr<EquipIconView>, _selectCard))
 public:
  void ShowNotUsed();
  void Show(const Shared<DataEquip>& asked, const HeldEquip& placed);
};

class ScEquipCombineView final : public FusionViewBase {
  COMPONENT(ScEquipCombineView, FusionViewBase)
  SETTINGS((Ptr<EquipIconView>, _mainCard), (Ptr<EquipIconView>, _resultCard),
           (std::vector<Ptr<ScEquipCombineRecipeCard>>, _recipeCards),
           (Ptr<ScEquipCombineInventoryView>, _inventoryView))
 public:
  Subject<Api::CombineData<UserEquipModel>> OnClickEquipCombine;
  Subject<EquipFusionBatch> OnClickAutoCombine;

  void Initialize();
  // Clears the board.
  void UpdateInventoryView(HeldEquips pieces);
  void ClearSelectCard();

 private:
  void SetEquipCard(const HeldEquip& piece);
  void ShowBoard();
  void ShowSlots();

  EquipBoard _board;
  HeldEquips _equipModels;
  EquipFusionBatch _autoCombine;
};

}  // namespace Korvane
