/*
 * Skill handlers that add something to a hero's normal attacks. Two of them build on a shared base
 * and do their work in OnActive, one raising the critical value, the other firing an extra
 * missile. The third listens to the end of attacks itself and picks out one step of the combo.
 * Settings come from the skill's row, and the function at the end ties each handler to its skill
 * type.
 */
#include "battle/skills/handlers/normal_attack_count_skill.h"

namespace Korvane {
namespace {

// For that one attack.
class HeroSkillApplyAttackCountCritical final : public HeroSkillApplyNormalAttackCountBase {
 protected:
  void OnActive(glm::vec3) override {
    int bonus = Row().Param2;
    _hero->StatusHero->ApplyCriticalUp(bonus);
    // First() limits this to one attack end. The lambda holds the status and the amount rather
    // than the handler, so exactly what was given is taken back: a bonus of 30 is followed by -30.
    ListenForRoom(_hero->OnNormalAttackEnd.AsStream().First(),
                  [status = _hero->StatusHero, bonus] { status->ApplyCriticalUp(-bonus); });
  }
};

// Fires from the hero or from its partner, as the constructor argument says. The target is the
// hero's in both cases.
class HeroSkillApplyAttackCountMissile final : public HeroSkillApplyNormalAttackCountBase {
 public:
  explicit HeroSkillApplyAttackCountMissile(SkillExecutor executor) : _executor(executor) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyNormalAttackCountBase::Apply(hero, isFirstApply);
    _missileShooter = MakeShooter();
  }
  void Release() override {
    HeroSkillApplyNormalAttackCountBase::Release();
    if (_missileShooter) _missileShooter->Stop();
  }

 protected:
  // Uses the shooter unchecked, so Apply must have run before.
  void OnActive(glm::vec3 position) override {
    auto* target = _hero->Target();
    bool isOwn = _executor == SkillExecutor::ControlHero;
    auto* shooter = isOwn ? _hero.Get() : Partner();
    if (!target || !shooter) return;
    // A Param2 below 1 means full damage: 0 gives a rate of 1, not a missile without damage.
    float rate = Row().Param2 < 1 ? 1 : Rate(Row().Param2);
    Shoot(*_missileShooter, std::make_shared<DataMissileScript>(GetSkillIdWithLevel(E_ElementType::Neutral)),
          Marked(shooter->GetDamageParam(E_HeroAttackType::Normal)->Copy(rate)),
          isOwn ? position : shooter->Position(), &target->Host(),
          UnitOf(target->Position() - shooter->Position()));
  }

 private:
  SkillExecutor _executor;
  std::shared_ptr<MissileShooter> _missileShooter;
};

// One step of the combo does something more.
class HeroSkillApplyNormalAttackIndex final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool) override {
    // The base Apply isn't called here, so the hero is stored by hand; the listener and the
    // helpers below need it.
    _hero = hero;
    _missileShooter = MakeShooter();
    _script = DataMissileScript::Create(Row().SkillId);
    if (auto row = TimeEffectMaster::GetOrDefault(Row().SkillId2))
      _timeEffect = std::make_shared<DataTimeEffect>(row, Data->Level);
    // Worked out once and shared by all missiles of this handler.
    _damage = RelicDamage(E_HeroAttackType::Normal);
    Listen(hero.OnNormalAttackEnd, [this](const GoCharacterHero::AttackEnd& attack) {
      // The step is compared before the cooltime is asked about, so other steps don't reach it.
      // With Param2 at 2, attacks with index 0 and 1 end here.
      if (!CanActive() || !_hero->IsActive() || attack.Index != Row().Param2) return;
      if (!PassCooltime(Rate(Row().Param1)) || !attack.Target) return;
      auto& enemy = *attack.Target;
      // Script and time effect are both optional and checked apart, so a row may bring either one
      // or both.
      if (_script)
        Shoot(*_missileShooter, _script, _damage, enemy.Position(), &enemy.Host(),
              UnitOf(enemy.Position() - _hero->Position()));
      if (_timeEffect) _hero->ApplyTimeEffect(_timeEffect);
      AddActiveCount();
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_missileShooter) _missileShooter->Stop();
  }

 private:
  std::shared_ptr<MissileShooter> _missileShooter;
  Shared<DataMissileScript> _script;
  Shared<DataTimeEffect> _timeEffect;
  std::shared_ptr<DamageParameter> _damage;
};

}  // namespace

HeroSkillKinds AttackCountSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  // Static, so the table is built on the first call and stays alive for whoever uses the result.
  // One class serves both missile types through the argument given to Make.
  static const HeroSkillKind kinds[] = {
      {AttackCountMissile, OtherSkills, Make<HeroSkillApplyAttackCountMissile, SkillExecutor::ControlHero>},
      {AttackCountMissileByPartner, OtherSkills,
       Make<HeroSkillApplyAttackCountMissile, SkillExecutor::Partner>},
      {AttackCountCriticalUp, OtherSkills, Make<HeroSkillApplyAttackCountCritical>},
      {NormalAttack, OtherSkills, Make<HeroSkillApplyNormalAttackIndex>},
  };
  return kinds;
}

}  // namespace Korvane
