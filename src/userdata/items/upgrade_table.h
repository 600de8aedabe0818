#pragma once

#include "userdata/account/user_data_model.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

// What one or more levels of a hero or a piece of equipment cost together, by the rows of
// RevenantLevelTableMaster or EquipLevelMaster. These throw for a row that names no item.
class UpgradeTable {
 public:
  UpgradeTable() = default;
  template <class Costs>
  explicit UpgradeTable(const Costs& rows) {
    Add(rows);
  }

  template <class Costs>
  void Add(const Costs& rows) {
    for (auto& row : rows) AddItem(ItemIdOf(row->RewardType, row->Param1), row->Param2);
  }
  // An item that isn't needed any more stays with a count of 0.
  template <class Costs>
  void Remove(const Costs& rows) {
    for (auto& row : rows) RemoveItem(ItemIdOf(row->RewardType, row->Param1), row->Param2);
  }
  void AddItem(int itemId, int count);
  void RemoveItem(int itemId, int count);

  // 0 for a type that isn't needed.
  int GetItemCount(E_ItemType itemType) const;
  bool IsHaveItem(const UserItemUseCase& items, const UserDataModel& account) const;

  std::vector<DataItem> NeedItems;

 private:
  // A currency is named by its type, everything else by its id.
  static int ItemIdOf(const NullableString& rewardType, const NullableString& needItem);
  DataItem* Find(int itemId);
};

}  // namespace Korvane
