/*
 * Wraps one cosmetic row, found by id or by the id in a reward packet, for display. The accessors
 * check for a missing row, so an unknown cosmetic yields empty texts and an empty icon instead of
 * a failed access.
 */
#pragma once

#include "data/equipment/data_item.h"

namespace Korvane {

// A picture or a frame for the player's profile.
struct DataCosmetic {
  explicit DataCosmetic(int cosmeticId) : Master(CosmeticMaster::GetOrDefault(cosmeticId)) {
    if (!Master) return LogError("not found cosmetic id : {}", cosmeticId);
    CosmeticId = cosmeticId;
    ReadEnum(Master->Type, CosmeticType);
  }
  explicit DataCosmetic(const CosmeticRewardPacket& data) : DataCosmetic(data.CosmeticID) {}

  std::string Name() const { return Master ? LocalizeText(Master->NameKey) : ""; }
  std::string Desc() const { return Master ? LocalizeText(Master->DescKey) : ""; }
  // Where it is obtained.
  std::string Location() const { return Master ? LocalizeAll(Master->LocationKey) : ""; }
  std::string SpriteAtlas() const {
    return Master && !Master->SpriteAtlas.IsNull() ? Master->SpriteAtlas : "Atlas_CharacterStory";
  }
  std::string Icon() const { return Master ? Master->Icon : ""; }

  Row<CosmeticMaster> Master;
  // Stays 0 when no row was found.
  int CosmeticId = 0;
  E_CosmeticType CosmeticType{};
};

}  // namespace Korvane
