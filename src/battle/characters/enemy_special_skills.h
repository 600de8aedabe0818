#pragma once

#include "battle/characters/enemy_special_skill_handler.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/room/battle_enums.h"

namespace Korvane {

// What each kind does with its row's parameters is told here. "Dying" is the moment before the last
// animation.

class EnemySpecialSkill : public EnemySpecialSkillHandler {
 public:
  using EnemySpecialSkillHandler::EnemySpecialSkillHandler;

 protected:
  // For the enemy's life at most.
  void Tie(const Subscription& subscription) { subscription.AddTo(_enemy.Life()).AddTo(_disposable); }
  template <class F>
  void WhenDying(F action) {
    Tie(_enemy->OnDieBefore.AsStream().First().Subscribe(std::move(action)));
  }

  Subscriptions _disposable;
};

// ── Small ones ──

// Shares hit points with others of the same key (TargetId).
class EnemySpecialSkillHpLink final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy& enemy) override;
};

class EnemySpecialSkillCCIgnore final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool) override { Apply(enemy); }
  void ForceDeactivate() override;
};

// The player can't use tag skills while it lives.
class EnemySpecialSkillTagSkillLock final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool) override { Apply(enemy); }
  void ForceDeactivate() override { _disposable.Clear(); }
};

// Picks up what lies on the field: drops of the kind TargetId. The drops see to it.
class EnemySpecialSkillCollectFieldDrop final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy&) override {}
  E_FieldDropType GetFieldDropType() const;
};

// ── Phases of bosses ──

// A boss that stands still for a phase and trembles. It takes no hits, but what its parts suffer.
class EnemySpecialSkillPhase : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;

 protected:
  void BeginPhase();
  void EndPhase();
  bool IsAtHp(float rate) const;  // or below

  bool _isPhaseMode = false;
};

// At each further Param1 ‰ of lost hit points it throws Param2 gears within TimeValue seconds. Those that the
// player touches hurt it (Param3), the others heal it by Param4 ‰.
class EnemySpecialSkillBronzeGear final : public EnemySpecialSkillPhase {
 public:
  using EnemySpecialSkillPhase::EnemySpecialSkillPhase;
  void Apply(GoCharacterEnemy& enemy) override;

 private:
  Task<> PhaseAsync();
  std::vector<glm::vec3> FindPositions(int count) const;

  int _step = 1;
};

// From Param1 ‰ of its hit points on, and then each Param2 ‰, it throws out its core (TargetId) for TimeValue
// seconds. What the core suffers reaches the boss at Param3 ‰.
class EnemySpecialSkillBalrog final : public EnemySpecialSkillPhase {
 public:
  using EnemySpecialSkillPhase::EnemySpecialSkillPhase;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) override;

 private:
  Task<> PhaseAsync();
  void HandOverDamage(GoCharacterEnemy& core) const;
  static Task<> FlyAsync(LifePtr<GoCharacterEnemy> core, glm::vec3 spot);
  void LowerThreshold();

  Shared<DataCharacterEnemy> _coreEnemyData;
  float _targetHpRate = 0;
};

// ── Clones ──

// Dying, it leaves Param1 clones around it. TargetId lists their kinds, Param2 to Param5 their weights, and
// TargetId2 how each kind is reinforced. They can't be touched for Param6 ms.
class EnemySpecialSkillDestroyClone final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) override;
  void ForceDeactivate() override { _disposable.Clear(); }

 private:
  Task<> ActiveSkillAsync();
  size_t PickKind(size_t kinds) const;
  Shared<DataCharacterEnemy> MakeClone(int level) const;  // null, with an error, for an unknown kind
};

// Every TimeValue seconds a clone (TargetId) stands beside it, Param1 at most.
class EnemySpecialSkillTimeClone final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) override;
  void ForceDeactivate() override { _disposable.Clear(); }

 private:
  void Update();
  Task<> ActiveSkillAsync();

  float _curTime = 0;
  int _curCloneCount = 0;
};

