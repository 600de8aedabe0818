#pragma once

#include "engine/draw/line_renderer.h"
#include "engine/draw/particle_system.h"
#include "framework/framework.h"

namespace Korvane {

// Makes particle effects last longer or shorter.
class ParticleTimeCustomizer : public Component {
  COMPONENT(ParticleTimeCustomizer, Component)
  SETTINGS((std::vector<Ptr<ParticleSystem>>, _durations),
           (std::vector<Ptr<ParticleSystem>>, _startLifeTimes), (float, TimeRate, 2.0f))
 protected:
  void OnCreated() override;
};

// Clears a trail, so that an effect used again draws no streak from its last place.
class TrailClearForDeactivate : public Component {
  COMPONENT(TrailClearForDeactivate, Component)
  SETTINGS((Ptr<TrailRenderer>, _trail))  // without one, that of the same object
 protected:
  void OnActivated() override;
};

}  // namespace Korvane
