/*
 * Rewards the hero when an enemy dies; one skill instead opens a black hole when a charge attack
 * starts. The kill listeners test the enemy and the hero, then raise a stat, heal or start a timed
 * effect. The skills that raise a stat remember what they added, and Release takes it back.
 * KillSkills lists the handlers by skill type.
 */
#include "battle/characters/go_character_base.h"
#include "battle/gimmicks/go_gimmick_black_hole.h"
#include "battle/hud/battle_ui.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "engine/core/random.h"

namespace Korvane {
namespace {

// Grows with every kill, up to a limit.
class HeroSkillApplyEnemyKillAttackUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(Battle().EnemyManager->OnEnemyDieBefore, [this](const Ptr<GoCharacterEnemy>& enemy) {
      auto& data = *enemy->DataEnemy();
      if ((data.IsEventMonster && !data.IsClonedMonster) || !_hero->IsActive() || !CanActive()) return;
      // With a step of 0.05 and a limit of 0.12 the sum goes 0.05, 0.1, 0.12. At the limit a kill
      // changes nothing but still counts as an activation.
      SetRateSum(std::min(Rate(Row().Param2), _rateSum + Rate(Row().Param1)));
      AddActiveCount();
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) SetRateSum(0);
  }

 private:
  // Applies the difference between two rounded totals, not a rounded step, so that rounding can't
  // pile up. With a base of 105, going from 0.1 to 0.2 adds 21 - 11 = 10, and a sum of 0 takes the
  // rest off.
  void SetRateSum(float sum) {
    auto& status = *_hero->StatusHero;
    auto base = static_cast<float>(status.BaseAtk());
    status.ApplyAttackUp(MathfExt::RoundUpToInt(sum * base) - MathfExt::RoundUpToInt(_rateSum * base));
    _rateSum = sum;
  }

  float _rateSum = 0;
};

// One of these heals for all skills of its type.
class HeroSkillApplyEnemyKillHeal final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(Battle().EnemyManager->OnEnemyDieBefore, [this](const Ptr<GoCharacterEnemy>& enemy) {
      if (enemy->DataEnemy()->IsEventMonster || !_hero->IsActive() || !CanActive()) return;
      // Two skills with 10 at level 2 and 15 at level 1 give 35, and the rate is taken from that
      // sum.
      int total = 0;
      for (auto& skill : _hero->HeroSkillManager->Skills())
        if (skill->SkillType == Data->SkillType) total += skill->Master->Param1 * skill->Level;
      _hero->HealByRate(Rate(total), true);
      AddActiveCount();
    });
  }
};

class HeroSkillApplyEnemyKillMoveSpeedUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // Measured once, so that Deactivate takes off the same amount that Activate added, even if the
    // speed has changed since.
    _moveSpeed = Rounded(hero.StatusHero->MoveSpeed() * Rate(Row().Param1));
    Listen(Battle().EnemyManager->OnEnemyDieBefore, [this](const Ptr<GoCharacterEnemy>& enemy) {
      auto& data = *enemy->DataEnemy();
      if ((data.IsEventMonster && !data.IsClonedMonster) || !_hero->IsActive()) return;
      Activate();
    });
    Listen(EveryLateFrame(), [this] {
      if (!_isActive) return;
      _currentTime += BattleTime::GetDeltaTime(_hero->MyTeam());
      if (_currentTime >= Rate(Row().Param2)) Deactivate();
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) Deactivate();
  }

 private:
  void Activate() {
    // A kill restarts the time, but the speed is added only if the boost is off. With 3 seconds,
    // kills at 0 and 2 end the boost at 5.
    _currentTime = 0;
    if (std::exchange(_isActive, true)) return;
    _hero->StatusHero->ApplyMoveSpeedUp(_moveSpeed);
    if (Battle().UI && Battle().UI->BuffIconView())
      Battle()
          .UI->BuffIconView()
          ->SetIconAsync("Icon_Buff_MoveSpeed_Up", "Buff", "MoveSpeed", Rate(Row().Param2), true)
          .Forget();
  }
  void Deactivate() {
    // Does nothing when the boost is off, so the timer and Release can both call it.
    if (std::exchange(_isActive, false)) _hero->StatusHero->ApplyMoveSpeedUp(-_moveSpeed);
  }

  float _moveSpeed = 0;
  float _currentTime = 0;  // since the last kill
  bool _isActive = false;
};

