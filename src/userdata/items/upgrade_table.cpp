/*
 * Adds up costs by item id, one entry for each item, and checks whether the account can pay them
 * all. Rows reach AddItem and RemoveItem through ItemIdOf, which brings both ways of naming an
 * item down to an id.
 */
#include "userdata/items/upgrade_table.h"

#include <charconv>

namespace Korvane {

int UpgradeTable::ItemIdOf(const NullableString& rewardType, const NullableString& needItem) {
  if (rewardType == EnumName(RewardType::Goods)) return ItemMaster::OfType(needItem)->id;
  int id = 0;
  auto* end = needItem.data() + needItem.size();
  // The whole text must be a number: for "12a" parsing stops at the a, short of the end, and this
  // throws.
  if (needItem.empty() || std::from_chars(needItem.data(), end, id).ptr != end)
    throw FormatError(fmt::format("\"{}\" is no item", needItem));
  return id;
}

DataItem* UpgradeTable::Find(int itemId) {
  auto item = std::ranges::find(NeedItems, itemId, &DataItem::ItemId);
  return item == NeedItems.end() ? nullptr : &*item;
}

void UpgradeTable::AddItem(int itemId, int count) {
  if (itemId == 0) return;
  if (auto* item = Find(itemId))
    item->Count += count;
  else
    NeedItems.emplace_back(itemId, count);
}

void UpgradeTable::RemoveItem(int itemId, int count) {
  if (auto* item = Find(itemId)) item->Count -= count;
}

int UpgradeTable::GetItemCount(E_ItemType itemType) const {
  auto item = std::ranges::find(NeedItems, itemType, &DataItem::ItemType);
  return item == NeedItems.end() ? 0 : item->Count;
}

bool UpgradeTable::IsHaveItem(const UserItemUseCase& items, const UserDataModel& account) const {
  return std::ranges::all_of(NeedItems, [&](auto& need) {
    if (!need.Master) return false;  // nobody can have it
    auto held = items.GetModel(need.ItemId);
    // What isn't held as an item is looked up among the account's currencies, by its type.
    return (held ? held->Count : account.GetCurrencyAmount(need.ItemType)) >= need.Count;
  });
}

}  // namespace Korvane
