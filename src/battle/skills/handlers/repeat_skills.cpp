/*
 * Shoots extra missiles for the hero, at random enemies in fixed intervals or as an answer to
 * damage. Apply prepares the shooter, the missile script and the damage once, and later shots use
 * them again. Each skill has a clock that runs in battle time, is compared with a waiting time and
 * goes back to 0 when the skill acts. RepeatSkills lists the handlers by skill type.
 */
#include "battle/rules/battle_util.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "engine/core/random.h"

namespace Korvane {
namespace {

class HeroSkillApplyRepeatMissileRandomTarget final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    _missileShooter = MakeShooter();
    _script = std::make_shared<DataMissileScript>(Row().SkillId);
    _damage = RelicDamage(E_HeroAttackType::Normal, Rate(Row().Param1));
    Listen(EveryStep(), [this] {
      if (!Battle().IsGameStarted) return;
      _currentTime += BattleTime::GetDeltaTime(_hero->MyTeam());
      // The time runs on while the hero isn't active, so after a long absence it can shoot as soon
      // as it is back.
      if (_hero->IsActive() && _currentTime >= Rate(Row().Param2)) ShootAll();
    });
  }

 private:
  void ShootAll() {
    _currentTime = 0;
    auto targets = Battle().EnemyManager->Characters();
    // At least 1 is asked for, but no more than there are enemies, so an empty list gives no
    // shots.
    auto count = std::min(targets.size(), static_cast<size_t>(std::max(Row().Param3, 1)));
    for (size_t i = 0; i < count; ++i) {
      // Draws without repeats: each step swaps a random one of the rest into place i. With 5
      // enemies and 2 shots, the first is drawn from places 0 to 4 and the second from 1 to 4.
      auto other = Random::Range(static_cast<int>(i), static_cast<int>(targets.size()));
      std::swap(targets[i], targets[static_cast<size_t>(other)]);
      // An empty place or a gimmick uses up its draw, so fewer missiles may fly.
      if (!targets[i] || targets[i]->IsGimmick()) continue;
      Shoot(*_missileShooter, _script, _damage, _hero->Position() + BattleManager::DefaultShootPosUp,
            &targets[i]->Host(), UnitOf(targets[i]->Position() - _hero->Position()));
    }
  }

  std::shared_ptr<MissileShooter> _missileShooter;
  Shared<DataMissileScript> _script;
  std::shared_ptr<DamageParameter> _damage;
  float _currentTime = 0;
};

class HeroSkillApplyThornsMissile final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    _shooter = MakeShooter();
    _script = std::make_shared<DataMissileScript>(Row().SkillId);
    _damage = RelicDamage(E_HeroAttackType::Normal, Row().Param1 == 0 ? 1 : Rate(Row().Param1));
    // Starts with the cooldown over, so the first hit can be answered.
    _currentTime = Rate(Row().Param4);
    Listen(EveryStep(), [this] { _currentTime += BattleTime::GetDeltaTime(_hero->MyTeam()); });
    Listen(hero.OnDamage, [this](const std::shared_ptr<DamageInfo>& damage) {
      if (damage->Executor) StrikeBack(*damage->Executor);
    });
  }

 private:
  void StrikeBack(Object& executor) {
    if (!CanActive() || _currentTime < Rate(Row().Param4) || !RollOrAlways(Row().Param2)) return;
    // Traps have no limit.
    auto* attacker = executor.Get<GoCharacterBase>();
    if (Row().Param3 != 0 && attacker) {
      // A new attacker starts at 0. With a limit of 2, a third answer is stopped here, before the
      // cooldown is restarted.
      int& count = _checker[attacker->Data];
      if (count >= Row().Param3) return;
      ++count;
    }
    Shoot(*_shooter, _script, _damage, _hero->Position() + BattleManager::DefaultShootPosUp, &executor,
          UnitOf(executor.Position() - _hero->Position()));
    _currentTime = 0;
    AddActiveCount();
  }

  std::shared_ptr<MissileShooter> _shooter;
  Shared<DataMissileScript> _script;
  std::shared_ptr<DamageParameter> _damage;
  float _currentTime = 0;
  // Answers to each attacker. A pooled one that comes again has other data.
  std::map<Shared<DataCharacter>, int> _checker;
};

class HeroSkillApplyThornsChargeSkill final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto scripts = hero.DataHero->WeaponChargeMissileScripts();
    auto damage = RelicDamage(E_HeroAttackType::Charge, Rate(Row().Param1));
    // The clock starts at 0, so unlike the thorns missile this skill must first wait for a full
    // cooldown.
    Listen(EveryFrame(), [this] { _currentTime += BattleTime::GetDeltaTime(E_Team::Player); });
    Listen(hero.OnDamage,
           [this, shooter = MakeShooter(), scripts, damage](const std::shared_ptr<DamageInfo>& info) {
             if (!info->Executor || !CanActive() || _currentTime < Rate(Row().Param2)) return;
             // The shot goes to the nearest enemy, who needn't be the one that caused the damage.
             auto* nearest = Battle().EnemyManager->GetClosestCharacter(_hero->Position());
             if (!nearest) return;
             _currentTime = 0;
             if (!scripts.empty() && scripts.front())
               Shoot(*shooter, scripts.front(), damage, _hero->Position() + BattleManager::DefaultShootPosUp,
                     &nearest->Host(), UnitOf(nearest->Position() - _hero->Position()));
             AddActiveCount();
           });
  }

 private:
  float _currentTime = 0;
};

}  // namespace

HeroSkillKinds RepeatSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {RepeatMissileRandomTarget, OtherSkills, Make<HeroSkillApplyRepeatMissileRandomTarget>},
      {ThornsMissile, OtherSkills, Make<HeroSkillApplyThornsMissile>},
      {ThornsChargeSkill, OtherSkills, Make<HeroSkillApplyThornsChargeSkill>},
  };
  return kinds;
}

}  // namespace Korvane
