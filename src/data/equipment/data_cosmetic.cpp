/*
 * Looks up a cosmetic's row by id and answers for its texts and atlas, with empty texts where
 * there is no row.
 */
#include "data/equipment/data_cosmetic.h"

#include "data/equipment/data_item.h"
#include "framework/upward.h"

namespace Korvane {

DataCosmetic::DataCosmetic(int cosmeticId) : Master(CosmeticMaster::GetOrDefault(cosmeticId)) {
  if (Master) {
    CosmeticId = cosmeticId;
    ReadEnum(Master->Type, CosmeticType);
  } else {
    LogError("not found cosmetic id : {}", cosmeticId);
  }
}

std::string DataCosmetic::Name() const { return Master ? LocalizeText(Master->NameKey) : ""; }
std::string DataCosmetic::Desc() const { return Master ? LocalizeText(Master->DescKey) : ""; }
std::string DataCosmetic::Location() const { return Master ? LocalizeAll(Master->LocationKey) : ""; }

std::string DataCosmetic::SpriteAtlas() const {
  // A missing row and a null column both fall back to this atlas.
  return Master && !Master->SpriteAtlas.IsNull() ? Master->SpriteAtlas : "Atlas_CharacterStory";
}

}  // namespace Korvane
