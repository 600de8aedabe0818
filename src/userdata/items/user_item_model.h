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
  void Add(int count) { Count += count; }
  void Remove(int count) { Count -= count; }

  DataItem Data;
};

class UserItemUseCase : public UseCase<UserItemModel, &RepositoryMain::Item> {
 public:
  using UseCase::GetModel;
  using UseCase::Set;
  using UseCase::UseCase;

  // Without those that are used up.
  std::vector<ModelPtr> GetAll() const;
  // The held stack of the first item of that type; null where it isn't held.
  ModelPtr GetModel(E_ItemType itemType) const;

  void Set(UserItemEntity entity);
  void Update(const UserItemModel& model) { Set(model); }
  // Stores the count that the server's reply tells, and gives the stack as it is then.
  ModelPtr Update(const ItemPacket& item) { return SetCount(item.ItemId, item.Amount); }
  ModelPtr Update(const ItemRewardPacket& item) { return SetCount(item.ItemId, item.TotalValue); }
  std::vector<ModelPtr> Update(const std::vector<ItemRewardPacket>& items);

  // The count of each single stack that this use case stores, changed or not.
  Subject<int64_t> OnUpdateCount;

 private:
  ModelPtr SetCount(int itemId, int count);
};

}  // namespace Korvane
