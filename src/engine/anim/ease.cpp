/*
 * Maps an ease to one of tweeny's easing functions through a table indexed by the enum's value.
 * Run gives those functions one plain signature, so that they fit into an array. A new ease needs
 * its entry at the same position in the table.
 */
#include "engine/anim/ease.h"

#include <tweeny/easing.h>

namespace engine {
namespace {

template <class Curve>
float Run(float t) {
  // From 0 to 1 the result is itself a share of the way: quadraticInEasing gives 0.25 at 0.5.
  return Curve::run(t, 0.0f, 1.0f);
}

using tweeny::easing;

// In the order of the enum.
constexpr float (*curves[])(float) = {
    Run<easing::quadraticOutEasing>,   Run<easing::linearEasing>,           Run<easing::sinusoidalInEasing>,
    Run<easing::sinusoidalOutEasing>,  Run<easing::sinusoidalInOutEasing>,  Run<easing::quadraticInEasing>,
    Run<easing::quadraticOutEasing>,   Run<easing::quadraticInOutEasing>,   Run<easing::cubicInEasing>,
    Run<easing::cubicOutEasing>,       Run<easing::cubicInOutEasing>,       Run<easing::quarticInEasing>,
    Run<easing::quarticOutEasing>,     Run<easing::quarticInOutEasing>,     Run<easing::quinticInEasing>,
    Run<easing::quinticOutEasing>,     Run<easing::quinticInOutEasing>,     Run<easing::exponentialInEasing>,
    Run<easing::exponentialOutEasing>, Run<easing::exponentialInOutEasing>, Run<easing::circularInEasing>,
    Run<easing::circularOutEasing>,    Run<easing::circularInOutEasing>,    Run<easing::elasticInEasing>,
    Run<easing::elasticOutEasing>,     Run<easing::elasticInOutEasing>,     Run<easing::backInEasing>,
    Run<easing::backOutEasing>,        Run<easing::backInOutEasing>,        Run<easing::bounceInEasing>,
    Run<easing::bounceOutEasing>,      Run<easing::bounceInOutEasing>,
};

}  // namespace

float ApplyEase(Ease ease, float t) {
  // Some curves miss their ends by a hair.
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  auto index = static_cast<size_t>(ease);
  // A value past the table falls back to entry 0, the default. A negative one becomes a huge index
  // through the cast and ends there too.
  return curves[index < std::size(curves) ? index : 0](t);
}

}  // namespace engine
