#pragma once

#include "data/enums/server_enums.h"
#include "engine/reflect/type.h"

namespace Korvane {

// One reward granted by the server. `Data` is the JSON text of the record that belongs to `Type`.
struct RewardPacket {
  FIELDS((std::string, Cause), (RewardType, Type), (Korvane::CauseType, CauseType), (std::string, Data))
};

struct ExpPacket {
  FIELDS((Korvane::ExpType, ExpType), (bool, IsLevelup), (int, NowLevel), (int, NowExp), (int, Value))
};

struct GoodsRewardPacket {
  FIELDS((Korvane::GoodsType, GoodsType), (int, Value), (int64_t, TotalValue))
};

struct ItemRewardPacket {
  FIELDS((int, ItemId), (Korvane::ItemType, ItemType), (int, Value), (int, TotalValue), (int64_t, RegTime))
};

struct AdmissionTicketRewardPacket {
  FIELDS((int64_t, TicketIdx), (AdmissionTicketType, TicketType), (int, Value), (int, TotalValue),
         (int64_t, ChargeRemainTime))

  // The item that stands for this ticket; 0 for none.
  int GetItemId() const;
};

struct CosmeticRewardPacket {
  FIELDS((int, CosmeticID))
};

struct InventorySlotRewardPacket {
  FIELDS((Korvane::InventoryType, InventoryType), (int, Value), (int, TotalValue))
};

// The account's balances.
struct GoodsBagPacket {
  FIELDS((int64_t, Coin), (int64_t, MoonStone), (int64_t, Onyx), (int64_t, Karma), (int64_t, MemoryShard),
         (int64_t, OblivionShard))
};

struct ItemPacket {
  FIELDS((int, ItemId), (Korvane::ItemType, ItemType), (int, Amount), (int64_t, RegTime))
};

struct AdmissionTicketPacket {
  FIELDS((AdmissionTicketType, Type), (int, Amount), (int64_t, NextChargeTime))

  int GetItemId() const;
};

// What is left today of the limited recharges.
struct DailyUseLimitPacket {
  FIELDS((uint8_t, ElixirChargeByGem), (uint8_t, ElixirChargeByAd), (uint8_t, AdventureCountByAd),
         (uint8_t, AdventureCountByElixir), (uint8_t, GloomriftContinueCountByAd), (int64_t, RemainTime))
};

// The meaning of the parameters depends on the reward's type.
struct MailRewardData {
  FIELDS((Korvane::RewardType, RewardType), (int, Param1), (int, Param2), (int, Param3), (int, Param4))
};

// `AttachedItems` is a JSON array of MailRewardData.
struct MailPacket {
  FIELDS((int64_t, MailIdx), (Korvane::MailType, MailType), (std::string, Title), (std::string, Message),
         (std::string, AttachedItems), (int64_t, RegTime), (int64_t, ExpireTime), (int64_t, ReadTime))
};

}  // namespace Korvane
