#pragma once

#include "userdata/heroes/user_character_use_case.h"

// What the screens of heroes and of their equipment hand to each other.
namespace Korvane::HeroScreens {

using HeroPtr = std::shared_ptr<UserCharacterModel>;
using PiecePtr = std::shared_ptr<UserEquipModel>;
using Heroes = std::vector<HeroPtr>;
using Pieces = std::vector<PiecePtr>;

// False only for a weapon of another kind.
inline bool CanWield(E_WeaponType weaponType, const UserEquipModel& piece) {
  auto weapon = piece.GetDataWeapon();
  return !weapon || weapon->WeaponType == weaponType;
}

}  // namespace Korvane::HeroScreens
