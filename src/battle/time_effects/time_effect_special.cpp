/*
 * Gives four battle effects their special behaviour: a toss into the air, a weakening with aimless
 * staggering, an explosion at the end, and a shield that swallows damage. Each starts its work in
 * Apply and ends it in OnDestroy, around the base class's own handling. Numbers that must stay the
 * same for the whole run, such as the amounts taken from a character, are kept in fields.
 * Subscriptions that call back into an effect are gathered in a member that OnDestroy clears. The
 * classes are hidden here and made through the Create functions at the end.
 */
#include <glm/gtc/quaternion.hpp>

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_damage_text_manager.h"
#include "battle/hud/battle_ui.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/character_status.h"
#include "battle/rules/condition_property_up.h"
#include "battle/rules/damage_parameter.h"
#include "battle/time_effects/time_effect_kinds.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/characters/data_character_enemy.h"
#include "data/characters/units.h"
#include "data/skills/data_missile_script.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"

namespace Korvane {

namespace {

// Throws its character into the air. An enemy is dazed for a moment after it has come down.
class TimeEffectAirborne final : public TimeEffectBase {
 public:
  void Apply() override {
    TimeEffectBase::Apply();
    // Apply returns while the toss is still going on; the task does the rest, so OnDestroy may
    // come before the landing.
    ProcessAirborneSkillAsync().Forget();
  }
  void OnDestroy() override {
    TimeEffectBase::OnDestroy();
    // Frozen, it came down at once, and may have thawed before the toss was over.
    if (_hasLanded) ResumeTarget();
  }

 private:
  // Its additional skill comes down with the character.
  bool AutoExecuteAddSkill() const override { return false; }

  Task<> ProcessAirborneSkillAsync() {
    // A hero gives null here, so he is tossed without the pause and without the daze that follows.
    auto* enemy = dynamic_cast<GoCharacterEnemy*>(&Target());
    if (enemy) {
      _holdsTarget = true;
      enemy->PauseLogic();
    }
    // All that follows waits for the end of the jump, so the daze begins on the ground and its
    // length adds to that of the toss.
    co_await Target().JumpAsync(Target().Position(), Master().Time, false, -20, true);
    if (enemy && Master().Param1 > 0) {
      Target().Stun(true, false);
      co_await Target().Life().Delay(ConvertIntToTime(Master().Param1));
      Target().Stun(false, true);
    }
    // Set before the resume: an OnDestroy from now on resumes the target itself, while one that
    // came earlier left that to the next line.
    _hasLanded = true;
    ResumeTarget();  // a hero's stun may have ended while he was in the air
    // Since the automatic start is turned off above, this is where the additional skill begins; a
    // target that died in the toss doesn't get it.
    if (!Target().IsDie()) ExecuteAddSkill();
  }

  bool _hasLanded = false;
};

// Weakens its character. Ordinary enemies stagger about.
class TimeEffectConfusion final : public TimeEffectBase {
 public:
  void Apply() override {
    TimeEffectBase::Apply();
    auto& status = *Target().Status();
    // The amounts are worked out once, before anything is weakened. OnDestroy has to give back
    // exactly these, and working them out again from the lowered status would give other numbers.
    _attackSpeed = GetTargetValueWithLevelMod(status.BaseAtkSpeed());
    _moveSpeed = GetTargetValueWithLevelMod(status.MoveSpeed());
    _def = GetTargetValueWithLevelMod(status.BaseDef());
    Weaken(1);
    // Heroes fail the cast, and bosses and enemies of the fixed move type fail the checks. They
    // are weakened but keep their own logic.
    auto* enemy = dynamic_cast<const DataCharacterEnemy*>(Target().Data.get());
    if (enemy && enemy->Grade != E_EnemyGrade::Boss && enemy->MoveType != E_MoveType::Fixed) Wander();
  }
  void OnDestroy() override {
    TimeEffectBase::OnDestroy();
    // The staggering has to stop before the target is resumed, or it would go on pushing a
    // character that acts by itself again.
    _wandering.Clear();
    Weaken(-1);
    ResumeTarget();
  }

