#pragma once

#include "popups/workroom/fusion_rules.h"
#include "scenes/workroom/fusion_board.h"
#include "ui/lists/sort_and_filter.h"

namespace Korvane {

struct HeroBoard : FusionBoard<UserCharacterModel> {
  std::vector<HeroFusion::Material> Recipe;  // a row for each slot
  bool IsPreview = false;                    // the base lacks materials: its recipe is only shown
};

struct ScCharacterInventoryData {
  FusionHero CharacterData;
  int BattlePower = 0;
  bool IsInTeam = false;
  bool IsDisable = false;
};

// The heroes that are held: first those that can be a base, or the chosen base and those that fit its recipe.
class ScCharacterCombineInventoryView final : public Component {
  COMPONENT(ScCharacterCombineInventoryView, Component)
  SETTINGS((Ptr<ScrollList>, _list), (Ptr<ObjFilterRevenent>, _filterRevenent))
 public:
  Subject<ScCharacterInventoryData> OnClickCharacter;  // also for a dimmed one

  // The board outlives the list.
  void Initialize(const HeroBoard& board);
  void SetHeroes(const FusionHeroes& heroes);
  // From its first row, after a change of the heroes, the base or the filter.
  void ShowList();
  // After a change of the materials.
  void ShowMarks() { _list->Refresh(); }

 private:
  std::vector<ScCharacterInventoryData> Rows() const;
  void ShowRow(CharacterCardView& card, ScCharacterInventoryData row);
  void ChangeFilter(E_WeaponType weapon, E_ElementType element);

  const HeroBoard* _board = nullptr;
  std::vector<ScCharacterInventoryData> _items;  // as they are listed without a base
  E_WeaponType _curWeapon = E_WeaponType::Default;
  E_ElementType _curElement = E_ElementType::Neutral;
};

// A slot for a material, which shows what it asks for while it is open.
class ScCharacterCombineRecipeCard final : public Component {
  COMPONENT(ScCharacterCombineRecipeCard, Component)
  SETTINGS((Ptr<CharacterCardView>, _emptyCard), (Ptr<CharacterCardView>, _selectCard))
 public:
  void Show(const HeroFusion::Material& asked, const FusionHero& placed);
};

class ScCharacterCombineView final : public FusionViewBase {
  COMPONENT(ScCharacterCombineView, FusionViewBase)
  SETTINGS((Ptr<CharacterCardView>, _mainCard), (Ptr<CharacterCardView>, _resultCard),
           (std::vector<Ptr<ScCharacterCombineRecipeCard>>, _recipeCards),
           (Ptr<ScCharacterCombineInventoryView>, _inventoryView))
 public:
  Subject<Api::CombineData<UserCharacterModel>> OnClickCharacterCombine;
  Subject<HeroFusionBatch> OnClickAutoCombine;

  void Initialize();
  // Clears the board.
  void UpdateInventoryView(const FusionHeroes& characterModels);

 private:
  void ClearSelectCard();
  void SetCharacterCard(const ScCharacterInventoryData& row);
  void ChooseBase(const FusionHero& hero, bool isPreview);
  void OnClickedRecipeCard(const FusionHero& hero);
  // A slot that asks for this very hero goes before one that asks for his kind. -1 for none.
  int OpenSlotFor(const UserCharacterModel& hero) const;
  void ShowSlots();

  HeroBoard _board;
  HeroFusionBatch _autoCombine;
};

}  // namespace Korvane
