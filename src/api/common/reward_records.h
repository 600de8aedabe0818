#pragma once

#include "data/enums/game_enums.h"
#include "data/rewards/reward_model.h"
#include "engine/reflect/type.h"

namespace Api::Model {

// What is gained, in the forms of the older interface.
struct Stamina {
  FIELDS((E_StaminasType, Type), (int, CurPoint), (int, MaxPoint), (int, StampTime), (int, BuyCountDayMax),
         (int, BuyCountDayCur), (int, BuyCountDayRemainTime), (int, AdBuyCountDayMax))
};
struct UserItem {
  FIELDS((int, ItemIdx), (int, Count), (int, TotalCount))
};
struct UserHero {
  using Worn = std::map<E_EquipSlot, int64_t>;
  FIELDS((int64_t, Uid), (int, HeroId), (int, Level), (Worn, Equips), (int, PieceCount), (bool, IsActive),
         (int, AscensionLevel), (int, SkinId))
};
struct UserEquip {
  FIELDS((int64_t, Uid), (int, EquipId), (int, Level), (std::vector<int>, SubSkills), (bool, IsLock))
};
struct CharacterPiece {
  FIELDS((int, GainCount), (int, HasCount), (uint64_t, Uid), (uint32_t, HeroId), (bool, IsLuckyBonus))
};

// These throw std::overflow_error for a number that doesn't fit its field, and std::out_of_range for a
// stamina of fewer than five values.
Stamina ToStamina(const RewardModel& reward);
UserItem ToUserItem(const RewardModel& reward);
UserHero ToUserHero(const RewardModel& reward);
UserEquip ToUserEquip(const RewardModel& reward);
CharacterPiece ToCharacterPiece(const RewardModel& reward);

}  // namespace Api::Model

namespace Korvane {

struct ItemModel {
  E_ItemType Type{};
  int Id = 0;
  int Count = 0;
};

// The items that stand for the kinds of stamina. Both throw std::out_of_range for any other value.
struct ItemTypeConvert {
  static E_ItemType ToItemType(E_StaminasType type);
  static E_StaminasType ToStaminaType(E_ItemType type);
};

}  // namespace Korvane
