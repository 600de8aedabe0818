/*
 * Turns a dropped piece of equipment into a DataEquip from its id and level.
 */
#include "data/run/run_raw_data.h"

#include "data/equipment/data_equip.h"

namespace Korvane {

Shared<DataEquip> DropInfo::GetDataEquip() const {
  if (ItemType == E_ItemType::Equip) return DataEquip::Create(ItemId, ItemValue);
  LogError("GetDataEquip ItemType invalid");
  return nullptr;
}

}  // namespace Korvane
