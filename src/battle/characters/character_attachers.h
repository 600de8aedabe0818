#pragma once

#include "data/enums/common_enums.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class DataCharacterHero;
class DataEquipWeapon;

// Puts a hero's weapon in its hand, in battle and in the lobby.
class CharacterWeaponAttacher final : public Component {
  COMPONENT(CharacterWeaponAttacher, Component)
  SETTINGS((Ptr<Object>, _baseWeapon))  // that the model comes with
 public:
  // Without a weapon the hands are empty.
  Task<> InitializeAsync(Shared<DataEquipWeapon> dataEquipWeapon, Ptr<Object> characterRoot);
  Task<> ChangeAsync(Shared<DataEquipWeapon> dataEquipWeapon);

  Ptr<Object> Weapon, SubWeapon;
  Ptr<Object> ShootPoint;                                     // of the weapon, or null
  Object* UniqueWeapon() const { return _uniqueRoot.Get(); }  // that only this hero's model has
  bool isUniqueWeapon() const { return _uniqueRoot != nullptr; }

 private:
  void ProcessWeaponAnimationStructure();
  void DropBones();

  Ptr<Object> _characterRoot, _rigRoot;
  Ptr<Object> _weaponRoot, _subWeaponRoot;  // with a place for each kind of weapon
  Ptr<Object> _uniqueRoot;
  Shared<DataEquipWeapon> _wanted;             // by the last change
  std::vector<Ptr<Object>> _weaponTransforms;  // bones of the weapon that have moved to the hero's rig
};

// Puts a hat on a hero in place of its own.
class CharacterHatAttacher final : public Component {
  COMPONENT(CharacterHatAttacher, Component)
  SETTINGS((Ptr<Object>, _baseHatTrm), (Ptr<Object>, _attachRoot))
 public:
  void Initialize(Shared<DataCharacterHero> hero);
  Task<> EquipAsync(std::string prefabName);
  void UnEquip();

  Ptr<Object> CurrentHat;

 private:
  Shared<DataCharacterHero> _hero;
};

}  // namespace Korvane
