/*
 * Applies hero skills that depend on how far enemies stand from the hero: weakening those in a
 * radius, raising a stat while one is near or none is, and shooting at the nearest. Apply reads
 * the skill's row and starts listening to steps or frames; each callback measures distance anew
 * and acts on what it finds. Lasting changes are remembered as amounts, so that leaving the radius
 * or Release gives back exactly what was added or taken. The shooting skills instead keep a timer
 * that starts full. DistanceSkills ties the skill types to these handlers.
 */
#include "battle/room/battle_prefab_cache.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "common/pools/simple_pool.h"
#include "engine/core/random.h"

namespace Korvane {
namespace {

// Weakens every enemy near the hero, and shows that on them.
class HeroSkillApplyDistanceUnderApplyAllBase : public HeroSkillApplyHandler {
 public:
  explicit HeroSkillApplyDistanceUnderApplyAllBase(std::string effectName)
      : _attackEffectName(std::move(effectName)) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    // The rest runs on after Apply has returned, because the effect prefab may still have to load.
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    ApplyAsync().Forget();
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    // Tells an ApplyAsync that still waits for its prefab not to start listening afterwards.
    _isReleased = true;
    LetAll();
  }

 protected:
  struct Near {
    // Tested before each use, since an enemy can vanish while it is listed here.
    LifePtr<GoCharacterEnemy> Enemy;
    Ptr<Object> Effect;
    float Taken = 0;  // of what it had
  };
  // Gives how much that was.
  virtual float OnActive(GoCharacterEnemy& enemy) = 0;
  // Must undo OnActive with the stored amount. Working it out again could give another number if
  // the enemy's stats have changed in between.
  virtual void OnRelease(GoCharacterEnemy& enemy, float taken) = 0;

  // Half of it for a boss.
  float ReductionRate(const GoCharacterEnemy& enemy) const {
    int rate = Row().Param2;
    // The half is brought back to a whole number before Rate sees it. A Param2 of 30 counts as 15
    // for a boss.
    return Rate(enemy.IsBoss() ? MathfExt::RoundUpToInt(static_cast<float>(rate) * 0.5f) : rate);
  }

 private:
  Task<> ApplyAsync() {
    _original = co_await Battle().PrefabCache->GetOrLoadAsync("Effect/" + _attackEffectName);
    if (!_original) {
      LogError("{} is not found", _attackEffectName);
      co_return;
    }
    // Release may have come, or the hero may be gone, during the load. Listening then would weaken
    // enemies with nobody left to restore them.
    if (_hero && !_isReleased) Listen(EveryStep(), [this] { Check(); });
  }

  // Runs every step. Enemies that died or left are let go first, then those in the radius are
  // taken or have their effect moved.
  void Check() {
    // The hero in play has the same skill. For a moment of a tag both are there.
    if (!_hero->IsActive() || !IsControlHero()) return LetAll();
    float radius = ConvertIntToDistance(Row().Param1);
    auto isNear = [&](GoCharacterEnemy& enemy) {
      return !enemy.IsDie() && glm::distance(_hero->Position(), enemy.Position()) <= radius;
    };
    // The predicate also does the work of letting go. That is sound because erase_if calls it
    // exactly once for each element, so no enemy gets its stats back twice.
    std::erase_if(_near, [&](Near& near) {
      if (near.Enemy && isNear(*near.Enemy)) return false;
      Let(near);
      return true;
    });
    // Enemies already listed come through here too, which is what makes their effects follow them.
    for (auto& enemy : Battle().EnemyManager->FieldEnemies())
      if (enemy && isNear(*enemy)) Take(*enemy);
  }
  // Weakens an enemy only when it is not listed yet. One that stays near for 100 steps loses its
  // stats once and has its effect moved 100 times.
  void Take(GoCharacterEnemy& enemy) {
    auto known = std::ranges::find_if(_near, [&](Near& near) { return near.Enemy == &enemy; });
    if (known == _near.end()) {
      // Braced initializers run in order, so the effect is rented before OnActive changes the
      // enemy.
      _near.push_back({.Enemy = &enemy,
                       .Effect = Battle().EffectPool->Rent(_original->Original()),
                       .Taken = OnActive(enemy)});
      known = _near.end() - 1;
      if (known->Effect) known->Effect->SetActive(true);
    }
    if (known->Effect) known->Effect->SetPosition(enemy.Position());
  }
  void LetAll() {
    // The list is emptied before anything is let go, so calling this again does nothing. Check
    // relies on that, as it comes here every step while the hero is not in play.
    for (auto& near : std::exchange(_near, {})) Let(near);
  }
  void Let(Near& near) {
    if (near.Enemy) OnRelease(*near.Enemy, near.Taken);
    // The enemy is restored even without an effect. The pool is reached through the battle, so it
    // is left alone once the battle manager no longer exists.
    if (!near.Effect || !BattleManager::IsExist()) return;
    near.Effect->SetActive(false);
    Battle().EffectPool->Return(*near.Effect);
  }

