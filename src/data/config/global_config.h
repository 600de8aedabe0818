#pragma once

#include "data/enums/server_enums.h"
#include "engine/reflect/type.h"

// What the global configuration table holds as JSON. GlobalConfigMaster::GetDataAtJson<BingoConfig>() reads
// the row named like the record, or like what a list of them holds.
namespace Korvane {

struct QuicklyPickup {
  FIELDS((int, GainRewardMultiful),    // idle time that one collection pays out
         (int, LimitCountForStamina),  // a day
         (int, NeedStamina), (int, LimitCountForAd))
};
// The idle reward; times in minutes.
struct AdventureConfig {
  FIELDS((Korvane::QuicklyPickup, QuicklyPickup), (int, MinPickupTime), (int, MaxTime))
};

struct BingoConfig {
  FIELDS((int, MaxTileOpenCount), (int, RewardExpireDays), (int, EventItemRefund))
};

// The price of rolling a piece's options anew while so many of them are locked.
struct ChangeEquipmentOption {
  FIELDS((int, LockedOption), (Korvane::RewardType, RewardType), (int, Param1), (int, Param2))
};

// Entries a day of the limited contents.
struct DailyBattleResetCount {
  FIELDS((int, InitCount), (int, ChargeCountByAd))
};

struct EquipSubSkillCount {
  FIELDS((std::string, Rarity), (int, SkillCount))
};

// `ExpandNotice` free slots should be left when a battle starts.
struct InventoryConfig {
  FIELDS((std::string, InventoryType), (int, DefaultSlotCount), (int, IncreaseCount),
         (std::string, GoodsType), (int, IncreaseCost), (int, MaxSlotCount), (int, ExpandNotice))
};

struct RefreshTime {
  FIELDS((std::string, DayOfWeek), (std::string, Time))
};
struct RefreshCost {
  FIELDS((int, RefreshCount), (int, NeedMoonstone))
};
struct KarmaShopConfig {
  FIELDS((Korvane::RefreshTime, RefreshTime), (int, PaidRefreshLimitCount), (int, DrawProductCount),
         (std::vector<Korvane::RefreshCost>, RefreshCost))
};

struct LevelUnLockCost {
  FIELDS((std::string, GoodsType), (int, NeedValue))
};
struct SeasonPassConfig {
  FIELDS((int, LevelupNeedExp), (Korvane::LevelUnLockCost, LevelUnLockCost))
};

}  // namespace Korvane
