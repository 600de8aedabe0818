#include "battle/skills/hero_skill_apply_revive.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"

namespace Korvane {

void HeroSkillApplyRevive::Apply(GoCharacterHero& hero, bool isFirstApply) {
  HeroSkillApplyHandler::Apply(hero, isFirstApply);
  ReviveHpRate = Rate(Row().Param2);
  if (isFirstApply) Players().SetReviveCount(Row().Param1);
  Listen(hero.OnRevive, [this] { AttachEffectAsync(_hero, true).Forget(); });
}

}  // namespace Korvane
