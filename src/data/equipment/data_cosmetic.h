#pragma once

#include "data/enums/common_enums.h"
#include "data/packets/reward_packets.h"
#include "master/reward_masters.h"

namespace Korvane {

// A picture or a frame for the player's profile. One whose row is missing has no texts and no icon.
class DataCosmetic {
 public:
  explicit DataCosmetic(int cosmeticId);
  explicit DataCosmetic(const CosmeticRewardPacket& data) : DataCosmetic(data.CosmeticID) {}

  std::string Name() const;
  std::string Desc() const;
  // Where it is obtained.
  std::string Location() const;
  std::string SpriteAtlas() const;
  std::string Icon() const { return Master ? Master->Icon : ""; }

  Row<CosmeticMaster> Master;
  int CosmeticId = 0;
  E_CosmeticType CosmeticType{};
};

}  // namespace Korvane
