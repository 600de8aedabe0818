/*
 * Skill handlers that answer a hero's normal and charge attacks with extra missiles, extra charge
 * attacks or time effects. Each one reads its row in Apply, prepares what it needs and subscribes
 * to an event of the hero; the work happens in the callbacks, after a check that the skill may
 * act. Two handlers share a base that adds a chance and a cooltime, and they have to tell it when
 * they have acted. The function at the end ties the handlers to their skill types.
 */
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/time_effects/time_effect_manager.h"
#include "engine/core/random.h"

namespace Korvane {
namespace {

// Acts now and then with a normal attack, but not again before its cooltime is over in the hero's time.
class ProbableAttackSkill : public HeroSkillApplyHandler {
 protected:
  // Runs act at the start of a normal attack if the skill may act, the cooltime is over, the roll
  // succeeds and the hero has a target. Act may therefore use the target without a check of its
  // own, as long as it does so at once. Each act has to lead to Activated, or the cooltime never
  // starts again.
  void WatchAttacks(int prob, int cooltime, std::function<void(const GoCharacterHero::AttackStart&)> act) {
    // Both start out equal, so the very first attack can already act.
    _cooltime = _currentTime = Rate(cooltime);
    // Without a cooltime there is nothing to count: _currentTime stays 0 and 0 >= 0 lets each
    // attack through to the roll.
    if (cooltime > 0)
      Listen(EveryStep(), [this] { _currentTime += BattleTime::GetDeltaTime(_hero->MyTeam()); });
    Listen(_hero->OnNormalAttackStart,
           [this, prob, act = std::move(act)](const GoCharacterHero::AttackStart& attack) {
             if (CanActive() && _currentTime >= _cooltime && Roll(prob) && _hero->Target()) act(attack);
           });
  }
  void Activated() {
    _currentTime = 0;
    AddActiveCount();
  }

 private:
  float _cooltime = 0, _currentTime = 0;
};

// Param1 is the chance, Param2 the share of the damage and Param3 the cooltime. The lambda holds
// shooter and damage by shared pointer, which keeps them alive as long as the listener.
class HeroSkillApplyAttackProbMissile final : public ProbableAttackSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto shooter = MakeShooter();
    auto damage = RelicDamage(E_HeroAttackType::Normal, Rate(Row().Param2));
    WatchAttacks(
        Row().Param1, Row().Param3, [this, shooter, damage](const GoCharacterHero::AttackStart& attack) {
          // The second script needs a SkillId2; without one nothing is drawn and the first is
          // used.
          bool isOther = !Row().SkillId2.empty() && Random::Range(0, 2) == 1;
          Shoot(*shooter, std::make_shared<DataMissileScript>(isOther ? Row().SkillId2 : Row().SkillId),
                damage, attack.ShootPosition, &_hero->Target()->Host(), _hero->Host().Forward());
          Activated();
        });
  }
};

class HeroSkillApplyAttackProbChargeMissile final : public ProbableAttackSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    WatchAttacks(Row().Param2, Row().Param3,
                 [this](const GoCharacterHero::AttackStart&) { AttackAsync().Forget(); });
  }

 private:
  // Param4 is the wait and Param1 the strength. The cooltime starts after the wait, not when the
  // roll succeeds.
  Task<> AttackAsync() {
    co_await Life().Delay(Rate(Row().Param4));
    _hero->ExecuteExtraChargeAttack(Rate(Row().Param1), true);
    Activated();
  }
};

class HeroSkillApplyAttackProbTimeEffect final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto effect = MakeTimeEffect(Row().SkillId, Data->Level, false);
    // Without an effect no listener is added, and the skill does nothing.
    if (!effect) return;
    Listen(hero.OnNormalAttackStart, [this, effect] {
      // No cooltime here: each attack start gets its own roll, but only the hero under control
      // receives the effect.
      if (!CanActive() || !Roll(Row().Param1) || !IsControlHero()) return;
      _hero->ApplyTimeEffect(effect);
      AddActiveCount();
    });
  }
};

