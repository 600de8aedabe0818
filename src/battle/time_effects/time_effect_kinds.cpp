/*
 * Turns a row of the effect tables into the object that carries it out, and defines the simpler
 * kinds. Those that change a stat measure the amount once when they begin, add it, and subtract
 * the same amount when they end. Those that put the character into a state or switch something on
 * first ask at their end whether another running effect still needs it. Kinds without behaviour of
 * their own become the plain base, which only runs its time while the manager reads their type.
 */
#include "battle/time_effects/time_effect_kinds.h"

#include "battle/characters/go_character_hero.h"
#include "battle/rules/character_status_hero.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/time_effects/time_effect_manager.h"

namespace Korvane {

namespace {

// ── Stats ──

// Changes a stat and at its end gives back exactly what it added, whatever the stat is by then.
class TimeEffectStatus : public TimeEffectBase {
 public:
  // Measure must come before Change: it stores the amount that both this call and the one in
  // OnDestroy use. If a speed of 200 gives 40, 40 is added now and 40 taken at the end, even if
  // other effects have brought the speed to 300 meanwhile.
  void Apply() final {
    TimeEffectBase::Apply();
    Measure();
    Change(1);
  }
  void OnDestroy() final {
    TimeEffectBase::OnDestroy();
    Change(-1);
  }

 protected:
  virtual void Measure() = 0;
  virtual void Change(int sign) = 0;
  CharacterStatus& Status() const { return *Target().Status(); }
};

class TimeEffectAttack final : public TimeEffectStatus {
 public:
  explicit TimeEffectAttack(std::optional<E_HeroAttackType> attackType = {}) : _attackType(attackType) {}
  std::pair<int, int> GetResultValues() const override { return {_atk, 0}; }

 private:
  void Measure() override { _atk = GetTargetValueWithLevelMod(Status().BaseAtk()); }
  // Only a hero's status can raise a single kind of attack. On any other target such an effect
  // logs an error at its beginning and again at its end, and changes nothing.
  void Change(int sign) override {
    if (!_attackType)
      Status().ApplyAttackUp(sign * _atk);
    else if (auto* hero = dynamic_cast<CharacterStatusHero*>(&Status()))
      hero->ApplyAttackUp(*_attackType, sign * _atk);
    else
      LogError("invalid check. timeEffect");
  }
  std::optional<E_HeroAttackType> _attackType;  // of heroes alone; none for all
  int _atk = 0;
};

// By a share of what the stat is, or by a fixed amount. The stat is a whole number, or a rate.
template <auto Get, auto Add>
class TimeEffectStat final : public TimeEffectStatus {
 public:
  // Watchers get whole numbers, so a rate is converted first. Number follows from what Get
  // returns, and it also picks the overload of GetTargetValueWithLevelMod that Measure calls.
  std::pair<int, int> GetResultValues() const override {
    if constexpr (std::is_same_v<Number, float>)
      return {ConvertRateToInt(_change), 0};
    else
      return {_change, 0};
  }

 private:
  using Number = decltype((std::declval<CharacterStatus&>().*Get)());
  void Measure() override { _change = GetTargetValueWithLevelMod((Status().*Get)()); }
  void Change(int sign) override { (Status().*Add)(static_cast<Number>(sign) * _change); }
  Number _change = 0;
};
using Stats = CharacterStatus;
using TimeEffectAttackSpeedUp = TimeEffectStat<&Stats::AtkSpeed, &Stats::ApplyAttackSpeedUp>;
using TimeEffectCritical = TimeEffectStat<&Stats::BaseCritical, &Stats::ApplyCriticalUp>;
using TimeEffectCriticalDamage = TimeEffectStat<&Stats::BaseCriticalDamage, &Stats::ApplyCriticalDamageUp>;
using TimeEffectMoveSpeed = TimeEffectStat<&Stats::MoveSpeed, &Stats::ApplyMoveSpeedUp>;

class TimeEffectDamageReduce final : public TimeEffectStatus {
 public:
  std::pair<int, int> GetResultValues() const override { return {ConvertRateToInt(_reduce), 0}; }

 private:
  // Taken straight from the row: neither the level nor the character's present reduction plays a
  // part.
  void Measure() override { _reduce = ConvertIntToRate(Master().SkillValue); }
  void Change(int sign) override { Status().ApplyDamageReduce(static_cast<float>(sign) * _reduce); }
  float _reduce = 0;
};

// No type of the tables makes one yet.
class TimeEffectEvasion final : public TimeEffectStatus {
 public:
  std::pair<int, int> GetResultValues() const override { return {_evasion, 0}; }

