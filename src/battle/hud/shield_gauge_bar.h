#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// What is left of a shield.
class ShieldGaugeBar : public Component {
  COMPONENT(ShieldGaugeBar, Component)
 public:
  void UpdateGauge(float rate);
  Task<> UpdateGaugeAsync(float rate);  // ends when it shows it
};

}  // namespace Korvane
