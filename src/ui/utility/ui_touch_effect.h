#pragma once

#include "engine/draw/particle_system.h"
#include "framework/framework.h"

namespace Korvane {

// Sparks where the first finger comes down.
class UITouchEffect : public Component {
  COMPONENT(UITouchEffect, Component)
  SETTINGS((Ptr<ParticleSystem>, _touchEffectParticleSystem))
 protected:
  void OnFrame() override;
};

}  // namespace Korvane
