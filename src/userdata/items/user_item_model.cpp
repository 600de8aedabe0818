/*
 * Reads and writes the account's items and turns a held item into the reward that would show it.
 * All writes here go through Set, which stores the entity and then tells the subscribers of
 * OnUpdateCount.
 */
#include "userdata/items/user_item_model.h"

namespace Korvane {

Reward UserItemModel::ToRewardItem() const {
  if (!Data.Master) return nullptr;
  auto& kind = Data.Master->ItemType;
  // The type's name is tried against one enum after another, and the first that knows it decides
  // the class of the reward; a name that none knows gives null.
  if (auto type = TryParseEnum<ItemType>(kind))
    return std::make_shared<RewardItem>(
        ItemRewardPacket{.ItemId = ItemId, .ItemType = *type, .Value = Count, .TotalValue = Count});
  if (auto type = TryParseEnum<GoodsType>(kind))
    return std::make_shared<RewardGoods>(
        GoodsRewardPacket{.GoodsType = *type, .Value = Count, .TotalValue = Count});
  if (auto type = TryParseEnum<ExpType>(kind))
    return std::make_shared<RewardExp>(ExpPacket{.ExpType = *type, .NowExp = Count, .Value = Count});
  if (auto type = TryParseEnum<AdmissionTicketType>(kind))
    return std::make_shared<RewardAdmissionTicket>(AdmissionTicketRewardPacket{
        .TicketIdx = ItemId, .TicketType = *type, .Value = Count, .TotalValue = Count});
  return nullptr;
}

std::vector<UserItemUseCase::ModelPtr> UserItemUseCase::GetAll() const {
  std::vector<ModelPtr> models;
  for (auto& entity : _repository->GetAll()) {
    // An item that is used up may still be stored with a count of 0, and isn't listed.
    if (entity->Count > 0) models.push_back(ModelOf(entity));
  }
  return models;
}

UserItemUseCase::ModelPtr UserItemUseCase::GetModel(E_ItemType itemType) const {
  auto row = ItemMaster::OfType(EnumName(itemType));
  return row ? GetModel(row->id) : nullptr;
}

void UserItemUseCase::Set(UserItemEntity entity) {
  // Stored before publishing, so that a subscriber who reads the item back finds the new count.
  _repository->Set(entity);
  OnUpdateCount.Publish(entity.Count);
}

std::vector<UserItemUseCase::ModelPtr> UserItemUseCase::Update(const std::vector<ItemRewardPacket>& items) {
  std::vector<ModelPtr> models;
  for (auto& item : items) models.push_back(Update(item));
  return models;
}

UserItemUseCase::ModelPtr UserItemUseCase::SetCount(int itemId, int count) {
  // Replaces the whole entity: fields other than these two get their defaults.
  Set({.Count = count, .ItemId = itemId});
  return GetModel(itemId);
}

}  // namespace Korvane
