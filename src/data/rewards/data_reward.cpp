/*
 * Fills in the texts and the picture of a reward once, when it is constructed from its table row.
 * Heroes and equipment are read straight from their own tables by ShowRow; other kinds go through
 * a DataItem or DataCosmetic and Show. The constructors leave LinkedRewards empty, so it must be
 * filled before GetLinkedRewards gives any lines.
 */
#include "data/rewards/data_reward.h"

#include "data/enums/server_enums.h"
#include "data/equipment/data_cosmetic.h"
#include "data/equipment/data_item.h"
#include "framework/upward.h"
#include "master/equip_masters.h"
#include "master/hero_masters.h"

namespace Korvane {

DataReward::DataReward(int rewardId) : DataReward(RewardMaster::GetOrDefault(rewardId)) {
  if (!Master) LogError("Reward ID not found : {}", rewardId);
}

DataReward::DataReward(Row<RewardMaster> master) : Master(std::move(master)) {
  if (!Master) return;
  int id = Master->AssetId;
  switch (ParseEnum<RewardType>(Master->RewardType)) {
    case RewardType::Revenant:
      ShowRow(RevenantMaster::Get(id), "Atlas_IconEquipped");
      break;
    case RewardType::Equipment:
      ShowRow(EquipMaster::Get(id), "Atlas_IconEquip");
      break;
    case RewardType::Item:
      Show(DataItem(id, Count()));
      break;
    case RewardType::Cosmetic:
      Show(DataCosmetic(id));
      break;
    default:
      Show(DataItem(id, Count()));
      // This must follow Show, which sets Type from the item; the row's own target type is read
      // over it.
      ReadEnum(Master->TargetType(), Type);
  }
}

std::vector<RewardModel> DataReward::GetLinkedRewards() const {
  std::vector<RewardModel> lines;
  // Links go one level deep: the temporary DataReward has no LinkedRewards of its own, and only
  // its own line is taken.
  for (auto& row : LinkedRewards)
    std::ranges::move(DataReward(row).GetLinkedRewardSelf(), std::back_inserter(lines));
  return lines;
}

std::vector<RewardModel> DataReward::GetLinkedRewardSelf() const {
  if (!Master) return {};
  // ShowRow leaves Type unset, so heroes and equipment get theirs from the row here. A text that
  // is no RewardType equals neither and falls back to Type.
  auto kind = TryParseEnum<RewardType>(Master->RewardType);
  auto type = kind == RewardType::Revenant    ? E_ItemType::Revenant
              : kind == RewardType::Equipment ? E_ItemType::Equip
                                              : Type;
  return {{.Type = type, .Id = Master->AssetId, .Count = Count()}};
}

template <class T>
void DataReward::ShowRow(const Row<T>& row, std::string atlas) {
  // Master stays set when the asset is missing, so the reward keeps its id and count but has no
  // texts or icon.
  if (!row) return;
  Name = LocalizeText(row->NameKey);
  Desc = LocalizeText(row->DescKey);
  Icon = row->Icon;
  SpriteAtlas = std::move(atlas);
}

template <class T>
void DataReward::Show(const T& target) {
  // Chosen at compile time. A cosmetic's type is carried over by name, so both enums must spell it
  // alike.
  if constexpr (requires { target.ItemType; })
    Type = target.ItemType;
  else
    ReadEnum(EnumName(target.CosmeticType), Type);
  Name = target.Name();
  Desc = target.Desc();
  Location = target.Location();
  Icon = target.Icon();
  SpriteAtlas = target.SpriteAtlas();
}

}  // namespace Korvane
