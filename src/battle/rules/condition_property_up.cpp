/*
 * Decides whether a conditional bonus counts for a hit and how much it adds. The damage
 * calculation asks IsActive with what it has worked out about the target, and reads
 * GetPropertyUpValue only when the answer is yes. Both use the same condition value, but each
 * condition takes it in its own unit, and a bonus that grows with flight takes it as a time.
 */
#include "battle/rules/condition_property_up.h"

#include "battle/characters/go_character_base.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/overlap_attack_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/characters/data_character_enemy.h"
#include "engine/core/random.h"

namespace Korvane {

namespace {

bool Contains(std::span<const E_DamageType> types, E_DamageType type) {
  return std::ranges::find(types, type) != types.end();
}

bool IsMonsterType(const DataCharacterEnemy* enemy, E_MonsterType type) {
  return enemy && std::ranges::find(enemy->MonsterTypes, type) != enemy->MonsterTypes.end();
}

}  // namespace

// Compares by position in the enum, so the crowd control conditions have to stay side by side
// there, from CCState to CCDotDamageLightning.
bool ConditionPropertyUp::IsCC() const {
  return Condition >= E_Condition::CCState && Condition <= E_Condition::CCDotDamageLightning;
}

bool ConditionPropertyUp::IsActive(const Object* executor, const GoCharacterBase& character,
                                   float targetHpRate, float distance,
                                   std::span<const E_DamageType> damageTypes) const {
  using enum E_Condition;
  auto has = [&](E_DamageType type) { return Contains(damageTypes, type); };
  // Null for a target whose data isn't an enemy's, which makes Champion, Boss, Normal, Sky and
  // Ground fail for it.
  auto* enemy = dynamic_cast<const DataCharacterEnemy*>(character.Data.get());
  switch (Condition) {
    case Always:
      return true;
    case NormalAttack:
      // An attack that is also a charge attack or a tag skill is left to their own conditions.
      return (has(E_DamageType::Missile) || has(E_DamageType::MeleeMissile)) &&
             !has(E_DamageType::ChargeAttack) && !has(E_DamageType::TagSkill);
    case ChargeAttack:
      return has(E_DamageType::ChargeAttack);
    case TagSkill:
      return has(E_DamageType::TagSkill);
    case TargetHpUnder:
      return targetHpRate <= ConvertIntToRate(_conditionValue);
    case TargetHpOver:
      return targetHpRate >= ConvertIntToRate(_conditionValue);
    // A distance of 0 stands for an unknown one.
    case DistanceUnder:
      return distance != 0 && distance <= ConvertIntToDistance(_conditionValue);
    case DistanceOver:
      return distance != 0 && distance >= ConvertIntToDistance(_conditionValue);
    case CCState:
      return character.TimeEffect()->IsCCState;
    case CCDotAll:
      return character.TimeEffect()->IsCCDotState &&
             (has(E_DamageType::DotDamage_Fire) || has(E_DamageType::DotDamage_Poison) ||
              has(E_DamageType::DotDamage_Lightning));
    case CCDotDamageFire:
      return has(E_DamageType::DotDamage_Fire);
    case CCDotDamagePoison:
      return has(E_DamageType::DotDamage_Poison);
    case CCDotDamageLightning:
      return has(E_DamageType::DotDamage_Lightning);
    case OverlapAttack:
      return executor &&
             BattleManager::Instance()->OverlapAttackManager->CanOverlapAttack(executor->Id(), character);
    case Champion:
      return enemy && enemy->IsReinforce;
    case Prob:
      return Random::Range(0, 1001) >= _conditionValue;
    case Boss:
      return enemy && enemy->Grade == E_EnemyGrade::Boss;
    // A reinforced enemy of normal grade counts as Champion instead.
    case Normal:
      return enemy && enemy->Grade == E_EnemyGrade::Normal && !enemy->IsReinforce;
    case Sky:
      return IsMonsterType(enemy, E_MonsterType::Sky);
    case Ground:
      return IsMonsterType(enemy, E_MonsterType::Ground);
  }
  return false;
}

int ConditionPropertyUp::GetPropertyUpValue(float elapsedTime) const {
  if (Property != E_Property::ElapsedTimeDamageUp) return PropertyUpValue;
  // A condition value of 0 has to leave here, before it becomes the divisor below.
  if (elapsedTime == 0 || _conditionValue == 0) return 0;
  // With a condition value of 2000 ms and a bonus of 300‰, a flight of 0.5 s gives a share of 0.25
  // and so 75‰; from 2 s on the full 300‰ counts.
  float share = std::clamp(elapsedTime / ConvertIntToTime(_conditionValue), 0.0f, 1.0f);
  return MathfExt::RoundUpToInt(share * static_cast<float>(PropertyUpValue));
}

}  // namespace Korvane
