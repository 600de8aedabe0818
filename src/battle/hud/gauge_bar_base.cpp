#include "battle/hud/gauge_bar_base.h"

namespace Korvane {

REGISTER_COMPONENT(GaugeBarBase);

void GaugeBarBase::Initialize(GoCharacterBase&, bool) { throw std::logic_error("not built yet"); }
void GaugeBarBase::UpdateGauge(const CharacterStatus::HpParam&) { throw std::logic_error("not built yet"); }
void GaugeBarBase::Reset() { throw std::logic_error("not built yet"); }
Task<> GaugeBarBase::DieAsync() { throw std::logic_error("not built yet"); }

}  // namespace Korvane
