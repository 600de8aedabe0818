#pragma once

#include "scenes/heroes/equip_list_view.h"
#include "scenes/scene_kit.h"
#include "ui/lists/sort_and_filter.h"

namespace Korvane {

// A tap on one of a hero's slots, or on a piece in the list.
struct EquipClick {
  E_EquipSlot Slot = E_EquipSlot::Invalid;  // that was tapped, or takes the piece
  HeroScreens::PiecePtr Equip;              // null for an empty slot
  bool IsWorn = false;                      // by this hero
};

class ScCharacterEquipsViewItem final : public EquipViewItem {
  COMPONENT(ScCharacterEquipsViewItem, EquipViewItem)
  SETTINGS((E_EquipSlot, _equipSlot), (Ptr<Object>, _chosen))
 public:
  Stream<EquipClick> OnClick() const;
  void ShowRedDot(bool isShow) { _iconView->ShowRedDot(isShow); }
};

// A hero's seven slots, with a red dot where something can be improved. One is marked: the last that was
// tapped.
class ScCharacterEquipsView final : public Component {
  COMPONENT(ScCharacterEquipsView, Component)
  SETTINGS((std::vector<Ptr<ScCharacterEquipsViewItem>>, _equipViews), (Ptr<UIButton>, _compareButton))
 public:
  Stream<EquipClick> OnClick() const;
  // The marked slot.
  Stream<E_EquipSlot> OnClickCompare() const;
  // The marked one where the piece fits: there are two for rings.
  E_EquipSlot SlotFor(const UserEquipModel& piece) const;
  Task<> InitializeAsync(HeroScreens::HeroPtr hero);

 protected:
  void OnCreated() override;

 private:
  void Mark(E_EquipSlot slot);

  E_EquipSlot _marked = E_EquipSlot::Weapon;
};

// The equipment tab of the hero screen: the slots, and the bag to fill them from.
class ScCharacterEquipmentView final : public Component {
  COMPONENT(ScCharacterEquipmentView, Component)
  SETTINGS((Ptr<EquipListView>, _equipListView), (Ptr<UIButton>, _autoMountBtn), (Ptr<UIButton>, _unMountBtn),
           (Ptr<ObjFilterEquipment>, _filterEquipment), (Ptr<ScCharacterEquipsView>, _characterEquipsView))
 public:
  Stream<EquipClick> OnClickEquip() const;
  Stream<Unit> OnClickAutoMount() const { return _autoMountBtn->OnClickEvent(); }
  Stream<Unit> OnClickUnMount() const { return _unMountBtn->OnClickEvent(); }

  // The hero's slots.
  Task<> InitializeAsync(HeroScreens::HeroPtr characterModel);
  // Takes what the list can show, and shows all of it.
  Task<> InitializeAsync_EquipmentList(HeroScreens::Pieces equipModels);
  // Only what fits the slot, by rarity; everything for Invalid.
  Task<> Initialize_EquipmentListAsync(HeroScreens::HeroPtr userCharacterModel, E_EquipSlot slot);

 protected:
  void OnCreated() override;

 private:
  void Sort(E_InventorySort sortType);

  HeroScreens::Pieces _equipModels;
  HeroScreens::HeroPtr _userCharacterModel;
  E_EquipSlot _listedSlot = E_EquipSlot::Invalid;
};

}  // namespace Korvane
