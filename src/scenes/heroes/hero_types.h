#pragma once

#include "popups/inventory/inventory_types.h"
#include "userdata/heroes/user_character_use_case.h"

// What the screens of heroes and of their equipment hand to each other.
namespace Korvane::HeroScreens {

using HeroPtr = Shared<UserCharacterModel>;
using PiecePtr = Shared<UserEquipModel>;
using Heroes = std::vector<HeroPtr>;
using Pieces = std::vector<PiecePtr>;

}  // namespace Korvane::HeroScreens
