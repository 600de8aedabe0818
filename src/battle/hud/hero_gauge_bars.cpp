/*
 * Drives the two small bars that float over a hero: dash charges, and the steps of a charge
 * attack. Both attach a follower in Initialize and then redraw from the hero's events. The charge
 * bar is also switched on and off from outside by Show and Hide.
 */
#include "battle/hud/hero_gauge_bars.h"

#include "battle/characters/go_character_hero.h"
#include "battle/hud/floating_element.h"
#include "battle/rules/character_status_hero.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(GaugeBarDash);
REGISTER_COMPONENT(ChargeSkillBar);

void GaugeBarDash::Initialize(GoCharacterHero& hero) {
  _floatingElement = FloatingElementByUICamera::Over(&hero.Host(), Host());
  _slider->Set(1);  // every charge is there
  hero.OnDashProgress
      .Subscribe([this](const GoCharacterHero::DashProgress& progress) {
        // The full time of a charge isn't given, so the longest remaining time seen so far stands
        // for it.
        _cooltime = std::max(_cooltime, progress.RemainTime);
        if (progress.Total <= 0 || _cooltime <= 0) return;
        // Full charges plus the part of the next one, over the total: with 1 of 3 ready and 1 of 2
        // seconds left, (1 + 1 - 0.5) / 3 = 0.5.
        _slider->Set((static_cast<float>(_dashCount) + 1 - progress.RemainTime / _cooltime) / progress.Total);
      })
      .AddTo(*this);
  hero.OnDashReady.Subscribe([this](int count) { ShowCount(count); }).AddTo(*this);
}

void GaugeBarDash::ShowCount(int count) {
  _dashCount = count;
  for (int i = 0; auto& image : _dashCountImages) Ui::Show(image, i++ < count);
}

void ChargeSkillBar::Initialize(GoCharacterHero& hero) {
  _floatingElement = FloatingElementByUICamera::Over(&hero.Host(), Host());
  for (auto& bar : Bars()) bar->fillAmount = 0;
  Ui::Hide(_barStep2);
  Ui::Hide(_barStep3);
  hero.StatusHero->OnChargeProgress
      .Subscribe([this](const CharacterStatusHero::ChargeProgress& progress) {
        auto bars = Bars();
        // Capped at the last bar's index. Count 1 with Rate 0.4 gives 1, 0.4 and 0; from Count 2
        // on, the third bar shows the rate.
        int filling = std::min(progress.Count, 2);
        for (int i = 0; i < 3; ++i)
          bars[static_cast<size_t>(i)]->fillAmount = i < filling ? 1 : i == filling ? progress.Rate : 0;
      })
      .AddTo(*this);
  hero.StatusHero->OnChargeReady
      .Subscribe([this](const CharacterStatusHero::ChargeLevel& level) {
        // A level reached while the bar is hidden lights no effect.
        if (!Host().ActiveInTree()) return;
        auto effects = Effects();
        for (int i = 0; i < std::min(level.Count, 3); ++i) Ui::Show(effects[static_cast<size_t>(i)]);
      })
      .AddTo(*this);
}

void ChargeSkillBar::Show(int maxChargeCount) {
  Ui::Show(_barStep1);
  Ui::Show(_barStep2, maxChargeCount > 1);
  Ui::Show(_barStep3, maxChargeCount > 2);
  // The stick asks for it in each frame; what has filled stays.
  if (!Host().ActiveSelf()) _barStep2->fillAmount = _barStep3->fillAmount = 0;
  // Comes after the check above, which needs the old state to tell the first call from the
  // repeated ones.
  Host().SetActive(true);
}

void ChargeSkillBar::Hide() {
  for (auto& bar : Bars()) bar->fillAmount = 0;
  for (auto& effect : Effects()) Ui::Hide(effect);
  Host().SetActive(false);
}

}  // namespace Korvane