 private:
  // 1 takes the amounts away and -1 gives them back: with a _def of 30 the status gets -30 first
  // and +30 at the end. The calls must come in pairs.
  void Weaken(int sign) {
    auto& status = *Target().Status();
    status.ApplyAttackSpeedUp(-sign * _attackSpeed);
    status.ApplyMoveSpeedUp(static_cast<float>(-sign) * _moveSpeed);
    status.ApplyDefUp(-sign * _def);
  }

  void Wander() {
    _holdsTarget = true;
    Target().PauseLogic();
    ChangeDirection();
    // Who falls with hit points left would stagger on.
    Target().OnDieBefore.Subscribe([this] { _wandering.Clear(); }).AddTo(_wandering);
    Subscription::FromAction([this] { _wandering.Clear(); }).AddTo(Target().Life()).AddTo(_wandering);
    // However small Param1 is, the direction changes at most every 0.1 seconds.
    Interval(std::max(ConvertIntToTime(Master().Param1), 0.1f))
        .Subscribe([this] { ChangeDirection(); })
        .AddTo(_wandering);
    EveryFrame()
        .Subscribe([this] {
          // In the air it is neither turned nor moved. The direction stays, so it staggers on the
          // same way after landing.
          if (!_target || Target().IsJump()) return;
          Target().LookAtUpdateByDirection(_direction, 1);
          Target().Move(_direction, 1, true, true);
        })
        .AddTo(_wandering);
  }

  void ChangeDirection() {
    if (!_target || Target().IsJump()) return;
    // Turns the forward vector about the upright axis, which keeps it level and of length 1: 90
    // degrees give (1, 0, 0).
    _direction =
        glm::angleAxis(glm::radians(Random::Range(0.0f, 360.0f)), glm::vec3(0, 1, 0)) * glm::vec3(0, 0, 1);
    Target().LookAtDirect(Target().Position() + _direction, false, false);
  }

  int _attackSpeed = 0, _def = 0;
  float _moveSpeed = 0;
  glm::vec3 _direction{0};
  Subscriptions _wandering;
};

// Explodes when it ends or when its character dies.
class TimeEffectDelayExplosion final : public TimeEffectBase {
 public:
  void Apply() override {
    TimeEffectBase::Apply();
    auto& row = Master();
    // A row with no value of its own passes on the full external value instead of nothing.
    float scale = row.SkillValue == 0 ? 1 : ConvertIntToRate(row.SkillValue);
    // Fractions go up: a scale of 0.5 and an external value of 101 make an attack of 51.
    _attack = MathfExt::RoundUpToInt(scale * static_cast<float>(Data->CustomValueByExternal));
    _damage = std::make_shared<DamageParameter>(E_DamageType::Missile, _attack, &Target().Host());
    // Rates of several damage bonuses add up, so two of 0.1 raise the attack rate by 0.2; bonuses
    // of other kinds are passed over.
    for (auto& bonus : Data->ConditionPropertiesByExternal)
      if (bonus->Property == ConditionPropertyUp::E_Property::DamageUp)
        _damage->AttackRate += ConvertIntToRate(bonus->PropertyUpValue);
    _script = DataMissileScript::Create(row.ExtensionMasterKey);
    // Either the end of the effect or the death of its character sets it off, whichever comes
    // first.
    OnComplete.Subscribe([this] { Shoot(); }).AddTo(_armed);
    Target().OnDie.Subscribe([this] { Shoot(); }).AddTo(Target().Life()).AddTo(_armed);
  }
  void OnDestroy() override {
    TimeEffectBase::OnDestroy();
    _armed.Clear();
  }
  std::pair<int, int> GetResultValues() const override { return {_attack, 0}; }

