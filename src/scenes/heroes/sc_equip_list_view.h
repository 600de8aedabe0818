#pragma once

#include "battle/views/character_3d_view.h"
#include "popups/inventory/inventory_listing.h"
#include "scenes/heroes/equip_list_view.h"
#include "scenes/heroes/sc_equip_list_model.h"
#include "scenes/scene_kit.h"
#include "ui/status/character_status_view.h"
#include "ui/utility/ui_raycast.h"

namespace Korvane {

// The buttons that change between a screen's panels. Any may be missing.
class ObjContentType final : public Component {
  COMPONENT(ObjContentType, Component)
  SETTINGS((Ptr<Button>, _levelUpToRevenant), (Ptr<Button>, _equipmentToRevenant), (Ptr<Button>, _equipment),
           (Ptr<Button>, _levelUp))
 public:
  Stream<Unit> OnRevenant() const {
    return ClicksOf(_levelUpToRevenant).Merge(ClicksOf(_equipmentToRevenant));
  }
  Stream<Unit> OnEquipment() const { return ClicksOf(_equipment); }
  Stream<Unit> OnLevelUp() const { return ClicksOf(_levelUp); }
};

// A hero, what it wears in one slot, and the piece that the player has chosen from the bag below.
class ScEquipListView final : public Component {
  COMPONENT(ScEquipListView, Component)
  SETTINGS((Ptr<EquipListView>, _equipListView), (Ptr<CharacterStatusView>, _characterStatusView),
           (Ptr<UIButton>, _changeButton), (Ptr<UIButton>, _compareButton),
           (Ptr<EquipViewItem>, _equipViewItem), (Ptr<EquipViewItem>, _selectViewItem),
           (Ptr<Character3DView>, _character), (Ptr<UIRaycast>, _characterRaycast),
           (Ptr<Button>, _fusionButton), (Ptr<ObjFilterEquipment>, _filterEquipment),
           (std::vector<Ptr<Object>>, _heroParts))  // hidden without a hero
 public:
  struct Comparison {
    HeroScreens::PiecePtr Chosen;
    HeroScreens::Pieces Candidates;
  };

  Subject<HeroScreens::PiecePtr> OnClickEquip;      // the chosen piece is to be put on
  Subject<HeroScreens::PiecePtr> OnClickEquipIcon;  // a piece has become the chosen one
  Subject<Comparison> OnClickCompareItem;
  Stream<Unit> OnClickFusion() const { return ClicksOf(_fusionButton); }

  // Nothing is chosen afterwards; the filter stays as it is.
  Task<> InitializeAsync(ScEquipListModel model);
  void SelectItem(const HeroScreens::PiecePtr& equipModel);
  // The same without a word to anybody.
  void MarkItem(const HeroScreens::PiecePtr& equipModel);

 protected:
  void OnCreated() override;

 private:
  void Sort();
  void Choose(HeroScreens::PiecePtr piece);
  void Compare();

  ScEquipListModel _model;
  HeroScreens::Pieces _shown;  // filtered and sorted
  InventoryOrder _order;
};

}  // namespace Korvane
