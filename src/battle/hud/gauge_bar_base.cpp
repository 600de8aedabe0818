/*
 * Starts the HP bar for its character, passing the boss flag inverted.
 */
#include "battle/hud/gauge_bar_base.h"

namespace Korvane {

REGISTER_COMPONENT(GaugeBarBase);

void GaugeBarBase::Initialize(GoCharacterBase& character, bool isBoss) {
  _hpGaugeBar->Initialize(character, !isBoss);
}

}  // namespace Korvane