 private:
  void Shoot() {
    // The shot takes the script out of the field, so a second trigger finds null and there is one
    // explosion at most.
    if (!_script || !_target) return;
    auto& object = Target().Host();
    // It hurts those beside the target.
    auto shooter = MissileShooter::Create(BattleManager::Instance()->MissileManager,
                                          BattleUtil::GetTargetTeamType(Target().MyTeam()), nullptr);
    shooter
        ->ShootAsync({.ShootPos = object.Position(),
                      .Direction = object.Forward(),
                      .MissileScript = std::exchange(_script, nullptr),
                      .DamageParameter = _damage,
                      .TargetPos = object.Position(),
                      .Target = object})
        .Forget();
    _armed.Clear();
  }

  int _attack = 0;
  std::shared_ptr<DamageParameter> _damage;
  Shared<DataMissileScript> _script;  // null once it has exploded
  Subscriptions _armed;
};

// Takes damage in its character's place. What is too much for it goes through.
class TimeEffectShieldByHpRate final : public TimeEffectBase {
 public:
  void Apply() override {
    auto* hero = dynamic_cast<GoCharacterHero*>(&Target());
    if (hero && hero->IsProtected()) {
      // Leaves before the base class has applied anything, so there is nothing to take back and
      // the effect can simply be forgotten.
      Manager()->ForceRemoveTimeEffect(*this);
      return;
    }
    TimeEffectBase::Apply();
    _shieldHp = HpOf(*Data);
    // It takes hits. Forced damage goes past it, and must not wear it, too.
    Target().OnDamageAfter.Subscribe([this](auto& after) { Absorb(*after.Damage); }).AddTo(_listening);
  }
  // A further shield adds to what is left and starts the time anew: 30 left and 100 new make 130
  // for a full lifetime.
  bool Merge(const DataTimeEffect& data) override {
    _shieldHp += HpOf(data);
    _curLifeTime = 0;
    return true;
  }
  void OnDestroy() override {
    TimeEffectBase::OnDestroy();
    _listening.Clear();
  }
  std::pair<int, int> GetResultValues() const override { return {_shieldHp, 0}; }

 private:
  // A share of the maximum hit points at this moment, rounded up: a rate of 0.1 of 1005 gives 101.
  // A later change of the maximum doesn't alter the shield.
  int HpOf(const DataTimeEffect& data) const {
    return MathfExt::RoundUpToInt(ConvertIntToRate(data.Master->SkillValue) *
                                  static_cast<float>(Target().Status()->MaxHp()));
  }

  void Absorb(const DamageInfo& info) {
    _shieldHp -= info.Damage;
    // A shield at exactly 0 stays. With 50 left, a hit of 50 is swallowed whole; the next one of
    // 20 leaves -20, which breaks it and sends 20 through.
    if (_shieldHp >= 0) {
      if (auto& ui = BattleManager::Instance()->UI)
        ui->DamageTextManager->Spawn(E_DamageTextType::Hit, Target().HeadTransformForUI()->Position(),
                                     std::to_string(info.Damage));
      return;
    }
    // The release may drop the last other owner, and the manager is still asked for through this
    // object afterwards.
    auto self = shared_from_this();
    _listening.Clear();
    int rest = -_shieldHp;
    auto types = info.DamageTypes;
    ForceRelease();
    // Another shield has taken the same hit.
    if (!Manager()->IsShielded) Target().ForceDamage(rest, types, false, E_ElementType::Neutral);
  }

  int _shieldHp = 0;
  Subscriptions _listening;
};

}  // namespace

TimeEffect CreateAirborne() { return std::make_shared<TimeEffectAirborne>(); }
TimeEffect CreateConfusion() { return std::make_shared<TimeEffectConfusion>(); }
TimeEffect CreateDelayExplosion() { return std::make_shared<TimeEffectDelayExplosion>(); }
TimeEffect CreateShieldByHpRate() { return std::make_shared<TimeEffectShieldByHpRate>(); }

}  // namespace Korvane