// With a first parameter, attacks on bosses may count as kills.
class HeroSkillApplyEnemyKillTimeEffect final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    _timeEffect = MakeTimeEffect(Row().SkillId, Data->Level);
    // Without an effect nothing listens, so Activate can rely on having one.
    if (!_timeEffect) return;
    Listen(Battle().EnemyManager->OnEnemyDieBefore, [this](const Ptr<GoCharacterEnemy>& enemy) {
      if (enemy->DataEnemy()->IsEventMonster || !CanActive()) return;
      Activate();
      if (_hero->IsActive()) AttachEffectAsync(_hero, false).Forget();
    });
    if (Row().Param1 == 0) return;
    Listen(hero.OnNormalAttackStart, [this](const GoCharacterHero::AttackStart& attack) {
      if (attack.Target && attack.Target->IsBoss() && CanActive() && Row().Param1 >= Random::Range(0, 1000))
        Activate();
    });
  }

 private:
  void Activate() {
    if (!IsControlHero()) return;
    _hero->ApplyTimeEffect(_timeEffect);
    AddActiveCount();
  }

  Shared<DataTimeEffect> _timeEffect;
};

// A charge attack opens a black hole where the hero aims.
class HeroSkillApplyEnemyKillBlackHole final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(Players().OnChargeAnimationStart, [this] {
      auto* target = _hero->Target();
      // The cooldown is asked after the roll, so that a failed roll can't start it.
      if (target && CanActive() && _hero->IsActive() && RollOrAlways(Row().Param2) &&
          PassCooltime(Rate(Row().Param1)))
        OpenAsync(target->GetOrAdd<GimmickCreatorBlackHole>()).Forget();
    });
  }

 private:
  Task<> OpenAsync(Ptr<GimmickCreatorBlackHole> creator) {
    // The target may already have a creator from an earlier black hole, so its values are written
    // anew each time.
    creator->Prefab = Row().SkillId;
    creator->Radius = Rate(Row().Param3);
    creator->Speed = Row().Param4;
    creator->RangePrefabScale = Rate(Row().Param5);
    creator->ApplyTeam = E_Team::Enemy;
    // Read before the wait, because the creator may be gone after it. The black hole then opens at
    // this place; otherwise it opens where the target is by that time.
    auto position = creator->Host().Position();
    auto blackHole = co_await creator->CreateBlackHole();
    if (!blackHole) co_return;
    if (creator) {
      blackHole->Initialize(*creator, {0, 0, 0});
      position = creator->Host().Position();
    }
    blackHole->Host().SetPosition(position);
    AddActiveCount();
    co_await Life().Delay(2);
    // The black hole may be gone before a wait ends, so it is tested after both.
    if (blackHole) blackHole->DeActivate();
    co_await Life().Delay(0.6);  // for its last effect
    if (blackHole) blackHole->Host().SetActive(false);
  }
};

}  // namespace

HeroSkillKinds KillSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {EnemyKillTimeEffect, OtherSkills, Make<HeroSkillApplyEnemyKillTimeEffect>},
      {EnemyKillHeal, OtherTypes, Make<HeroSkillApplyEnemyKillHeal>},
      {EnemyKillAttackUp, OtherTypes, Make<HeroSkillApplyEnemyKillAttackUp>},
      {EnemyKillMoveSpeedUp, OtherTypes, Make<HeroSkillApplyEnemyKillMoveSpeedUp>},
      {EnemyKillBlackHole, OtherSkills, Make<HeroSkillApplyEnemyKillBlackHole>},
  };
  return kinds;
}

}  // namespace Korvane
