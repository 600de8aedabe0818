#pragma once

#include <span>

#include "battle/room/battle_enums.h"
#include "data/enums/game_enums.h"
#include "engine/object/object.h"

namespace Korvane {

class GoCharacterBase;

// Raises one property of a hit under a condition.
class ConditionPropertyUp {
 public:
  NESTED_ENUM(E_Condition, Always, NormalAttack, ChargeAttack, TagSkill, TargetHpUnder, TargetHpOver,
              DistanceUnder, DistanceOver, CCState, CCDotAll, CCDotDamageFire, CCDotDamagePoison,
              CCDotDamageLightning, OverlapAttack, Champion, Prob, Boss, Normal, Sky, Ground);
  NESTED_ENUM(E_Property, DamageUp, DamageUpByNoShield, Critical, CriticalDamage, ElapsedTimeDamageUp);

  // The condition's value is in ‰, hundredths of a unit or milliseconds; the bonus always in ‰.
  ConditionPropertyUp(E_Condition condition, int conditionValue, E_Property property, int upValue)
      : Condition(condition), Property(property), PropertyUpValue(upValue), _conditionValue(conditionValue) {}

  // It counts against crowd control only.
  bool IsCC() const;
  // Whether it counts for a hit on the character. A chance is drawn each time.
  bool IsActive(const Object* executor, const GoCharacterBase& character, float targetHpRate, float distance,
                std::span<const E_DamageType> damageTypes) const;
  // Grows with the missile's flight where the property says so.
  int GetPropertyUpValue(float elapsedTime) const;

  // Tell whoever made it how a hit went.
  void Succeed(GoCharacterBase& target) const {
    if (OnAfterSucceed) OnAfterSucceed(target);
  }
  void Failed(GoCharacterBase& target) const {
    if (OnAfterFailed) OnAfterFailed(target);
  }

  E_Condition Condition;
  E_Property Property;
  int PropertyUpValue;
  std::function<void(GoCharacterBase&)> OnAfterSucceed, OnAfterFailed;

 private:
  int _conditionValue;
};

}  // namespace Korvane
