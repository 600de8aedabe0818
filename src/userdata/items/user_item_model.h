#pragma once

#include "data/equipment/data_item.h"
#include "data/rewards/reward_base.h"
#include "userdata/repositories/use_case.h"

namespace Korvane {

// A held stack of one item.
struct UserItemModel : UserItemEntity {
  explicit UserItemModel(const UserItemEntity& entity) : UserItemEntity(entity), Data(ItemId, Count) {}
  // The stack shown as a gain; null for a kind of item that is never gained.
  Reward ToRewardItem() const;

  DataItem Data;
};

class UserItemUseCase : public UseCase<UserItemModel, &RepositoryMain::Item> {
 public:
  using UseCase::GetModel;
  using UseCase::Update;
  using UseCase::UseCase;

  // Without those that are used up.
  std::vector<ModelPtr> GetAll() const;
  // The held stack of the first item of that type; null where it isn't held.
  ModelPtr GetModel(E_ItemType itemType) const;

  // What is held after the server's reply, as it is stored now.
  ModelPtr Update(const ItemPacket& item) { return SetCount(item.ItemId, item.Amount); }
  ModelPtr Update(const ItemRewardPacket& item) { return SetCount(item.ItemId, item.TotalValue); }
  std::vector<ModelPtr> Update(const std::vector<ItemRewardPacket>& items);

 private:
  ModelPtr SetCount(int itemId, int count);
};

}  // namespace Korvane
