/*
 * Drives two gauges and one text from a hit point rate between 0 and 1. Both Initialize overloads
 * meet in Start, which sets the gauges and, given a target, makes the bar float over it. Later
 * changes go to both gauges alike, and the text passes through ShowNumber so that blocking can
 * mask it.
 */
#include "battle/hud/hp_gauge_bar.h"

#include "battle/characters/go_character_base.h"
#include "battle/hud/floating_element.h"
#include "battle/hud/gauge_bar_base.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(HpGaugeBar);

void HpGaugeBar::Initialize(GoCharacterBase& character, bool isFloatingElement) {
  // Inside a GaugeBarBase the whole parent object floats, not this bar alone.
  auto* whole = Host().GetInParents<GaugeBarBase>(true);
  Start(character.Status()->GetHpInfo().Rate, whole ? whole->Host() : Host(),
        isFloatingElement ? character.HeadTransformForUI() : nullptr);
  Reset();
}

void HpGaugeBar::Initialize(Object& headTransform) { Start(1, Host(), &headTransform); }

void HpGaugeBar::Start(float rate, Object& floating, Object* target) {
  for (auto& gauge : {_gauge, _hitGauge}) {
    gauge->Stop();  // a reused bar forgets where it was going
    gauge->Initialize(0, 1, rate);
  }
  ShowNumber("");
  _floatingElement = target ? FloatingElementByUICamera::Over(target, floating) : nullptr;
}

void HpGaugeBar::SetHp(float rate) {
  for (auto& gauge : {_gauge, _hitGauge}) gauge->SetImmediateValue(rate);
}

void HpGaugeBar::UpdateGauge(const CharacterStatus::HpParam& hp) {
  // This must come first: the rate overload empties the number that the next line fills in.
  UpdateGauge(hp.Rate);
  ShowNumber(std::to_string(hp.Hp));
}

void HpGaugeBar::UpdateGauge(float rate) {
  for (auto& gauge : {_gauge, _hitGauge}) gauge->SetValue(rate);
  ShowNumber("");
}

void HpGaugeBar::ShowNumber(std::string number) {
  // The true text is kept while blocked, so unblocking can show it without another update.
  _number = std::move(number);
  Ui::Text(_text, _isBlocked ? "? ? ?" : _number);
}

void HpGaugeBar::SetBlocked(bool isBlocked) {
  _isBlocked = isBlocked;
  for (auto& gauge : {_gauge, _hitGauge}) gauge->_bar->Host().SetActive(!isBlocked);
  ShowNumber(_number);
}

Task<> HpGaugeBar::UpdateGaugeAsync(float rate) {
  UpdateGauge(rate);
  co_await _gauge->OnComplete().Next();
}

Task<> HpGaugeBar::DieAsync() {
  if (!_animation) co_return;
  // On the unscaled clock the 0.2 seconds don't stretch when game time is slowed.
  co_await Tween::Value(*this, 0.0f, 1.0f, 0.2f, [this](float time) {
    if (_animation) _animation->SetNormalizedTime(time);
  }).SetClock(Clock::Unscaled);
}

void HpGaugeBar::Reset() {
  if (!_animation) return;
  _animation->Pause();
  _animation->SetNormalizedTime(0);
}

}  // namespace Korvane
