#pragma once

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "data/enums/server_enums.h"
#include "data/packets/reward_packets.h"
#include "engine/core/color.h"

namespace Korvane {

// On the ground, where up is forward.
glm::vec3 ConvertWorldVector(E_Direction4 direction);
// On the screen and on the grid of tiles.
glm::vec3 ConvertWorld2DVector(E_Direction4 direction);
glm::vec3 ConvertWorld2DVector(E_Direction8 direction);
glm::ivec3 ConvertWorld2DVectorInt(E_Direction4 direction);

E_Direction4 ReverseDirection(E_Direction4 direction);
E_RoomStartPosition ConvertRoomStartPosition(E_Direction4 direction);
// The centre counts as up.
E_Direction4 ConvertDirection4(E_RoomStartPosition position);

E_EquipType ConvertEquipType(E_EquipSlot slot);
// A ring goes to the left; what can't be worn counts as a weapon.
E_EquipSlot ConvertEquipSlot(E_EquipType type);
// As ConvertEquipSlot, but no type at all gives no slot.
E_EquipSlot ConvertEquipSlotInvalid(E_EquipType type);

// The server counts its slots from 1, with 0 for "not worn".
E_EquipSlot ToEquipSlot(EquipSlotType slot);
EquipSlotType ToEquipSlot(E_EquipSlot slot);
EquipSlotType ToEquipSlot(E_EquipType type);
E_EquipType ToEquipType(EquipSlotType slot);

Color ConvertColor(E_ReinforceColor color);

// A member's name, or the text its enum gives it by an overload of DescriptionOf, with the argument for {0}.
template <DescribedEnum E>
std::string ToDescription(E value, std::string_view argument = {}) {
  if constexpr (requires { DescriptionOf(value); }) {
    std::string_view text = DescriptionOf(value);
    if (!text.empty()) return fmt::format(fmt::runtime(text), argument);
  }
  return EnumName(value);
}
inline std::string_view DescriptionOf(E_StorehouseType type) {
  return type == E_StorehouseType::LevelUp ? "Character" : "";
}

// A short number: 1234567 → "1M", without rounding up. The type says from where on thousands count as K.
std::string ToKMB(int64_t number, bool isThousandsSeparator, E_NUMBER_SUFFIX_TYPE suffixType);

// What is held now, told like a reward that gave nothing.
ItemRewardPacket ToItemRewardPacket(const ItemPacket& item);
std::vector<ItemRewardPacket> ToItemRewardPacket(const std::vector<ItemPacket>& items);

}  // namespace Korvane
