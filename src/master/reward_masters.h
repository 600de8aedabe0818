#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Reward of a reward set.
struct RewardMaster : MasterBase<int, RewardMaster> {
  FIELDS((int, Id), (int, GroupKey), (int, AssetId), (NullableString, RewardType), (NullableString, param1),
         (int, param2), (int, param3), (int, param4))

  const NullableString& TargetId() const { return param1; }
  const NullableString& TargetType() const { return param1; }
  int Count() const { return param2; }
  int Min() const { return param2; }
  int Level() const { return param2; }
  int Max() const { return param3; }
  int Bonus() const { return param4; }
  int Total() const { return param2 + param4; }
};

// Item or currency.
struct ItemMaster : MasterBase<int, ItemMaster> {
  FIELDS((int, id), (NullableString, ItemType), (NullableString, InvenType), (int, MaxAmount), (bool, Usable),
         (NullableString, Name), (NullableString, NameKey), (int, Grade), (NullableString, SpriteAtlas),
         (NullableString, Icon), (NullableString, Desc), (NullableString, DescKey),
         (NullableString, LocationKey))

  // The first row whose ItemType is that E_ItemType's name, such as "Coin"; null when there is none.
  static Row<ItemMaster> OfType(const NullableString& itemType) {
    return First<&ItemMaster::ItemType>(itemType);
  }
};

// Profile image or profile frame.
struct CosmeticMaster : MasterBase<int, CosmeticMaster> {
  FIELDS((int, Id), (NullableString, Type), (NullableString, Name), (NullableString, NameKey), (int, Grade),
         (NullableString, Desc), (NullableString, DescKey), (NullableString, SpriteAtlas),
         (NullableString, Icon), (NullableString, LocationKey))
};

// What using one consumable item does.
struct ConsumableApplyMaster : MasterBase<int, ConsumableApplyMaster> {
  FIELDS((int, Id), (NullableString, ApplyType), (NullableString, CheckInventoryType), (int, ApplyValue))
};

// Entry of a random pool of a usable item.
struct ConsumeItemRandomRewardMaster : MasterBase<int, ConsumeItemRandomRewardMaster> {
  FIELDS((int, id), (int, GroupKey), (NullableString, RewardType), (int, param1), (int, param2),
         (int, param3), (int, param4), (int, Rate /*‰*/))

  int TargetId() const { return param1; }
  int Count() const { return param2; }
};

// Reward given to a new account.
struct AccountInitialRewardMaster : MasterBase<int, AccountInitialRewardMaster> {
  FIELDS((int, Id), (NullableString, RewardType), (NullableString, param1), (NullableString, param2),
         (NullableString, param3), (NullableString, param4), (NullableString, Region))
};

}  // namespace Korvane
