#pragma once

#include "data/equipment/data_cosmetic.h"
#include "data/equipment/data_equip.h"
#include "data/equipment/data_item.h"
#include "data/rewards/reward_base.h"

namespace Korvane {

namespace RewardExtension {

// From what the server granted. Null, with an error, where its text can't be read or its kind is unknown.
Reward ToRewardBase(const RewardPacket& packet);

// The reward as one of its kinds: Get<RewardGoods>(reward). Null for another kind.
template <class T>
Shared<T> Get(const Reward& reward) {
  return std::dynamic_pointer_cast<T>(reward);
}

// How it is shown; null for rewards that are shown otherwise.
Shared<DataItem> GetDataItem(const Reward& reward);
Shared<DataEquip> GetDataEquip(const Reward& reward);
Shared<DataCosmetic> GetDataCosmetic(const Reward& reward);

// The server pays room by room and letter by letter. Here each currency, ticket and item comes once.
std::vector<Reward> SummedUp(const std::vector<Reward>& rewards);

}  // namespace RewardExtension

// Rewards that the tables promise.
namespace RewardMasterExtension {

// Null for a null row, and, with an error, for one whose kind can't be promised.
Reward ToRewardBase(const Row<RewardMaster>& row);
// The rewards of one set, in the order of the table.
std::vector<Reward> ToRewardBases(int groupKey);

inline Shared<DataItem> ToDataItem(const Row<RewardMaster>& row) {
  return RewardExtension::GetDataItem(ToRewardBase(row));
}
inline Shared<DataEquip> ToDataEquip(const Row<RewardMaster>& row) {
  return RewardExtension::GetDataEquip(ToRewardBase(row));
}
inline Shared<DataCosmetic> ToDataCosmetic(const Row<RewardMaster>& row) {
  return RewardExtension::GetDataCosmetic(ToRewardBase(row));
}

}  // namespace RewardMasterExtension

// What is attached to a mail.
namespace MainRewardExtension {

// One of an unknown kind has only its type: it can still be collected.
Reward ToRewardBase(const MailRewardData& data);
std::vector<Reward> ToRewardBase(const MailPacket& mail);

}  // namespace MainRewardExtension

}  // namespace Korvane
