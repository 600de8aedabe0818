/*
 * Translates between the game's enums, from directions to vectors, and from numbers and items to
 * the forms in which they are shown. Enums that share names but not numbers are matched by name,
 * while those with the same order are cast or shifted by one. The functions keep no state, and the
 * enum conversions report no error: a value without a counterpart becomes a fallback, often the
 * member numbered 0. The equipment functions build on each other, so a change to ConvertEquipSlot
 * also reaches the server's slot numbers.
 */
#include "data/enums/conversions.h"

#include "engine/core/text.h"

namespace Korvane {
namespace {

// The member of the other enum with the same name, or the one numbered 0.
template <class To, class From>
To ByName(From value) {
  // Value-initialising an enum gives 0 whether or not that is a sensible answer, so the order of
  // the target enum decides the fallback.
  return TryParseEnum<To>(EnumName(value)).value_or(To{});
}

}  // namespace

glm::vec3 ConvertWorldVector(E_Direction4 direction) {
  auto flat = ConvertWorld2DVector(direction);
  // The screen's y becomes the ground's z, so Up gives (0, 0, 1).
  return {flat.x, 0, flat.y};
}

glm::vec3 ConvertWorld2DVector(E_Direction4 direction) {
  // The cast holds because both enums start with Up, Down, Left, Right in the same order.
  return ConvertWorld2DVector(static_cast<E_Direction8>(direction));
}

glm::vec3 ConvertWorld2DVector(E_Direction8 direction) {
  switch (direction) {
    case E_Direction8::Up:
      return {0, 1, 0};
    case E_Direction8::Down:
      return {0, -1, 0};
    case E_Direction8::Left:
      return {-1, 0, 0};
    case E_Direction8::Right:
      return {1, 0, 0};
    case E_Direction8::LeftUp:
      // Diagonals aren't normalised: their length is about 1.41, against 1 for the straight
      // directions.
      return {-1, 1, 0};
    case E_Direction8::RightUp:
      return {1, 1, 0};
    case E_Direction8::LeftDown:
      return {-1, -1, 0};
    case E_Direction8::RightDown:
      return {1, -1, 0};
  }
  return {0, 0, 0};
}

// Nothing is lost in the conversion to whole numbers, as the components are exactly -1, 0 or 1.
glm::ivec3 ConvertWorld2DVectorInt(E_Direction4 direction) { return ConvertWorld2DVector(direction); }

E_Direction4 ReverseDirection(E_Direction4 direction) {
  switch (direction) {
    case E_Direction4::Up:
      return E_Direction4::Down;
    case E_Direction4::Down:
      return E_Direction4::Up;
    case E_Direction4::Left:
      return E_Direction4::Right;
    case E_Direction4::Right:
      return E_Direction4::Left;
  }
  return E_Direction4::Up;
}

E_RoomStartPosition ConvertRoomStartPosition(E_Direction4 direction) {
  // A cast would be off by one, because Center takes 0 in E_RoomStartPosition and Up is 1 there.
  return ByName<E_RoomStartPosition>(direction);
}

E_Direction4 ConvertDirection4(E_RoomStartPosition position) { return ByName<E_Direction4>(position); }

E_EquipType ConvertEquipType(E_EquipSlot slot) {
  // Both ring slots share one type whose name matches neither, so they are handled before the
  // lookup. Invalid and MaxSlot find no match and become Default.
  if (slot == E_EquipSlot::RingLeft || slot == E_EquipSlot::RingRight) return E_EquipType::Ring;
  return ByName<E_EquipType>(slot);
}

E_EquipSlot ConvertEquipSlot(E_EquipType type) {
  // The side of a ring is lost on the way: RingRight turned into a type and back comes out as
  // RingLeft.
  return type == E_EquipType::Ring ? E_EquipSlot::RingLeft : ByName<E_EquipSlot>(type);
}

E_EquipSlot ConvertEquipSlotInvalid(E_EquipType type) {
  return type == E_EquipType::Default ? E_EquipSlot::Invalid : ConvertEquipSlot(type);
}

// A server value of 0 becomes -1, which is Invalid, and 1 becomes Weapon. The shift relies on both
// enums listing the slots in the same order.
E_EquipSlot ToEquipSlot(EquipSlotType slot) { return static_cast<E_EquipSlot>(static_cast<int>(slot) - 1); }

EquipSlotType ToEquipSlot(E_EquipSlot slot) { return static_cast<EquipSlotType>(static_cast<int>(slot) + 1); }

// Default comes out as the weapon's slot, not as 0, because ConvertEquipSlot falls back to Weapon.
EquipSlotType ToEquipSlot(E_EquipType type) { return ToEquipSlot(ConvertEquipSlot(type)); }

E_EquipType ToEquipType(EquipSlotType slot) { return ConvertEquipType(ToEquipSlot(slot)); }

Color ConvertColor(E_ReinforceColor color) {
  switch (color) {
    case E_ReinforceColor::Blue:
      return Color::blue;
    case E_ReinforceColor::Red:
      return Color::red;
    case E_ReinforceColor::Green:
      return Color::green;
    case E_ReinforceColor::Yellow:
      return Color::yellow;
    case E_ReinforceColor::Orange:
      return Color::magenta;
    case E_ReinforceColor::Cyan:
      return Color::cyan;
  }
  return Color::white;
}

std::string ToKMB(int64_t number, bool isThousandsSeparator, E_NUMBER_SUFFIX_TYPE suffixType) {
  auto text = [&](int64_t n) { return isThousandsSeparator ? GroupDigits(n) : std::to_string(n); };
  // Comparing with -limit avoids negating the number, which would overflow for the smallest
  // int64_t.
  auto reaches = [&](int64_t limit) { return number >= limit || number <= -limit; };
  if (suffixType == E_NUMBER_SUFFIX_TYPE::None) return text(number);
  // The largest unit is tested first, since a billion also reaches the lower limits. Positive
  // numbers stop at "99B".
  if (reaches(1'000'000'000)) return text(std::min<int64_t>(number, 99'999'999'999) / 1'000'000'000) + "B";
  if (reaches(1'000'000)) return text(number / 1'000'000) + "M";
  // 12345 becomes "12K" with K_10 but stays 12345 with K_100, where K starts at 100000.
  if (reaches(suffixType == E_NUMBER_SUFFIX_TYPE::K_10 ? 10'000 : 100'000)) return text(number / 1000) + "K";
  return text(number);
}

ItemRewardPacket ToItemRewardPacket(const ItemPacket& item) {
  return {
      .ItemId = item.ItemId, .ItemType = item.ItemType, .TotalValue = item.Amount, .RegTime = item.RegTime};
}

std::vector<ItemRewardPacket> ToItemRewardPacket(const std::vector<ItemPacket>& items) {
  std::vector<ItemRewardPacket> rewards;
  for (auto& item : items) rewards.push_back(ToItemRewardPacket(item));
  return rewards;
}

}  // namespace Korvane
