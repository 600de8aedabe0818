#pragma once

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_base.h"
#include "battle/characters/shield_hp.h"
#include "data/characters/data_character_enemy.h"
#include "engine/anim/tween.h"

namespace Korvane {

class CharacterComponentObjectActivator;
class EnemySpecialSkillHandler;
class FieldIndicator;
class LookAtTargetForCharacter;
class ShieldGaugeBar;

// What an enemy gathers in one life beyond that of any character.
struct EnemyState {
  bool IsStartAI = false;     // its behaviour tree has been started once
  bool IsSuperArmor = false;  // hits neither stop it nor push it back
  Shared<DataEnemySummon> CurrentSummonData;
  int CurrentSummonMonsterCount = 0;  // that live

 protected:
  std::vector<Shared<EnemySpecialSkillHandler>> _specialSkillHandlers;
  Shared<DataMissileScript> _currentSkill;  // shot at the next event of its animation
  std::function<Task<>()> _customDieAnimationFunc;

  bool _ignoreStopByDamageForAttack = false;
  bool _eventInvincibility = false;
  bool _isDamageStopped = false;
  // Seconds, in its side's time.
  float _curTimeForStopByDamage = 0, _stopDamageTargetTime = 0;
  float _damageAnimationCooldownTime = 0;
  float _currentShieldEffectTime = 0;
  float _curTimeForDamagedFlag = 0;
  float _curTimeReduceStopByDamageForReset = 0;
  float _reduceStopByDamageRate = 0;  // hit again and again, it stops for less and less long

  bool _playMoveSE = true;
  bool _hasMoveSoundEvent = false;
  float _currentMoveSpeedRate = 1;
};

// Every enemy of a room: monsters and bosses, those that they summon, and gimmicks that are made like them.
// It acts by its behaviour tree and its special skills.
class GoCharacterEnemy final : public GoCharacterBase, public EnemyState {
  COMPONENT(GoCharacterEnemy, GoCharacterBase)
 public:
  GoCharacterEnemy();
  ~GoCharacterEnemy() override;

  Task<> InitializeAsync(Shared<DataCharacter> dataCharacter,
                         std::shared_ptr<MissileManager> missileManager) override;

  const Shared<DataCharacterEnemy>& DataEnemy() const { return _cachedDataEnemy; }
  bool IsBoss() const { return _cachedDataEnemy->Grade == E_EnemyGrade::Boss; }
  bool IsMonsterType(E_MonsterType monsterType) const;
  // One of them; All stands for every enemy.
  bool IsMonsterType(std::span<const E_MonsterType> monsterTypes) const;

  E_Team MyTeam() const override { return E_Team::Enemy; }
  float LookAtRotationSpeed() const override;
  bool CheckOutBound() const override;
  void Move(glm::vec3 direction, float power = 1, bool lookDirection = true,
            bool isMoveAnimation = true) override;
  bool IsTargetTag(engine::Tag tag) const override { return tag == Tag::Player; }
  std::shared_ptr<DamageParameter> DamageParam() const override;  // of its body
  E_ElementType GetElementType() const override { return _cachedDataEnemy->ElementType; }
  bool IsExistTarget() const override { return true; }
  bool CanAttack() const override { return true; }
  bool IsInvincibility() const override;

  // ── Its own will ──
  // Starts its behaviour tree.
  void StartAI() { StartAIAsync().Forget(); }
  Subject<> OnStartAI;
  void PauseLogic() override;
  // Not in the phase of a boss, which lets it go on by itself.
  void ResumeLogic() override;
  void SetAiTarget(GoCharacterBase* character);
  // Crowd control has ended: the tree sees it for a moment.
  void SetBlackboardCCTrigger();

  // ── Attacking ──
  Shared<DataMissileScript> GetSkill(int index) override;
  // For the next shots, straight ahead.
  void SetAttackSkill(int index) override;
  void SetPassShootEvent() { _currentSkill = nullptr; }  // nothing is shot
  void ShootMissile(Shared<DataMissileScript> skill, glm::vec3 pos, Object* shootBone,
                    Object* shootPoint) override;
  const std::shared_ptr<DamageParameter>& DamageParamForShoot() const { return _damageParamForShoot; }
  // For what others do in its name.
  std::shared_ptr<DamageParameter> GetDamageParam() const;
  // What the run's penalties add to its attack.
  float GetDamageUpPenaltyRate() const;
  // Counted from 0; nothing for one that it doesn't have.
  void ForceActivateSpecialSkill(int index, bool disableExistingTrigger);
  void ForceDeactivateSpecialSkill(int index);

  // ── Summoning ──
  // In a ring around it: the summon set of that index, counted from 1, or of that key.
  void SummonAsync(int summonIndex, std::string summonKey);
  // At these places, one after the other.
  Task<> SummonAsync(std::vector<glm::vec3> positions, std::string summonKey);

