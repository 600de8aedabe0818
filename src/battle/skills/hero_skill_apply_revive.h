#pragma once

#include "battle/skills/hero_skill_apply_handler.h"

namespace Korvane {

// The party comes back to life, as often as it has charges for that.
class HeroSkillApplyRevive final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override;
  void TakeBack() const override;

  float ReviveHpRate = 1;  // of all hit points
};

}  // namespace Korvane
