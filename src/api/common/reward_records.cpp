/*
 * Converts the flat RewardModel, whose Count and ValueArray mean something else for each kind of
 * reward, into the records of the older interface, and maps two kinds of stamina to their items
 * and back. The functions keep no state, and fields that they don't name stay at their defaults.
 */
#include "api/common/reward_records.h"

namespace Korvane {

E_ItemType ItemTypeConvert::ToItemType(E_StaminasType type) {
  if (type == E_StaminasType::Story) return E_ItemType::Elixir;
  if (type == E_StaminasType::SubWorld) return E_ItemType::SubWorldTicket;
  throw std::out_of_range("type");
}

E_StaminasType ItemTypeConvert::ToStaminaType(E_ItemType type) {
  if (type == E_ItemType::Elixir) return E_StaminasType::Story;
  if (type == E_ItemType::SubWorldTicket) return E_StaminasType::SubWorld;
  throw std::out_of_range("type");
}

}  // namespace Korvane

namespace Api::Model {
namespace {

// Throws rather than cutting off bits: 3000000000 doesn't fit an int, and -1 doesn't fit a
// uint64_t.
template <class T>
T Narrowed(int64_t value) {
  if (!std::in_range<T>(value)) throw std::overflow_error(fmt::format("{} doesn't fit its field", value));
  return static_cast<T>(value);
}

}  // namespace

Stamina ToStamina(const RewardModel& reward) {
  auto value = [&](size_t index) { return Narrowed<int>(reward.ValueArray.at(index)); };
  // The last two values stand in the opposite order to the fields: {10, 20, 500, 1, 3} gives
  // CurPoint 10, MaxPoint 20, StampTime 500, BuyCountDayCur 1 and BuyCountDayMax 3.
  return {.Type = ItemTypeConvert::ToStaminaType(reward.Type),
          .CurPoint = value(0),
          .MaxPoint = value(1),
          .StampTime = value(2),
          .BuyCountDayMax = value(4),
          .BuyCountDayCur = value(3)};
}

UserItem ToUserItem(const RewardModel& reward) { return {reward.Id, reward.Count, reward.TotalCount}; }

UserHero ToUserHero(const RewardModel& reward) {
  UserHero hero{.Uid = reward.Uid, .HeroId = reward.Id, .Level = reward.Count};
  // The position is the slot: {70, 0, 90} puts 70 in slot 0 and 90 in slot 2. The 0 gets an entry
  // in slot 1 too.
  for (int slot = 0; auto uid : reward.ValueArray) hero.Equips[static_cast<E_EquipSlot>(slot++)] = uid;
  return hero;
}

UserEquip ToUserEquip(const RewardModel& reward) {
  UserEquip piece{.Uid = reward.Uid, .EquipId = reward.Id, .Level = reward.Count};
  for (auto skill : reward.ValueArray) piece.SubSkills.push_back(Narrowed<int>(skill));
  return piece;
}

CharacterPiece ToCharacterPiece(const RewardModel& reward) {
  return {.GainCount = reward.Count,
          .HasCount = reward.TotalCount,
          .Uid = Narrowed<uint64_t>(reward.Uid),
          .HeroId = Narrowed<uint32_t>(reward.Id)};
}

}  // namespace Api::Model
