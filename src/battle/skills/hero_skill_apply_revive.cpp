/*
 * Adds revive charges when the skill is first applied and takes the same number back in TakeBack.
 * Each application also sets the share of hit points and listens for revivals to show the effect.
 */
#include "battle/skills/hero_skill_apply_revive.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"

namespace Korvane {

void HeroSkillApplyRevive::Apply(GoCharacterHero& hero, bool isFirstApply) {
  HeroSkillApplyHandler::Apply(hero, isFirstApply);
  // A Param2 of 500 gives 0.5.
  ReviveHpRate = Rate(Row().Param2);
  if (isFirstApply) AddCharges(&DataCharacterHero::ReviveCount, Row().Param1);
  Listen(hero.OnRevive, [this] { AttachEffectAsync(_hero, true).Forget(); });
}

void HeroSkillApplyRevive::TakeBack() const {
  HeroSkillApplyHandler::TakeBack();
  AddCharges(&DataCharacterHero::ReviveCount, -Row().Param1);
}

}  // namespace Korvane
