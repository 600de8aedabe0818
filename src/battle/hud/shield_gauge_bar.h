#pragma once

#include "framework/presentation/widgets/ease_value_view.h"

namespace Korvane {

// What is left of a shield, and what was just lost.
class ShieldGaugeBar : public Component {
  COMPONENT(ShieldGaugeBar, Component)
  SETTINGS((Ptr<Gauge>, _gauge), (Ptr<Gauge>, _hitGauge))
 public:
  void Initialize();  // full
  void UpdateGauge(float rate);
  Task<> UpdateGaugeAsync(float rate);  // ends when nothing of it moves any more
};

}  // namespace Korvane