// ── Missiles ── TargetId is the script

class EnemySpecialSkillMissile : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;

 protected:
  // Where a shot comes from. The enemy may be gone before it is fired.
  struct Origin {
    glm::vec3 Position{0}, Center{0}, Forward{0};
    std::shared_ptr<DamageParameter> Damage;
  };
  void Arm(GoCharacterEnemy& enemy);
  Origin GetOrigin() const;
  // At the controlled hero, or straight ahead.
  void Shoot(const Origin& origin, bool isForward = false) const;

  std::shared_ptr<MissileShooter> _missileShooter;

 private:
  Shared<DataMissileScript> _missileScript;
};

// When hit, it shoots back with a chance of Param1 ‰, but not again for TimeValue seconds.
class EnemySpecialSkillCounterAttack final : public EnemySpecialSkillMissile {
 public:
  using EnemySpecialSkillMissile::EnemySpecialSkillMissile;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool) override { Apply(enemy); }
  void ForceDeactivate() override { _disposable.Clear(); }

 private:
  float _restTime = 0;  // still to go
};

// Dying, it shoots after TimeValue seconds.
class EnemySpecialSkillDestroyMissile final : public EnemySpecialSkillMissile {
 public:
  using EnemySpecialSkillMissile::EnemySpecialSkillMissile;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) override;
  void ForceDeactivate() override { _disposable.Clear(); }

 private:
  Task<> ActiveSkillAsync();
};

// Its last animation is a countdown of TimeValue seconds over a warning (ActiveEffect, as large as Param1 ‰);
// then it shoots.
class EnemySpecialSkillDestroyExplosion final : public EnemySpecialSkillMissile {
 public:
  using EnemySpecialSkillMissile::EnemySpecialSkillMissile;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) override;

 private:
  Task<> DieAnimation();
};

// Shoots ahead every TimeValue seconds, and with Param1 also at the beginning.
class EnemySpecialSkillRepeatMissile final : public EnemySpecialSkillMissile {
 public:
  using EnemySpecialSkillMissile::EnemySpecialSkillMissile;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) override;
  void ForceDeactivate() override { _disposable.Clear(); }

 private:
  void Update();

  float _curTime = 0;
  bool _hasBegun = false;
};

// ── Around it ──

// Once it acts, a chain links it to the nearest enemy that has none. It hurts with Param1 ‰ of its attack.
class EnemySpecialSkillChainCharacter final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy& enemy) override;

 private:
  Task<> ApplyAsync();
};

// Param2 objects (TargetId) circle around it. Whom they touch gets a time effect (TargetId2) of Param1 ‰ of
// its attack.
class EnemySpecialSkillRotationAround final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy& enemy) override;

 private:
  Task<> CreateAsync();
  void AddTouchEffect(Object& object) const;
};

// Only when the tree says so, it raises a shield that regains Param2 points a second after Param3 seconds
// without a hit. It lasts TimeValue seconds.
class EnemySpecialSkillGenerateShield final : public EnemySpecialSkill {
 public:
  EnemySpecialSkillGenerateShield(DataEnemySpecialSkill data, int shieldHp)
      : EnemySpecialSkill(std::move(data)), _shieldHp(shieldHp) {}
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) override;
  void ForceDeactivate() override;

 private:
  int _shieldHp;
  bool _isRaised = false;
  Subscription _lifetime;
};

// Seen for Param2 ms, gone for Param1 ms, and so on.
class EnemySpecialSkillDisappearByTime final : public EnemySpecialSkill {
 public:
  using EnemySpecialSkill::EnemySpecialSkill;
  void Apply(GoCharacterEnemy& enemy) override;
  void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) override;
  void ForceDeactivate() override;

 private:
  void Update();
  void Show(bool isDisappear);

  float _curTime = 0;
  bool _isDisappearMode = false;
  Tween _fade;
};

}  // namespace Korvane