  // ── Damage ──
  void DamageByManual(std::shared_ptr<DamageParameter> damageParameter) override;
  // What a boss has thrown out of itself hurts it even while nothing else does.
  void DamageByOwnPart(std::shared_ptr<DamageParameter> damageParameter);
  // Not a boss, nor a part of one, nor whom a lesson is about, nor who takes no hits now.
  bool CanBeKilledAtOnce() const;
  std::shared_ptr<Korvane::ShieldHp> ShieldHp;
  Task<> CreateShieldAsync(int shieldHp, float regenSpeed, float regenWaitTime);
  void RemoveShield();
  // Its shield shows hits, but not too often.
  bool IsShieldEffectAvailable() const { return _currentShieldEffectTime <= 0; }
  void ResetShieldEffectTime() { _currentShieldEffectTime = 0.2f; }
  // Stands still for a moment, if it is one who does.
  void StopByDamage();
  bool IsStopByDamage() const { return !_ignoreStopByDamageForAttack && !IsSuperArmor; }
  void SetIgnoreStopByDamage(bool enableIgnore) { _ignoreStopByDamageForAttack = enableIgnore; }
  void SetEventInvincibility(bool enable) { _eventInvincibility = enable; }

  // ── The end ──
  // Replaces its last animation until it is over.
  void SetCustomDieAnimation(std::function<Task<>()> func) { _customDieAnimationFunc = std::move(func); }
  void RemoveCustomDieAnimation() { Clear(); }
  // Dies, whatever its hit points.
  void ForceDestroy(bool showAnimation, bool showEffect) {
    ForceDestroyAsync(showAnimation, showEffect).Forget();
  }
  // Goes without dying.
  void ForceDisappear() { ForceDisappearAsync().Forget(); }
  void ShowDieEffect();
  bool IsDeadAnimationAvailable() const;
  void Clear() override;

  void ActivateIndicator(bool activate);
  void EnableTargetMark() { ShowTargetMark(true); }
  void DisableTargetMark() { ShowTargetMark(false); }
  void ResetAnimation();
  void ShakeModel(float duration, float strength, int vibrato = 50);

 protected:
  void OnUpdate() override;
  void FirstSetting() override;
  std::shared_ptr<CharacterStatus> CreateStatusManager(Shared<DataCharacter> dataCharacter) override;
  void CreateHpBar() override;
  void CreateBossHpBar() override;
  Task<> DieAnimationAsync(bool showEffect) override;
  void OnDamageProcess(ICollisionAttacker& collisionAttacker, int damage, bool isCritical,
                       bool ignoreDamage) override;

 private:
  // ── Setting up ──
  void ResetFight();
  void PrepareCollider(bool afterBase);
  void CreateEnemyIndicator();
  void CreateDamageParams();
  void ArmBodyParts();
  void WatchLife();
  void HideShieldByDie();
  void PrepareMoveSound();
  void StartBlinking();
  void SetEffectColor(float share);
  void ShowTargetMark(bool show);
  bool IsHeld() const override { return _isDamageStopped || GoCharacterBase::IsHeld(); }

  // ── Acting ──
  Task<> StartAIAsync();
  void WatchAnimation();
  void SetDamageTextPositions();
  void OnShoot(const Ptr<Object>& bone);
  Task<> ShowComponentObject(int index, float duration);
  Task<> EndCCTrigger();
  Task<> SummonInRing(int summonIndex, std::string summonKey);
  Task<> PlaceSummoned(std::vector<glm::vec3> positions);
  static Task<> SummonEnemyAsync(LifePtr<GoCharacterEnemy> summoner, Shared<DataEnemySummon> set,
                                 size_t index, glm::vec3 pos);

  // ── Suffering ──
  struct ShieldSplit {
    int HpDamage = 0;  // that the shield let through
    int Absorbed = 0;
  };
  ShieldSplit TakeByShield(const DamageParameter& damage, int amount);
  void ShakeByDamage();
  void PushBack(const ICollisionAttacker& attacker, const DamageParameter& damage);
  bool StopsBy(const DamageParameter& damage, bool isCritical) const;
  bool IsProtectedByTutorial(std::span<const E_DamageType> damageTypes) const;
  void LogHit(const char* eventName, const DamageParameter& damage, int absorbed) const;
  void ShowDamage(const DamageInfo& damage);
  void WatchShield();
  Task<> BreakShield();
  Task<> RemoveShieldResources();
  void UpdateDamageStop(float delta);

  void ForEachShieldGauge(const std::function<void(ShieldGaugeBar&)>& action);

  // ── Dying ──
  Task<> BossDieAnimation(bool showEffect);
  Task<> PlainDieAnimation(bool showEffect);
  void EnemyDieProcess(bool clearTimeEffects);
  Task<> ForceDestroyAsync(bool showAnimation, bool showEffect);
  Task<> ForceDisappearAsync();

  Shared<DataCharacterEnemy> _cachedDataEnemy;
  std::shared_ptr<DamageParameter> _damageParamForShoot, _damageParamForBody;

  glm::vec3 _characterModelingLocalPosition{0};
  std::vector<glm::vec3> _damageTextPositions;
  Ptr<Object> _shieldEffect, _targetMark;
  Ptr<FieldIndicator> _indicator;
  Ptr<Blackboard> _blackBoard;
  Ptr<LookAtTargetForCharacter> _customLookAtHeadTransform;
  Tween _shakeTweener;
  Subscriptions _disposeAI, _disposeShield;
  std::optional<float> _ownColliderRadius;  // of its template
};

}  // namespace Korvane
