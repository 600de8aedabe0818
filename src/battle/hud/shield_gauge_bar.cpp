#include "battle/hud/shield_gauge_bar.h"

namespace Korvane {

REGISTER_COMPONENT(ShieldGaugeBar);

void ShieldGaugeBar::UpdateGauge(float) { throw std::logic_error("not built yet"); }
Task<> ShieldGaugeBar::UpdateGaugeAsync(float) { throw std::logic_error("not built yet"); }

}  // namespace Korvane