  std::string _attackEffectName;  // below "Effect/"
  Shared<Template> _original;
  std::vector<Near> _near;
  bool _isReleased = false;
};

class HeroSkillApplyDistanceUnderAttackDown final : public HeroSkillApplyDistanceUnderApplyAllBase {
 public:
  HeroSkillApplyDistanceUnderAttackDown()
      : HeroSkillApplyDistanceUnderApplyAllBase("Common/Buff/vfx_debuff_poison_01") {}

 protected:
  float OnActive(GoCharacterEnemy& enemy) override {
    // Made whole before it is both subtracted and returned, so the two casts to int match. A rate
    // of 0.25 on an attack of 40 takes 10, and 10 comes back later even if the attack has changed
    // by then.
    float attack = Rounded(ReductionRate(enemy) * static_cast<float>(enemy.Status()->Atk()));
    enemy.Status()->ApplyAttackUp(-static_cast<int>(attack));
    AttachEffectAsync(_hero, true).Forget();
    return attack;
  }
  void OnRelease(GoCharacterEnemy& enemy, float taken) override {
    enemy.Status()->ApplyAttackUp(static_cast<int>(taken));
  }
};

class HeroSkillApplyDistanceUnderMoveSpeedDown final : public HeroSkillApplyDistanceUnderApplyAllBase {
 public:
  HeroSkillApplyDistanceUnderMoveSpeedDown()
      : HeroSkillApplyDistanceUnderApplyAllBase("Common/Buff/vfx_debuff_slow_01") {}

 protected:
  float OnActive(GoCharacterEnemy& enemy) override {
    // The rate is added to the enemy's speed rate, not multiplied in, so adding the same number
    // later cancels it whatever else was added meanwhile.
    enemy.Status()->AddMoveSpeedRate(-ReductionRate(enemy));
    return ReductionRate(enemy);
  }
  void OnRelease(GoCharacterEnemy& enemy, float taken) override { enemy.Status()->AddMoveSpeedRate(taken); }
};

// Looks for the enemy that is nearest to the hero.
class NearestEnemySkill : public HeroSkillApplyHandler {
 protected:
  // Asked before EnemyInRange, so that no search starts while there is no enemy manager.
  static bool IsExistEnemy() { return Battle().EnemyManager && Battle().EnemyManager->IsExistEnemy(); }
  // Null where the nearest one is dead or too far.
  GoCharacterEnemy* EnemyInRange() const {
    auto* enemy = NearestEnemy(_hero->Position());
    if (!enemy || enemy->IsDie()) return nullptr;
    float distance = glm::distance(_hero->Position(), enemy->Position());
    return distance <= ConvertIntToDistance(Row().Param1) ? enemy : nullptr;
  }
};

// Holds while an enemy is near.
class HeroSkillApplyDistanceUnderUp final : public NearestEnemySkill {
 public:
  explicit HeroSkillApplyDistanceUnderUp(Stat stat) : _stat(stat) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    float base =
        _stat == Stat::Attack ? static_cast<float>(hero.DataHero->Atk()) : hero.StatusHero->MoveSpeed();
    // Fixed once here, so raising and lowering use the same amount. A rate of 0.2 on a base of 50
    // gives 10, and later changes of the base don't alter it.
    _up = Rounded(Rate(Row().Param2) * base);
    Listen(EveryFrame(), [this] {
      // With the hero dead or no enemy in the field, the last state is kept rather than switched
      // off.
      if (!_hero->IsDie() && IsExistEnemy()) SetActive(EnemyInRange() != nullptr);
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) SetActive(false);
  }

