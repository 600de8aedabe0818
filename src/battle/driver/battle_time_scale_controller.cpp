/*
 * Answers a call to PlayerDamage with a std::logic_error, whatever the argument.
 */
#include "battle/driver/battle_time_scale_controller.h"

#include <stdexcept>

namespace Korvane {

void BattleTimeScaleController::PlayerDamage(float) { throw std::logic_error("not built yet"); }

}  // namespace Korvane
