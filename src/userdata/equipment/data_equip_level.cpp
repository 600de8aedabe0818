/*
 * Adds up what levels cost, with one entry per item id, and compares it with the items held.
 */
#include "userdata/equipment/data_equip_level.h"

namespace Korvane {

void DataEquipLevel::AddItem(int itemId, int count) {
  if (itemId == 0) return;
  // Costs of 5 and 3 become one entry of 8; separate entries would both pass with 5 held.
  auto known = std::ranges::find(NeedItems, itemId, &DataItem::ItemId);
  if (known == NeedItems.end())
    NeedItems.emplace_back(itemId, count);
  else
    known->Count += count;
}

bool DataEquipLevel::IsHaveItem(const UserItemUseCase& items) const {
  return std::ranges::all_of(NeedItems, [&](const DataItem& needed) {
    auto held = items.GetModel(needed.ItemId);
    return held && held->Count >= needed.Count;
  });
}

}  // namespace Korvane
