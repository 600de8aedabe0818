#pragma once

#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "framework/framework.h"

namespace Korvane {

class FloatingElementByUICamera;
class GoCharacterHero;

// How often the hero may dash, and how soon once more.
class GaugeBarDash final : public Component {
  COMPONENT(GaugeBarDash, Component)
  SETTINGS((Ptr<Slider>, _slider), (std::vector<Ptr<Object>>, _dashCountImages, 3))  // one for each charge
 public:
  void Initialize(GoCharacterHero& hero);

 private:
  void ShowCount(int count);
  std::shared_ptr<FloatingElementByUICamera> _floatingElement;
  int _dashCount = 3;
  float _cooltime = 0;  // seconds for one charge: the most that ever remained
};

// How far the hero's charge attack has come, in up to three steps.
class ChargeSkillBar final : public Component {
  COMPONENT(ChargeSkillBar, Component)
  SETTINGS((Ptr<Image>, _barStep1), (Ptr<Image>, _barStep2), (Ptr<Image>, _barStep3),
           (Ptr<Object>, _effectStep1), (Ptr<Object>, _effectStep2), (Ptr<Object>, _effectStep3))
 public:
  void Initialize(GoCharacterHero& hero);
  void Show(int maxChargeCount);
  void Hide();

 private:
  std::array<Ptr<Image>, 3> Bars() const { return {_barStep1, _barStep2, _barStep3}; }
  std::array<Ptr<Object>, 3> Effects() const { return {_effectStep1, _effectStep2, _effectStep3}; }
  std::shared_ptr<FloatingElementByUICamera> _floatingElement;
};

}  // namespace Korvane
