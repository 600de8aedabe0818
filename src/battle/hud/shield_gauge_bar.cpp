#include "battle/hud/shield_gauge_bar.h"

namespace Korvane {

REGISTER_COMPONENT(ShieldGaugeBar);

void ShieldGaugeBar::Initialize() {
  for (auto& gauge : {_gauge, _hitGauge}) {
    gauge->Stop();  // a reused bar forgets where it was going
    gauge->Initialize(0, 1, 1);
  }
}

void ShieldGaugeBar::UpdateGauge(float rate) {
  for (auto& gauge : {_gauge, _hitGauge}) gauge->SetValue(rate);
}

Task<> ShieldGaugeBar::UpdateGaugeAsync(float rate) {
  UpdateGauge(rate);
  co_await _hitGauge->OnComplete().Next();
}

}  // namespace Korvane