 private:
  // Touches the stat only when the state flips. Near, near, away with an _up of 10 gives +10,
  // nothing, then -10, so calling it every frame doesn't pile up.
  void SetActive(bool active) {
    if (std::exchange(_isActive, active) != active) Raise(*_hero->StatusHero, _stat, active ? _up : -_up);
  }

  Stat _stat;
  float _up = 0;
  bool _isActive = false;
};

// Holds while none is near.
class HeroSkillApplyDistanceUnderNotExistEnemyAttackSpeedUp final : public NearestEnemySkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // Taken from BaseAtkSpeed and kept, so that the later subtraction equals the addition.
    _speedUp =
        MathfExt::RoundUpToInt(Rate(Row().Param2) * static_cast<float>(hero.StatusHero->BaseAtkSpeed()));
    Listen(EveryFrame(), [this] {
      // An empty field doesn't count as none being near: an enemy must exist somewhere before the
      // state changes.
      if (_hero->IsActive() && IsExistEnemy()) SetActive(!EnemyInRange());
    });
    UndoAtRelease([this] { SetActive(false); });
  }

 private:
  void SetActive(bool active) {
    if (std::exchange(_isActive, active) != active)
      _hero->StatusHero->ApplyAttackSpeedUp(active ? _speedUp : -_speedUp);
  }

  int _speedUp = 0;
  bool _isActive = false;
};

// From the hero in play, or from the one who waits.
class HeroSkillApplyDistanceUnderMissile final : public NearestEnemySkill {
 public:
  explicit HeroSkillApplyDistanceUnderMissile(SkillExecutor executor) : _skillTarget(executor) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    _missileShooter = MakeShooter();
    _script = std::make_shared<DataMissileScript>(GetSkillIdWithLevel(E_ElementType::Neutral));
    _damage = RelicDamage(E_HeroAttackType::Normal, Rate(Row().Param2));
    // Starts full, so the first shot needs no wait. With an interval of 2 it comes on the first
    // step with an enemy in range, and the next after 2 more of battle time.
    _currentTime = Rate(Row().Param3);
    Listen(EveryStep(), [this] { Check(); });
    if (Row().SkillId2.empty()) return;
    _timeEffect = TimeEffectMaster::First<&TimeEffectMaster::SkillId>(Row().SkillId2);
    if (_timeEffect)
      Listen(_missileShooter->OnHitCharacter, [this](const MissileShooter::Contact& hit) {
        auto* enemy = dynamic_cast<GoCharacterEnemy*>(hit.Character.Get());
        // A boss never gets the time effect. Any other character gets it when the random value is
        // at most the rate in Param4.
        if (!hit.Character || (enemy && enemy->IsBoss()) || Random::Value() > Rate(Row().Param4)) return;
        hit.Character->ApplyTimeEffect(std::make_shared<DataTimeEffect>(_timeEffect, 1));
      });
  }

 private:
  void Check() {
    // Time passes only during the turn of the chosen executor, so swapping heroes pauses the timer
    // without resetting it.
    bool isItsTurn = _skillTarget == SkillExecutor::Partner ? IsWaiting() : _hero->IsActive();
    if (!CanActive() || !isItsTurn || !IsExistEnemy()) return;
    _currentTime += BattleTime::GetDeltaTime(_hero->MyTeam());
    if (_currentTime < Rate(Row().Param3)) return;
    auto* enemy = EnemyInRange();
    // The time is kept when nobody is in range, so the shot leaves as soon as an enemy comes near.
    if (!enemy) return;
    _currentTime = 0;
    Shoot(*_missileShooter, _script, _damage, _hero->Position(), &enemy->Host());
    AddActiveCount();
  }

  SkillExecutor _skillTarget;
  std::shared_ptr<MissileShooter> _missileShooter;
  Shared<DataMissileScript> _script;
  std::shared_ptr<DamageParameter> _damage;
  Tarsel::Row<TimeEffectMaster> _timeEffect;
  float _currentTime = 0;
};

