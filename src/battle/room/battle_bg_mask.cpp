/*
 * Loads a room's mask texture and switches it on in a particle system; without a target or a
 * texture the look stays unchanged.
 */
#include "battle/room/battle_bg_mask.h"

#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(BattleBGMask);

Task<> BattleBGMask::InitializeAsync(std::string stageAssetName, std::string maskImageName) {
  if (!_targetMaskingParticleSystem) co_return;
  auto path = fmt::format("StageAssets/{}/Mask/{}", stageAssetName, maskImageName);
  auto mask = co_await AssetServices::Loader->LoadAsync<Texture>(path);
  if (!mask) {
    LogError("Mask texture path not found : {}", path);
  } else if (_targetMaskingParticleSystem) {
    _targetMaskingParticleSystem->overrides.Set("_Mask_Tex", mask);
    _targetMaskingParticleSystem->overrides.Set("_Mask_On", 1);
  }
}

}  // namespace Korvane