class HeroSkillApplyChargeMissile final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto script = std::make_shared<DataMissileScript>(Row().SkillId);
    auto damage = RelicDamage(E_HeroAttackType::Normal, Rate(Row().Param1));
    Listen(hero.OnChargeAttackStart, [this, script, damage] {
      if (!_hero->IsActive() || !CanActive()) return;
      // Counted before the target is looked at, so a charge attack without a target counts too.
      AddActiveCount();
      if (!_hero->Target()) return;
      // Made at the first shot and kept for the later ones.
      if (!_shooter) _shooter = MakeShooter();
      Shoot(*_shooter, script, damage, _hero->Position() + BattleManager::DefaultShootPosUp,
            &_hero->Target()->Host(), _hero->Host().Forward());
    });
  }

 private:
  std::shared_ptr<MissileShooter> _shooter;
};

// Its first parameter is both the wait before the second attack and how strong that is.
class HeroSkillApplyAddChargeAttack final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(hero.OnChargeAttackStart, [this] {
      if (_hero->IsActive() && CanActive()) AttackAsync().Forget();
    });
  }

 private:
  Task<> AttackAsync() {
    // Whether the skill may act was asked when the first attack started; the count goes up only
    // once the wait is over.
    co_await Life().Delay(Rate(Row().Param1));
    AddActiveCount();
    _hero->ExecuteExtraChargeAttack(Rate(Row().Param1), false);
  }
};

// On the hero it lasts as long as the charge animation.
class HeroSkillApplyChargeAnimationTimeEffect final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // This one object is both what gets applied and the key by which Clear finds it again, so it
    // must not be made anew for each animation.
    _timeEffect = MakeTimeEffect(Row().SkillId, Data->Level);
    if (!_timeEffect) return;
    Listen(hero.OnChargeAnimationStart, [this] {
      if (_hero->IsActive() && CanActive() && PassStrictCooltime(Rate(Row().Param1))) Activate();
    });
    Listen(hero.OnChargeAnimationEnd, [this] { Clear(); });
  }
  // The hero is null if Apply never ran. Clearing here covers a release in the middle of the
  // animation, when no end event would reach this handler.
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) Clear();
  }

 private:
  void Activate() {
    // Param2 of 1 sends the effect to the hero's target; other values give it to the hero, and
    // then only while it is the one under control.
    bool isForEnemy = Row().Param2 == 1;
    if (!isForEnemy && !IsControlHero()) return;
    if (!isForEnemy)
      _hero->ApplyTimeEffect(_timeEffect);
    else if (auto* enemy = dynamic_cast<GoCharacterEnemy*>(_hero->Target()))
      enemy->ApplyTimeEffect(_timeEffect);
    AddActiveCount();
  }
  // Takes the effect off the hero only. One given to an enemy runs on by its own rules.
  void Clear() {
    if (_timeEffect && _hero->TimeEffect()) _hero->TimeEffect()->ClearByData(_timeEffect);
  }

  Shared<DataTimeEffect> _timeEffect;
};

}  // namespace

HeroSkillKinds AttackSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {AttackProbMissile, OtherSkills, Make<HeroSkillApplyAttackProbMissile>},
      {AttackProbTimeEffect, OtherSkills, Make<HeroSkillApplyAttackProbTimeEffect>},
      {AttackProbChargeMissile, OtherSkills, Make<HeroSkillApplyAttackProbChargeMissile>},
      {ChargeMissile, OtherSkills, Make<HeroSkillApplyChargeMissile>},
      {AddChargeAttack, OtherSkills, Make<HeroSkillApplyAddChargeAttack>},
      {ChargeAnimationTimeEffect, OtherSkills, Make<HeroSkillApplyChargeAnimationTimeEffect>},
  };
  return kinds;
}

}  // namespace Korvane
