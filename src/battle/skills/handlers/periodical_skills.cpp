/*
 * Lets skills act in a steady rhythm. A base class counts time in each late frame and switches
 * between rest and activity, calling OnActivate when activity begins. One skill then gives the
 * hero a timed effect, the other shoots a missile. PeriodicalSkills lists both by skill type.
 */
#include "battle/rules/battle_util.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "engine/core/random.h"

namespace Korvane {

namespace {

// Acts for a while, rests for a while, and so on, in the time of the hero's side.
class HeroSkillApplyPeriodicalActivationBase : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(EveryLateFrame(), [this] {
      _currentTime += BattleTime::GetDeltaTime(_hero->MyTeam());
      // The first phase is a rest. With a rest of 10 and an activity of 4, OnActivate runs at
      // about 10, 24 and 38.
      if (_currentTime < (_isActivated ? ActivationDuration() : Rate(Row().Param3))) return;
      _currentTime = 0;
      _isActivated = !_isActivated;
      if (_isActivated) OnActivate();
    });
  }

 protected:
  virtual float ActivationDuration() const { return Rate(Row().Param2); }
  virtual void OnActivate() = 0;

 private:
  float _currentTime = 0;  // of this phase
  bool _isActivated = false;
};

class HeroSKillApplyPeriodicalTimeEffect final : public HeroSkillApplyPeriodicalActivationBase {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyPeriodicalActivationBase::Apply(hero, isFirstApply);
    _timeEffect = MakeTimeEffect(Row().SkillId, 1, false, "Time effect master not found : ");
  }

 protected:
  void OnActivate() override {
    if (_timeEffect) _hero->ApplyTimeEffect(_timeEffect);
  }

 private:
  Shared<DataTimeEffect> _timeEffect;
};

class HeroSKillApplyPeriodicalMissile final : public HeroSkillApplyPeriodicalActivationBase {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    // If the weapon doesn't fit, nothing is registered and the skill stays idle.
    if (!CheckWeaponLimit(hero)) return;
    HeroSkillApplyPeriodicalActivationBase::Apply(hero, isFirstApply);
    _missileShooter = MakeShooter();
  }

 protected:
  // The shot takes no time, so the activity ends in the next late frame. This also frees the
  // second parameter, which is the attack type here.
  float ActivationDuration() const override { return 0; }

  void OnActivate() override {
    // A turn refused here is lost, since the phase has already changed.
    if (Battle().IsInTransition || !Battle().IsBattleMode() || _hero->IsDie() || !IsControlHero()) return;
    auto* target = _hero->Target();
    auto direction = UnitOf(target ? target->Position() - _hero->Position() : _hero->Host().Forward());
    auto type = static_cast<E_HeroAttackType>(Row().Param2);
    auto script = std::make_shared<DataMissileScript>(GetSkillIdWithLevel(_hero->GetElementType()));
    // A parameter below 1 means full damage.
    float rate = Row().Param1 < 1 ? 1 : Rate(Row().Param1);
    // The rate and the element go onto a copy, so that the damage the hero hands out isn't changed
    // by this skill.
    auto damage = Marked(_hero->GetDamageParam(type)->Copy(rate));
    damage->ElementType = _hero->GetElementType();
    if (Row().Param5 == 1) _hero->ProcessMissileSkillsAndBonus(*script, type);
    // From a random place the missile gets no target, only the direction worked out from the
    // hero's own position.
    if (Row().Param4 == 1)
      Shoot(*_missileShooter, script, damage, RandomPosition(), nullptr, direction);
    else
      Shoot(*_missileShooter, script, damage, _hero->Position(), target ? &target->Host() : nullptr,
            direction);
  }

 private:
  static glm::vec3 RandomPosition() {
    auto& bounds = Battle().Stage->BackgroundManager->WorldBound;
    return BattleUtil::GetNearestPositionWithCheckSphere(BattleUtil::GetRandomPositionWithinBounds(bounds),
                                                         0.3f);
  }

  std::shared_ptr<MissileShooter> _missileShooter;
};

}  // namespace

HeroSkillKinds PeriodicalSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {PeriodicalTimeEffect, OtherSkills, Make<HeroSKillApplyPeriodicalTimeEffect>},
      {PeriodicalMissile, OtherSkills, Make<HeroSKillApplyPeriodicalMissile>},
  };
  return kinds;
}

}  // namespace Korvane
