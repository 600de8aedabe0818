#pragma once

#include <map>

#include "data/enums/game_enums.h"
#include "userdata/equipment/user_equip_model.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

using HeldEquip = Shared<UserEquipModel>;
using HeldEquips = std::vector<HeldEquip>;
using HeldItem = Shared<UserItemModel>;
using HeldItems = std::vector<HeldItem>;

// Select is never shown: it is the choice of rarities to sell.
ENUM(E_InventoryTabType, Equipable, Consumable, Piece, Etc, Select);
ENUM(E_InventoryNotiType, None, LevelUp, Fusion, New = 4, EmpySkillSlot = 8);  // flags
ENUM(InventorySortFilterType, Grade, Weapon);

// Five flags for each kind: flag i stands for the grade, or the type of equipment, i + 1. Where none is set,
// everything passes. Those of a sale stand for rarities, and with none set nothing is chosen.
using InventoryFilter = std::map<InventorySortFilterType, std::vector<bool>>;

// By its uid: each reading of the account gives new models.
inline bool HasPiece(const HeldEquips& pieces, const UserEquipModel& piece) {
  return std::ranges::find(pieces, piece.Uid, &UserEquipModel::Uid) != pieces.end();
}

// False only for a weapon of another kind.
inline bool CanWield(E_WeaponType weaponType, const UserEquipModel& piece) {
  auto weapon = piece.GetDataWeapon();
  return !weapon || weapon->WeaponType == weaponType;
}

inline E_ButtonType ButtonTypeOf(bool isUsable) {
  return isUsable ? E_ButtonType::Enable : E_ButtonType::Disable;
}

}  // namespace Korvane
