#pragma once

#include "engine/ui/dropdown.h"
#include "engine/ui/toggle.h"
#include "userdata/equipment/user_equip_model.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {

// What stands above a list of equipment or heroes and says which are shown, and in what order. A screen keeps
// the choices itself, and after each change shows Sort(Filter(all, …), …).
class ObjFilterBase : public Component {
  COMPONENT_BASE(ObjFilterBase, Component)
  SETTINGS((Ptr<Dropdown>, _sortDropdown), (Ptr<Toggle>, _sortOrder))
 public:
  // Brings the options into the player's language; their texts in the template are keys.
  void Initialize();
  Ptr<Dropdown> SortDropdown() const { return _sortDropdown; }
  // The option chosen: the kind of order.
  Stream<int> OnClickSortDropdown() const { return _sortDropdown ? _sortDropdown->Changes() : Stream<int>(); }
  Stream<bool> OnClickSortOrder() const { return _sortOrder ? _sortOrder->Changes() : Stream<bool>(); }

 protected:
  // The value of each toggle that is switched on.
  template <class T>
  static Stream<T> Choices(std::initializer_list<std::pair<Ptr<Toggle>, T>> toggles) {
    Stream<T> all;
    for (auto& [toggle, value] : toggles)
      if (toggle)
        all = all.Merge(
            toggle->Changes().Filter([](bool on) { return on; }).Map([value](bool) { return value; }));
    return all;
  }
};

class ObjFilterEquipment : public ObjFilterBase {
  COMPONENT(ObjFilterEquipment, ObjFilterBase)
  SETTINGS((Ptr<Toggle>, _equipAll), (Ptr<Toggle>, _equipWeapon), (Ptr<Toggle>, _equipArmor),
           (Ptr<Toggle>, _equipHat), (Ptr<Toggle>, _equipRing), (Ptr<Toggle>, _equipNecklace),
           (Ptr<Toggle>, _gradeAll), (Ptr<Toggle>, _gradeN), (Ptr<Toggle>, _gradeR), (Ptr<Toggle>, _gradeSR),
           (Ptr<Toggle>, _gradeSSR), (Ptr<Toggle>, _gradeUR))
 public:
  using List = std::vector<Shared<UserEquipModel>>;

  // Default stands for all.
  Stream<E_EquipType> OnChangeEquipType() const;
  Stream<E_EquipGrade> OnChangeGrade() const;

  static List Filter(const List& list, E_EquipType equipType, E_EquipGrade grade);
  // By rarity, what a given hero wears comes first, or last where ascending. Throws for a kind of order that
  // there isn't.
  static List Sort(const List& list, E_InventorySort sortType, bool isDescending,
                   const UserCharacterModel* userCharacterModel = nullptr);
};

class ObjFilterRevenent : public ObjFilterBase {
  COMPONENT(ObjFilterRevenent, ObjFilterBase)
  SETTINGS((Ptr<Toggle>, _weaponAll), (Ptr<Toggle>, _weaponSword), (Ptr<Toggle>, _weaponStaff),
           (Ptr<Toggle>, _weaponBook), (Ptr<Toggle>, _weaponGun), (Ptr<Toggle>, _weaponBlunt),
           (Ptr<Toggle>, _attributeAll), (Ptr<Toggle>, _attributeFire), (Ptr<Toggle>, _attributeWater),
           (Ptr<Toggle>, _attributeElec))
 public:
  using List = std::vector<Shared<UserCharacterModel>>;

  // Default and Neutral stand for all.
  Stream<E_WeaponType> OnChangeWeaponType() const;
  Stream<E_ElementType> OnChangeAttribute() const;

  static List Filter(const List& list, E_WeaponType weaponType, E_ElementType attribute);
  static List Sort(const List& list, E_MateSort sortType, bool isDescending);
};

}  // namespace Korvane
