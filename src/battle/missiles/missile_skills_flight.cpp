// Skills that change how a missile flies and how long it lasts.

#include "battle/characters/go_character_hero.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/missiles/missile_skill_kinds.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/condition_property_up.h"
#include "battle/rules/directions.h"
#include "data/characters/units.h"

namespace Korvane {

namespace {

// From now on.
void MultiplyAttack(DamageParameter& damage, float rate) {
  // The product is rounded up: a rate of 0.7 on an attack of 101 gives 70.7, so 71. A positive
  // product therefore never drops to 0.
  damage.UpdateAttack(MathfExt::RoundUpToInt(rate * static_cast<float>(damage.AttackForTimeEffect())));
}

class MissileSkillAddScale final : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (IsSkillable()) missile.AddScale(_data->SkillValue);
  }
};

// Serves two skill types. The type in the data decides whether the amount goes to the speed or to
// the start speed, so MakeFlightSkill can return this class for both.
class MissileSkillAddSpeed final : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (!CanAddMissiles()) return;
    if (_data->SkillType == E_MissileSkillType::AddSpeed)
      missile.AddSpeed(Amount());
    else
      missile.AddStartSpeed(Amount());
  }

  // It may depend on the hero's weapon.
  int Amount() const {
    auto* hero = dynamic_cast<GoCharacterHero*>(_missile->MissileShooter()->GetParentCharter());
    // Without a hero behind the shooter there is no weapon to go by, and the plain skill value is
    // used.
    if (!hero) return _data->SkillValue;
    // Param1 holds for every weapon that has no line of its own below.
    int amount = _data->Param1;
    if (hero->DataHero->WeaponType == E_WeaponType::Staff) amount = _data->Param2;
    if (hero->DataHero->WeaponType == E_WeaponType::Book) amount = _data->Param3;
    if (hero->DataHero->WeaponType == E_WeaponType::Gun) amount = _data->Param4;
    // A parameter below 1 counts as not set. A hero with a Staff, Param2 = 0 and SkillValue = 5
    // gets 5, not Param1; with Param2 = 8 he gets 8.
    return amount < 1 ? _data->SkillValue : amount;
  }
};

class MissileSkillScaleAccelation final : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    missile.AddScaleAcceleration(_data->SkillValue);
  }
};

// Grows, and hits the harder the longer it has flown.
class MissileSkillSnowball final : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    missile.AddScaleAcceleration(Master().SkillValue);
    // Only the damage grows with the level: Param1 = 20 at level 3 passes 60, while the growth in
    // size above is the same at each level.
    missile.AddConditionPropertyUp({std::make_shared<ConditionPropertyUp>(
        ConditionPropertyUp::E_Condition::Always, Master().Param2,
        ConditionPropertyUp::E_Property::ElapsedTimeDamageUp, Level() * Master().Param1)});
  }
};

// Passes through characters, ever weaker.
class MissileSkillPenetrate final : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    if (missile.Master().IgnorePenetration != 1) missile.AddMaxPenetrateCount(_data->SkillValue);
  }
  void OnAttackEvent(const Hit& hit) override {
    MissileSkillBase::OnAttackEvent(hit);
    // The same flag that kept the count from being raised on shooting also keeps the attack as it
    // is. A hit that was no penetration changes nothing either.
    if (_missile->Master().IgnorePenetration == 1 || !_missile->IsPenetrated()) return;
    float rate = ConvertIntToRate(Master().Param1);
    MultiplyAttack(*_damageParameter, rate);
    LogTrace("{} Count Penetration DamageRate Apply : {}", _missile->PenetrationCount(), rate);
  }
};

