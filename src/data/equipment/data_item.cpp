/*
 * Finds the row that stands for an item, currency, ticket or the like and pairs it with a count
 * for display. The constructors differ in how they find the row, by id or by item type name, and
 * end in the one that takes a row. Without a row the count stays 0 and the texts are empty.
 */
#include "data/equipment/data_item.h"

#include <fmt/ranges.h>

#include "engine/core/text.h"
#include "framework/upward.h"

namespace Korvane {

DataItem::DataItem(Row<ItemMaster> master, int count) : Master(std::move(master)) {
  if (!Master) return;
  Count = count;
  ReadEnum(Master->ItemType, ItemType);
}

DataItem::DataItem(int itemId, int count) : DataItem(ItemMaster::GetOrDefault(itemId), count) {
  if (Master)
    ItemId = itemId;
  else
    LogError("not found item id : {}", itemId);
}

DataItem::DataItem(const std::string& itemType, int count) : DataItem(ItemMaster::OfType(itemType), count) {
  if (Master)
    ItemId = Master->id;
  else
    LogError("not found item type : {}", itemType);
}

DataItem::DataItem(const RewardMaster& reward)
    : DataItem(ItemMaster::GetOrDefault(reward.AssetId), reward.Count()) {
  // Kept even if there is no row for it.
  ItemId = reward.AssetId;
}

// "Item" with "7" and "30" gives 30 of item 7; "Goods" with "Coin" and "500" looks up the type
// Coin. Fewer than two parameters, or no number where one is due, throws for these types.
DataItem::DataItem(std::string_view rewardType, const std::vector<std::string>& param) {
  auto type = TryParseEnum<RewardType>(rewardType);
  if (type == RewardType::Item) {
    int itemId = std::stoi(param.at(0));
    *this = DataItem(ItemMaster::GetOrDefault(itemId), std::stoi(param.at(1)));
    ItemId = itemId;
  } else if (type == RewardType::Exp || type == RewardType::Goods || type == RewardType::AdmissionTicket) {
    *this = DataItem(ItemMaster::OfType(param.at(0)), std::stoi(param.at(1)));
  }
}

std::string DataItem::Name() const { return Master ? LocalizeText(Master->NameKey) : ""; }
std::string DataItem::Desc() const { return Master ? LocalizeText(Master->DescKey) : ""; }
std::string DataItem::Location() const { return Master ? LocalizeAll(Master->LocationKey) : ""; }

std::string DataItem::SpriteAtlas() const {
  return Master && !Master->SpriteAtlas.IsNull() ? Master->SpriteAtlas : "Atlas_IconBasics";
}

std::string LocalizeAll(std::string_view keys) {
  std::vector<std::string> texts = Split(keys, ';');
  for (auto& text : texts) text = LocalizeText(text);
  return fmt::format("{}", fmt::join(texts, " "));
}

}  // namespace Korvane
