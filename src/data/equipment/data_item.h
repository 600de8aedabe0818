#pragma once

#include "data/enums/common_enums.h"
#include "data/packets/reward_packets.h"
#include "master/reward_masters.h"

namespace Korvane {

// A number of one item or currency, to be shown. One whose row is missing has no texts and counts as 0.
class DataItem {
 public:
  DataItem(int itemId, int count);
  // Leaves `ItemId` 0; the id is that of the row.
  DataItem(Row<ItemMaster> master, int count);
  explicit DataItem(const RewardMaster& reward);
  explicit DataItem(const ItemPacket& data) : DataItem(data.ItemId, data.Amount) {}
  // From a reward as the tables write it: its type's name, then which item or currency, and how many. Empty
  // for the types that are no items.
  DataItem(std::string_view rewardType, const std::vector<std::string>& param);

  // Experience, currencies, tickets and slots have items that stand for them.
  explicit DataItem(const ItemRewardPacket& data) : DataItem(data.ItemId, data.Value) {}
  explicit DataItem(const GoodsRewardPacket& data) : DataItem(EnumName(data.GoodsType), data.Value) {}
  explicit DataItem(const ExpPacket& data) : DataItem(EnumName(data.ExpType), data.Value) {}
  explicit DataItem(const AdmissionTicketRewardPacket& data)
      : DataItem(EnumName(data.TicketType), data.Value) {}
  explicit DataItem(const AdmissionTicketPacket& data) : DataItem(EnumName(data.Type), data.Amount) {}
  explicit DataItem(const InventorySlotRewardPacket& data)
      : DataItem(EnumName(data.InventoryType), data.Value) {}

  std::string Name() const;
  std::string Desc() const;
  // Where it is obtained.
  std::string Location() const;
  std::string SpriteAtlas() const;
  std::string Icon() const { return Master ? Master->Icon : ""; }

  Row<ItemMaster> Master;
  int ItemId = 0;
  E_ItemType ItemType{};
  int Count = 0;

 private:
  DataItem(const std::string& itemType, int count);
};

// The texts of several keys, separated by ';' there and by a blank here.
std::string LocalizeAll(std::string_view keys);

}  // namespace Korvane