// The hero who waits blinks, and bursts.
class HeroSkillApplyDistanceUnderExplosionByPartner final : public NearestEnemySkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    _missileShooter = MakeShooter();
    _script = std::make_shared<DataMissileScript>(GetSkillIdWithLevel(E_ElementType::Neutral));
    _currentTime = Rate(Row().Param3);
    Listen(EveryStep(), [this] {
      if (!CanActive() || !IsWaiting() || !IsExistEnemy()) return;
      // Stands still during the blinking, so the interval counts from the burst and a second
      // explosion can't start over the first.
      if (!_isPlaying) _currentTime += BattleTime::GetDeltaTime(_hero->MyTeam());
      if (_currentTime < Rate(Row().Param3)) return;
      auto* enemy = EnemyInRange();
      if (!enemy) return;
      _currentTime = 0;
      PlayExplosion(enemy).Forget();
      AddActiveCount();
    });
  }

 private:
  // Stops the hero, blinks for 15 times 0.067, about one second, then bursts at the enemy if it
  // still exists. The hero's logic resumes either way.
  Task<> PlayExplosion(LifePtr<GoCharacterEnemy> enemy) {
    _isPlaying = true;
    _hero->Stop();
    _hero->PauseLogic();
    for (int i = 0; i < 15; ++i) {
      // Even turns light it and odd ones darken it. The last turn, 14, leaves it lit, so it is put
      // out after the loop.
      _hero->SetRimLight(i % 2 == 0);
      co_await Life().Delay(0.067);
    }
    _isPlaying = false;
    if (enemy) {
      // Read after the blinking, so the burst uses the attack the hero has by then.
      auto damage = Marked(_hero->GetDamageParam(E_HeroAttackType::Normal));
      damage->AttackRate *= Rate(Row().Param2);
      Shoot(*_missileShooter, _script, damage, _hero->Position(), &enemy->Host());
    }
    _hero->SetRimLight(false);
    _hero->ResumeLogic();
  }

  std::shared_ptr<MissileShooter> _missileShooter;
  Shared<DataMissileScript> _script;
  float _currentTime = 0;
  bool _isPlaying = false;
};

}  // namespace

HeroSkillKinds DistanceSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  // Static, because what is returned may refer to the table after the call. Skills that differ
  // only in stat or executor share one class and pass the difference as a template argument.
  static const HeroSkillKind kinds[] = {
      {DistanceUnderMoveSpeedUp, Any, Make<HeroSkillApplyDistanceUnderUp, Stat::MoveSpeed>},
      {DistanceUnderMoveSpeedDown, OtherTypes, Make<HeroSkillApplyDistanceUnderMoveSpeedDown>},
      {DistanceUnderAttackUp, Any, Make<HeroSkillApplyDistanceUnderUp, Stat::Attack>},
      {DistanceUnderAttackDown, OtherTypes, Make<HeroSkillApplyDistanceUnderAttackDown>},
      {DistanceUnderMissileByPartner, Any, Make<HeroSkillApplyDistanceUnderMissile, SkillExecutor::Partner>},
      {DistanceUnderMissile, Any, Make<HeroSkillApplyDistanceUnderMissile, SkillExecutor::ControlHero>},
      {DistanceUnderExplosionByPartner, Any, Make<HeroSkillApplyDistanceUnderExplosionByPartner>},
      {DistanceUnderNotExistEnemyAttackSpeedUp, Any,
       Make<HeroSkillApplyDistanceUnderNotExistEnemyAttackSpeedUp>},
  };
  return kinds;
}

}  // namespace Korvane
