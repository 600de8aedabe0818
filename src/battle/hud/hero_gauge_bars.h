#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class GoCharacterHero;

// How often the hero may dash, and how soon once more.
class GaugeBarDash final : public Component {
  COMPONENT(GaugeBarDash, Component)
 public:
  void Initialize(GoCharacterHero& hero);
};

// How far the hero's charge attack has come.
class ChargeSkillBar final : public Component {
  COMPONENT(ChargeSkillBar, Component)
 public:
  void Initialize(GoCharacterHero& hero);
  void Show(int maxChargeCount);
  void Hide();
};

}  // namespace Korvane
