#pragma once

#include "data/equipment/data_item.h"
#include "master/equip_masters.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

// The items that levels of a piece of equipment take. Throws for a row that names no item.
struct DataEquipLevel {
  explicit DataEquipLevel(Row<EquipLevelMaster> master) : Master(std::move(master)) { Add(*Master); }

  void Add(const EquipLevelMaster& row) { AddItem(std::stoi(row.Param1), row.Param2); }
  // The id 0 stands for none.
  void AddItem(int itemId, int count);
  bool IsHaveItem(const UserItemUseCase& items) const;

  Row<EquipLevelMaster> Master;
  std::vector<DataItem> NeedItems;
  int NeedCoin = 0;
};

}  // namespace Korvane