// Bounces off walls.
class MissileSkillReflect final : public MissileSkillBase {
  void OnShootEvent(GoMissileBase& missile) override {
    if (missile.Master().IgnoreReflection == 1) return;
    int bounces = Level() * Master().SkillValue;
    // At least one bounce is granted: level 2 with a value of 3 gives 6, a product of 0 gives 1.
    missile.AddMaxObstacleCount(bounces < 2 ? 1 : bounces);
    // Rates of 0 or less are left out and the rest close up, so 900, 0, 800, 0, 0 becomes a table
    // of two entries, the second for the second bounce.
    for (int rate : {Master().Param1, Master().Param2, Master().Param3, Master().Param4, Master().Param5})
      if (rate > 0) _damageRateTable.push_back(ConvertIntToRate(rate));
  }

  void OnCollisionObstacleEvent(engine::Collider& collider) override {
    if (_missile->Master().IgnoreReflection == 1) return;
    // Blocks that stand side by side are touched together, and count as one.
    bool isSameTouch = std::exchange(_lastTouch, Time::Now()) == Time::Now();
    bool hasBounced = isSameTouch && _hasBounced;
    bool bounces = TurnBackFrom(collider, hasBounced);
    // A further block in the same touch gives its collision back, by raising the limit and the
    // count of doubles. The exception is a second real turn in one touch, as in a corner, which is
    // counted as a bounce of its own.
    if (isSameTouch && !(bounces && hasBounced)) {
      _missile->AddMaxObstacleCount(1);
      ++_countedTwice;
    }
    _hasBounced = bounces || hasBounced;
    if (!bounces || _damageRateTable.empty()) return;
    // The collision count must already include this collision, so that bounce is at least 1. With
    // 3 collisions, 1 of them a double, bounce is 2 and takes entry 1. With two entries, a fifth
    // bounce takes entry 1 as well.
    auto bounce = static_cast<size_t>(_missile->ObstacleCollisionCount() - _countedTwice);
    MultiplyAttack(*_damageParameter, _damageRateTable[std::min(_damageRateTable.size(), bounce) - 1]);
  }

  bool TurnBackFrom(const engine::Collider& collider, bool hasBounced) {
    auto& object = _missile->Host();
    auto forward = object.Forward();
    constexpr float behind = 3, longestStep = 0.5f;
    // The ray starts 3 units behind the missile, so that a wall it has already entered is still
    // met from outside. A wall right at its position is hit at a distance of about 3.
    for (auto& hit : Physics::RayCastAll(object.Position() - forward * behind, forward, 10,
                                         BattleUtil::LayerMaskFieldObject, Physics::Triggers::Met)) {
      if (hit.collider != &collider) continue;
      // This is the back of a block that it already leaves.
      if (hasBounced && hit.distance < behind - longestStep) return false;
      object.LookAt(object.Position() + glm::reflect(forward, hit.normal));
      _missile->ResetShootPointRoot();
      return true;
    }
    // The line of flight misses this collider, so the missile keeps its heading and the caller
    // counts no bounce.
    return false;
  }

  std::vector<float> _damageRateTable;  // by bounce; the last one goes for all that follow
  // Starts below any time of the clock, so the first collision is never taken for a repeated
  // touch.
  double _lastTouch = -1;
  bool _hasBounced = false;  // in that touch
  int _countedTwice = 0;
};

}  // namespace

// Gives null for a type that is not handled here, so the result has to be checked before use.
Shared<MissileSkillBase> MakeFlightSkill(E_MissileSkillType type) {
  switch (type) {
    case E_MissileSkillType::AddScale:
      return std::make_shared<MissileSkillAddScale>();
    case E_MissileSkillType::AddSpeed:
    case E_MissileSkillType::AddStartSpeed:
      return std::make_shared<MissileSkillAddSpeed>();
    case E_MissileSkillType::ScaleAcceleration:
      return std::make_shared<MissileSkillScaleAccelation>();
    case E_MissileSkillType::Snowball:
      return std::make_shared<MissileSkillSnowball>();
    case E_MissileSkillType::Penetrate:
      return std::make_shared<MissileSkillPenetrate>();
    case E_MissileSkillType::Reflect:
      return std::make_shared<MissileSkillReflect>();
    default:
      return nullptr;
  }
}

}  // namespace Korvane
