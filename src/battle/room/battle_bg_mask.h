#pragma once

#include "engine/draw/visual.h"
#include "framework/framework.h"

namespace Korvane {

// Gives an effect of the ground, such as water, the outline of its tile.
class BattleBGMask final : public Component {
  COMPONENT(BattleBGMask, Component)
  SETTINGS((Ptr<WorldVisual>, _targetMaskingParticleSystem))
 public:
  Task<> InitializeAsync(std::string stageAssetName, std::string maskImageName);
};

}  // namespace Korvane
