/*
 * Scales the timing of listed particle systems once, at creation, and empties a trail at each
 * activation.
 */
#include "core/effects/effect_adjusters.h"

namespace Korvane {

REGISTER_COMPONENT(ParticleTimeCustomizer);
REGISTER_COMPONENT(TrailClearForDeactivate);

void ParticleTimeCustomizer::OnCreated() {
  auto change = [](auto& systems, auto apply) {
    for (auto& system : systems) {
      if (!system) continue;
      system->Stop();
      apply(*system);
      system->Play();
    }
  };
  // Each list scales its own value: at rate 2, a duration of 1.5 becomes 3. A system in both lists
  // restarts twice.
  change(_durations, [this](ParticleSystem& system) { system.duration *= TimeRate; });
  change(_startLifeTimes, [this](ParticleSystem& system) { system.startLifetime *= TimeRate; });
}

void TrailClearForDeactivate::OnActivated() {
  if (!_trail) _trail = Get<TrailRenderer>();
  if (_trail) _trail->Clear();
}

}  // namespace Korvane