 private:
  void Measure() override {
    // Level 1 gives the plain value, and each further level adds once. With 50 and 10 per level,
    // level 3 gives 50 + 10 * 2 = 70; level 0 counts as level 1.
    _evasion = Master().SkillValue + Master().AddSkillValueByLevel * std::max(Data->Level - 1, 0);
  }
  void Change(int sign) override { Status().ApplyEvasion(sign * _evasion); }

  int _evasion = 0;
};

class TimeEffectSpeedUp final : public TimeEffectStatus {
 public:
  std::pair<int, int> GetResultValues() const override { return {ConvertRateToInt(_moveSpeed), _atkSpeed}; }

 private:
  // Both amounts are measured before either stat is changed, so one change can't affect the
  // other's measure.
  void Measure() override {
    _moveSpeed = GetTargetValueWithLevelMod(Status().MoveSpeed());
    _atkSpeed = GetTargetValueWithLevelMod(Status().AtkSpeed());
  }
  void Change(int sign) override {
    Status().ApplyMoveSpeedUp(static_cast<float>(sign) * _moveSpeed);
    Status().ApplyAttackSpeedUp(sign * _atkSpeed);
  }
  float _moveSpeed = 0;
  int _atkSpeed = 0;
};

// ── States ──

class TimeEffectStun final : public TimeEffectBase {
 public:
  void Apply() override {
    TimeEffectBase::Apply();
    _holdsTarget = true;
    Target().Stun(true, Master().Param1 == 1);
  }
  void OnDestroy() override {
    TimeEffectBase::OnDestroy();
    // The manager still lists this effect while OnDestroy runs, so the question leaves it out
    // itself. If two stuns overlap, the first to end returns here and the character stays stunned;
    // the last one sets him free. A CC row that names Stun counts as well.
    if (Manager()->IsDoneByOther(*this, E_TimeEffect::Stun)) return;
    Target().Stun(false, true);
    ResumeTarget();
  }
};

class TimeEffectFreeze final : public TimeEffectBase {
 public:
  void Apply() override {
    TimeEffectBase::Apply();
    _holdsTarget = true;
    Target().SetFreeze(true, Master().Param1 == 1);
    // The dying thaw first.
    _death = Target().OnDieBefore.Subscribe([target = _target] {
      if (target) target->SetFreeze(false, false);
    });
    _death.AddTo(Target().Life());
  }
  void OnDestroy() override {
    // Dropped first, so that a death after this effect has ended no longer thaws through it.
    // Another freeze that is still running has its own subscription.
    _death.Dispose();
    TimeEffectBase::OnDestroy();
    if (Manager()->IsDoneByOther(*this, E_TimeEffect::Freeze)) return;
    Target().SetFreeze(false, false);
    ResumeTarget();
  }

 private:
  Subscription _death;
};

// Works by what the manager makes of it.
class TimeEffectInvincibility final : public TimeEffectBase {
 public:
  void Apply() override {
    // A protected hero needs no invincibility. The effect is already in the manager's list by now,
    // so it takes itself out. It does so without OnDestroy, because the base's Apply never ran and
    // there is nothing to take back. The caller still holds the effect, so it survives the
    // removal.
    auto* hero = dynamic_cast<GoCharacterHero*>(&Target());
    if (hero && hero->IsProtected())
      Manager()->ForceRemoveTimeEffect(*this);
    else
      TimeEffectBase::Apply();
  }
};

// Something that is on as long as the effect lasts.
class TimeEffectSwitch : public TimeEffectBase {
 public:
  void Apply() final {
    TimeEffectBase::Apply();
    Switch(true);
  }
  // With two effects of an identical skill, the first to end leaves the switch on and the last one
  // turns it off.
  void OnDestroy() final {
    TimeEffectBase::OnDestroy();
    if (!IsOnByOther()) Switch(false);
  }

 protected:
  virtual void Switch(bool on) = 0;
  GoCharacterHero* Hero() const { return dynamic_cast<GoCharacterHero*>(&Target()); }

 private:
  bool IsOnByOther() const {
    return std::ranges::any_of(Manager()->CurrentEffects(), [this](auto& other) {
      return other.get() != this && IsIdenticalSkill(*other->Data, *Data);
    });
  }
};

class TimeEffectSuperArmor final : public TimeEffectSwitch {
  void Switch(bool on) override {
    auto* hero = Hero();
    // A tag skill gives the same, and takes it back itself.
    if (hero && (on || !hero->IsPlayingTagSkill())) hero->SetTagSuperArmorMode(on);
  }
};

class TimeEffectIgnoreDamage final : public TimeEffectSwitch {
 public:
  explicit TimeEffectIgnoreDamage(std::vector<E_DamageType> types) : _types(std::move(types)) {}

