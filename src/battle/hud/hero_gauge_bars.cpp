#include "battle/hud/hero_gauge_bars.h"

namespace Korvane {

REGISTER_COMPONENT(GaugeBarDash);
REGISTER_COMPONENT(ChargeSkillBar);

void GaugeBarDash::Initialize(GoCharacterHero&) { throw std::logic_error("not built yet"); }
void ChargeSkillBar::Initialize(GoCharacterHero&) { throw std::logic_error("not built yet"); }
void ChargeSkillBar::Show(int) { throw std::logic_error("not built yet"); }
void ChargeSkillBar::Hide() { throw std::logic_error("not built yet"); }

}  // namespace Korvane
