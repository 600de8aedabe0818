#pragma once

#include "framework/upward.h"
#include "master/hero_masters.h"

namespace Korvane {

// How a hero looks. One whose row is missing changes nothing.
struct DataHeroSkin {
  explicit DataHeroSkin(int skinId) : SkinId(skinId), Master(HeroSkinMaster::GetOrDefault(skinId)) {
    if (!Master) LogError("not found skin id : {}", skinId);
  }

  std::string Name() const { return Master ? LocalizeText(Master->NameKey) : ""; }
  std::string Desc() const { return Master ? LocalizeText(Master->DescKey) : ""; }

  int SkinId;
  Row<HeroSkinMaster> Master;
};

}  // namespace Korvane
