#include "data/rewards/data_reward.h"

#include "data/equipment/data_cosmetic.h"
#include "data/equipment/data_item.h"
#include "data/enums/server_enums.h"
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
      return Show(RevenantMaster::Get(id), "Atlas_IconEquipped");
    case RewardType::Equipment:
      return Show(EquipMaster::Get(id), "Atlas_IconEquip");
    case RewardType::Item: {
      DataItem item(id, Count());
      return Show(item, item.Master ? item.Master->ItemType : "");
    }
    case RewardType::Cosmetic: {
      DataCosmetic cosmetic(id);
      return Show(cosmetic, cosmetic.Master ? cosmetic.Master->Type : "");
    }
    default:
      return Show(DataItem(id, Count()), Master->TargetType());
  }
}

template <class T>
void DataReward::Show(const Row<T>& target, std::string atlas) {
  if (!target) return;
  Name = LocalizeText(target->NameKey);
  Desc = LocalizeText(target->DescKey);
  Icon = target->Icon;
  SpriteAtlas = std::move(atlas);
}

template <class T>
void DataReward::Show(const T& target, std::string_view type) {
  ReadEnum(type, Type);
  Name = target.Name();
  Desc = target.Desc();
  Location = target.Location();
  Icon = target.Icon();
  SpriteAtlas = target.SpriteAtlas();
}

}  // namespace Korvane
