/*
 * Turns a row of skill data into the object that carries the skill out for one enemy. Execute has
 * Make choose the class by the skill's type, then calls Apply, which is where the handler first
 * gets the enemy to work on. The caller receives the handler, or null after a logged error.
 */
#include "battle/characters/enemy_special_skill_handler.h"

#include "battle/characters/enemy_special_skills.h"
#include "battle/rules/battle_util.h"

namespace Korvane {

namespace {

using Handler = Shared<EnemySpecialSkillHandler>;

// A type without a case falls through to null, which Execute reports, so a new skill needs a case
// here.
Handler Make(const DataEnemySpecialSkill& data, const GoCharacterEnemy& enemy) {
  // Read ahead of the switch, so the master row must exist; Execute checks that before it calls.
  int points = data.Master->Param1;
  switch (data.SpecialType) {
    case E_EnemySpecialSkill::DestroyClone:
    // Both types share a class, which gets the whole data and with it the type.
    case E_EnemySpecialSkill::DestroyRandomClone:
      return std::make_shared<EnemySpecialSkillDestroyClone>(data);
    case E_EnemySpecialSkill::DestroyMissile:
      return std::make_shared<EnemySpecialSkillDestroyMissile>(data);
    case E_EnemySpecialSkill::DestroyExplosion:
      return std::make_shared<EnemySpecialSkillDestroyExplosion>(data);
    case E_EnemySpecialSkill::TimeClone:
      return std::make_shared<EnemySpecialSkillTimeClone>(data);
    case E_EnemySpecialSkill::RepeatMissile:
      return std::make_shared<EnemySpecialSkillRepeatMissile>(data);
    case E_EnemySpecialSkill::DisappearByTime:
      return std::make_shared<EnemySpecialSkillDisappearByTime>(data);
    case E_EnemySpecialSkill::TagSkillLock:
      return std::make_shared<EnemySpecialSkillTagSkillLock>(data);
    case E_EnemySpecialSkill::CCIgnore:
      return std::make_shared<EnemySpecialSkillCCIgnore>(data);
    case E_EnemySpecialSkill::CounterAttack:
      return std::make_shared<EnemySpecialSkillCounterAttack>(data);
    case E_EnemySpecialSkill::ChainCharacter:
      return std::make_shared<EnemySpecialSkillChainCharacter>(data);
    case E_EnemySpecialSkill::HpLink:
      return std::make_shared<EnemySpecialSkillHpLink>(data);
    case E_EnemySpecialSkill::RotationAround:
      return std::make_shared<EnemySpecialSkillRotationAround>(data);
    case E_EnemySpecialSkill::BronzeGear:
      return std::make_shared<EnemySpecialSkillBronzeGear>(data);
    case E_EnemySpecialSkill::Balrog:
      return std::make_shared<EnemySpecialSkillBalrog>(data);
    case E_EnemySpecialSkill::CollectFieldDrop:
      return std::make_shared<EnemySpecialSkillCollectFieldDrop>(data);
    case E_EnemySpecialSkill::Shield:
      return std::make_shared<EnemySpecialSkillGenerateShield>(data, points);
    // Here Param1 is a share of the enemy's full health, not a number of points: a rate of 0.15 of
    // 999 is 149.85, cut to 149. The health is read once, so a later change of the maximum doesn't
    // alter the amount passed.
    case E_EnemySpecialSkill::ShieldByHpRate: {
      float whole = static_cast<float>(enemy.Status()->MaxHp());
      return std::make_shared<EnemySpecialSkillGenerateShield>(
          data, MathfExt::TruncateToInt(ConvertIntToRate(points) * whole));
    }
  }
  return nullptr;
}

}  // namespace

Handler EnemySpecialSkillHandler::Execute(DataEnemySpecialSkill data, GoCharacterEnemy& enemy) {
  auto name = EnumName(data.SpecialType);
  LogTrace("Execute : {}", name);
  auto handler = data.Master ? Make(data, enemy) : nullptr;
  if (!handler) {
    // A value that the enum has no name for is logged as its number.
    LogError("{} : Implementation needed",
             name.empty() ? std::to_string(static_cast<int>(data.SpecialType)) : name);
    return nullptr;
  }
  handler->Apply(enemy);
  return handler;
}

void EnemySpecialSkillHandler::PlayActiveEffect(glm::vec3 pos) const {
  // Not awaited, so the caller goes on at once.
  BattleUtil::CreateEffectAsync(Master().ActiveEffect, pos, 2).Forget();
}

}  // namespace Korvane