 private:
  // Turning on covers all the types, but turning off spares what a hero's own skill still ignores.
  // When IgnoreMelee ends for a hero with FixedBodyAttackDamage, MeleeMissile hurts him again and
  // BodyAttack stays ignored.
  void Switch(bool on) override {
    for (auto type : _types)
      if (on || !IsIgnoredByRelic(type)) Target().SetIgnoreDamageType(type, on);
  }
  bool IsIgnoredByRelic(E_DamageType type) const {
    auto* hero = Hero();
    return type == E_DamageType::BodyAttack && hero && hero->HeroSkillManager &&
           hero->HeroSkillManager->GetHeroSkillApplyHandlerByType(E_HeroSkillType::FixedBodyAttackDamage);
  }

  std::vector<E_DamageType> _types;
};

class TimeEffectEnhanceHeroSkill final : public TimeEffectSwitch {
  void Switch(bool on) override {
    // A name that is no hero skill, or a target that is no hero, makes the effect run its time
    // without enhancing anything.
    auto skill = TryParseEnum<E_HeroSkillType>(Master().SkillTypeParam);
    auto* hero = Hero();
    if (skill && hero) hero->HeroSkillManager->SetEnhanceByType(*skill, on);
  }
};

TimeEffect CreateCC(const DataTimeEffect& data) {
  // A name that can't be parsed becomes -1, which matches no case and so ends at the throw below.
  // TimeEffectManager::Apply creates the effect before it changes its list, so there a bad row
  // leaves the running effects as they were.
  switch (TryParseEnum<E_TimeEffectCcType>(data.Master->SkillTypeParam).value_or(E_TimeEffectCcType(-1))) {
    case E_TimeEffectCcType::Stun:
      return std::make_shared<TimeEffectStun>();
    case E_TimeEffectCcType::Airborne:
      return CreateAirborne();
    case E_TimeEffectCcType::Freeze:
      return std::make_shared<TimeEffectFreeze>();
    case E_TimeEffectCcType::Snare:
      // The base is enough: the manager finds the name Snare in the row and sets its flag from
      // that.
      return std::make_shared<TimeEffectBase>();
    case E_TimeEffectCcType::Confusion:
      return CreateConfusion();
  }
  throw std::invalid_argument("unknown crowd control: " + data.Master->SkillTypeParam);
}

}  // namespace

TimeEffect CreateEvasion() { return std::make_shared<TimeEffectEvasion>(); }

TimeEffect CreateTimeEffect(const DataTimeEffect& data) {
  using enum E_TimeEffect;
  // There is no default, so a type without a case also gets the plain base below. A new kind that
  // should do something needs its own case here. The attack types share one class and differ only
  // in the kind of attack they pass to it.
  switch (data.EffectType) {
    case AttackStatus:
      return std::make_shared<TimeEffectAttack>();
    case AttackNormal:
      return std::make_shared<TimeEffectAttack>(E_HeroAttackType::Normal);
    case AttackTag:
      return std::make_shared<TimeEffectAttack>(E_HeroAttackType::TagSkill);
    case AttackCharge:
      return std::make_shared<TimeEffectAttack>(E_HeroAttackType::Charge);
    case MoveSpeed:
      return std::make_shared<TimeEffectMoveSpeed>();
    case Stun:
      return std::make_shared<TimeEffectStun>();
    case Freeze:
      return std::make_shared<TimeEffectFreeze>();
    case Speed:
      return std::make_shared<TimeEffectSpeedUp>();
    case CriticalStatus:
      return std::make_shared<TimeEffectCritical>();
    case CriticalDamage:
      return std::make_shared<TimeEffectCriticalDamage>();
    case AttackSpeed:
      return std::make_shared<TimeEffectAttackSpeedUp>();
    case Invincibility:
      return std::make_shared<TimeEffectInvincibility>();
    case DotDamage:
      return CreateDotDamage(data);
    case DotHeal:
      return CreateDotHeal(data);
    case DamageReduce:
      return std::make_shared<TimeEffectDamageReduce>();
    case DelayExplosion:
      return CreateDelayExplosion();
    case ShieldByHpRate:
      return CreateShieldByHpRate();
    case Airborne:
      return CreateAirborne();
    case SuperArmor:
      return std::make_shared<TimeEffectSuperArmor>();
    case IgnoreMissile:
      return std::make_shared<TimeEffectIgnoreDamage>(std::vector{E_DamageType::Missile});
    case IgnoreMelee:
      return std::make_shared<TimeEffectIgnoreDamage>(
          std::vector{E_DamageType::MeleeMissile, E_DamageType::BodyAttack});
    case EnhanceHeroSkill:
      return std::make_shared<TimeEffectEnhanceHeroSkill>();
    case CC:
      return CreateCC(data);
    case Confusion:
      return CreateConfusion();
    // These work by what the manager makes of them.
    case Snare:
    case SilenceShootSE:
      break;
  }
  return std::make_shared<TimeEffectBase>();
}

}  // namespace Korvane
