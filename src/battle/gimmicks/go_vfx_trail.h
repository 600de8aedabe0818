#pragma once

#include "battle/rules/battle_field_object.h"

namespace engine {
class ParticleSystem;
}

namespace Korvane {

// Turns flat particles the way its carrier looks, or else its own object, each time it is shown.
class GoVfxTrail final : public BattleFieldObject {
  COMPONENT(GoVfxTrail, BattleFieldObject)
  SETTINGS((std::vector<Ptr<engine::ParticleSystem>>, _targetParticles))
 protected:
  void OnActivated() override;
};

}  // namespace Korvane
