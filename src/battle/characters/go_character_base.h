#pragma once

#include <set>
#include <span>

#include "battle/rules/battle_damage_time_checker.h"
#include "battle/rules/battle_field_object.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/character_status.h"
#include "battle/rules/collision_attacker.h"
#include "data/enums/game_enums.h"
#include "engine/core/color.h"
#include "engine/core/lifetime.h"

namespace Korvane {

class BehaviourTreeOwner;
class Blackboard;
class CharacterAnimation;
class CharacterAnimationGroupComponent;
class CharacterComponentBase;
class DataCharacter;
class DataDamageReduce;
class DataMissileScript;
class DataTimeEffect;
class GaugeBarBase;
class GoChainCharacter;
class GoDamageText;
class MissileManager;
class MissileShooter;
class TimeEffectBase;
class TimeEffectManager;

// One damage that somebody took.
struct DamageInfo {
  int Damage = 0;
  bool IsCritical = false;
  bool IsRelicDamage = false;
  E_ElementType ElementType{};
  Ptr<Object> Executor;  // who shot, or null
  std::vector<E_DamageType> DamageTypes;

  bool Is(E_DamageType type) const { return std::ranges::find(DamageTypes, type) != DamageTypes.end(); }
};

// All that a character gathers in one life. A body that is used again gets a fresh one.
struct CharacterState {
  bool IsAiPaused = false;
  bool IsDamagedForAI = false;            // lately
  glm::vec3 EnemyTargetPositionForAI{0};  // of who hit it last
  std::vector<E_DamageType> LastDamageTypes;

  // Each lasts until this life ends, or until whoever has set it takes it back.
  bool IsKnockBackLock = false;
  bool IgnoreCC = false;
  bool IgnoreFreeze = false;
  bool IgnoreStun = false;
  bool IgnoreKnockBack = false;
  bool IgnorePulling = false;
  bool IgnoreMoveSpeedDown = false;
  bool IgnoreHitDamage = false;
  bool IgnoreDotDamage = false;

 protected:
  struct LoggedHit {
    int Use = 0;  // of a pooled attacker
    double Time = 0;
  };

  std::vector<Shared<DataDamageReduce>> _damageReduces, _stageBonusDamageReduces;
  std::map<int, std::function<bool(ICollisionAttacker&)>> _interruptCollisionDamage;
  std::map<E_DotDamageType, bool> _ignoreDotDamages;
  std::set<E_DamageType> _ignoreDamageType;
  std::map<int, LoggedHit> _hitLog;  // the last one of each attacker
  Ptr<GoChainCharacter> _currentChain;
  glm::vec3 _shootDirection{0};
  int _damageCount = 0;
  int _jumpCount = 0;
  float _curMoveDustTime = 0;
  float _lockAngleBase = 0, _lockAngleOffset = 0;
  bool _isGimmick = false;
  bool _hideByAnimation = false;
  bool _freezeByCustom = false;
  bool _ignoreTargeting = false;
  bool _isEventControlLock = false;
  bool _lockDirection = false;
  bool _isInDieProcess = false;
  bool _isJump = false;
  bool _isThrown = false;  // it is in the air, but not by itself
  bool _isChained = false;
  bool _isTransparentMode = false;
};

// Everyone who fights: enemies, heroes, their illusions and pets. It has stats, a shooter, buffs and debuffs,
// an animated body and a bar of hit points, and its body may hurt those whom it touches.
class GoCharacterBase : public BattleFieldObject, public ICollisionAttacker, public CharacterState {
  COMPONENT(GoCharacterBase, BattleFieldObject)
 public:
  struct DamageAfter {
    std::shared_ptr<DamageInfo> Damage;
    bool Killed = false;
  };

  GoCharacterBase();
  ~GoCharacterBase() override;

  // For each life. The first time, and after ResetIsFirstSetting, it also finds the parts of its body.
  virtual Task<> InitializeAsync(Shared<DataCharacter> dataCharacter,
                                 std::shared_ptr<MissileManager> missileManager);
  void ResetIsFirstSetting() { _isFirstSetting = false; }
  // From its initialisation until its body goes back to the pool, or the room is over. Dying doesn't end it.
  Lifetime Life() { return _lives.Current(); }
  void EndLife() { _lives.End(); }

  // ── What happens ──
  Subject<Ptr<GoCharacterBase>> OnDie;            // after its last animation
  Subject<Ptr<GoCharacterBase>> OnDieBefore;      // begins to die
  Subject<glm::vec3> OnJumpPosition;              // on the ground below it, in each step of a jump
  Subject<std::shared_ptr<DamageInfo>> OnDamage;  // before its hit points change
  Subject<DamageAfter> OnDamageAfter;             // of a collision
  Subject<ICollisionAttacker*> OnCollisionDamage;
  Subject<bool> OnVisibleCharacter;           // its behaviour tree hides or shows it
  Subject<Ptr<GoCharacterBase>> OnKnockBack;  // has been pushed back

  // ── Its parts ──
  Shared<DataCharacter> Data;
  CharacterStatus* Status() const { return _characterStatus.get(); }  // null before the first initialisation
  TimeEffectManager* TimeEffect() const { return _timeEffectManager.get(); }
  const std::shared_ptr<Korvane::MissileShooter>& MissileShooter() const { return _missileShooter; }
  Ptr<CharacterAnimation> Animation() const { return _characterAnimation; }
  Ptr<GaugeBarBase> GaugeBar() const { return _gaugeBar; }
  const std::vector<Ptr<CharacterComponentBase>>& CharacterComponents() const { return _characterComponents; }
  Ptr<BehaviourTreeOwner> TreeOwner() const { return _treeOwner; }
  Ptr<Object> CharacterRoot;      // of what is seen of it
  Ptr<Object> CharacterModeling;  // its body
  Ptr<Object> ShieldRoot, BoneRoot;
  Ptr<BattleShootPoint> ShootPoint;
  const BattleUtil::Visuals& MeshRenderers() const { return _meshRenderers; }

  int CurrentHp() const { return _characterStatus->Hp(); }
  bool IsDie() const { return _characterStatus && _characterStatus->IsDie(); }
  bool IsInDieProcess() const { return _isInDieProcess; }
  bool IsGimmick() const { return _isGimmick; }
  // In play. It hides the engine's own, which tells whether the component runs.
  virtual bool IsActive() const;
  virtual float EffectiveRange() const { return 10; }
  virtual E_ElementType GetElementType() const = 0;
  virtual bool IsExistTarget() const = 0;
  virtual bool CanAttack() const = 0;

  // ── Places on it ──
  Object* HeadTransformForUI();  // above its head, for bars and numbers
  glm::vec3 TopPosition() const;
  glm::vec3 GetPosition(E_CharacterPosition position);

  // ── Moving and attacking ──
  float MoveSpeed() const override { return _characterStatus->MoveSpeed(); }
  void Move(glm::vec3 direction, float power = 1, bool lookDirection = true,
            bool isMoveAnimation = true) override;
  virtual void Idle();
  virtual bool IsTransitionIdle() const { return true; }
  // Ends when the animation has been played.
  virtual Task<> AttackAsync(std::string trigger, Ptr<Object> target);
  void Attack(std::string trigger, Ptr<Object> target) {
    AttackAsync(std::move(trigger), std::move(target)).Forget();
  }
  void AttackWithoutMotion(int skillIndex, E_CharacterPosition position, Object* target,
                           bool useShootPointSpecial);
  virtual void SetAttackSkill(int index) {}
  virtual Shared<DataMissileScript> GetSkill(int index) = 0;  // counted from 1
  virtual void ShootMissile(Shared<DataMissileScript> skill, glm::vec3 pos, Object* shootBone,
                            Object* shootPoint) = 0;
  virtual void ApplyAttackSpeed(int speed);  // in per cent
  // Further shooters of the same side, for skills.
  std::shared_ptr<Korvane::MissileShooter> CreateMissileShooter();
  std::shared_ptr<Korvane::MissileShooter> CreateMissileShooterWithTeam(E_Team team);

  // ── Its own will ──
  // Whoever holds it also lets it go on.
  virtual void PauseLogic();
  virtual void ResumeLogic();
  virtual void RestartLogic();

  // ── Damage ──
  void OnCollisionDamageEvent(ICollisionAttacker& attacker);
  // Without a collision: of skills, and over time.
  virtual void DamageByManual(std::shared_ptr<DamageParameter> damageParameter);
  // So much, whatever protects it.
  void ForceDamage(int damage, std::vector<E_DamageType> damageTypes, bool isCritical,
                   E_ElementType elementType);
  bool IsDamageTimeCheckerReady(const ICollisionAttacker& attacker) const;
  static bool IsDotDamage(E_DamageType damageType);
  void AddDamageReduce(Shared<DataDamageReduce> entry) { _damageReduces.push_back(std::move(entry)); }
  void RemoveDamageReduce(const Shared<DataDamageReduce>& entry);
  float GetDamageReduce(std::span<const E_DamageType> damageTypes) const;
  void AddStageBonusDamageReduce(Shared<DataDamageReduce> entry) {
    _stageBonusDamageReduces.push_back(std::move(entry));
  }
  void RemoveStageBonusDamageReduce(const Shared<DataDamageReduce>& entry);
  float GetStageBonusDamageReduce(std::span<const E_DamageType> damageTypes) const;
  // Calls off collision damage for which it returns true.
  void AddInterruptDamage(int hash, std::function<bool(ICollisionAttacker&)> func);
  void RemoveInterruptDamage(int hash) { _interruptCollisionDamage.erase(hash); }
  void SetIgnoreDamageType(E_DamageType damageType, bool ignoreDamage);
  int DamageCount() const { return _damageCount; }

  // ── Pushed, frozen, in the air ──
  // Ends when it stands again. So many units, away from where it was hit.
  Task<> KnockBackAsync(glm::vec3 direction, float power, float time);
  virtual bool IsMoveFixedUpdate() const;  // moves by its own speed
  virtual bool IsCantControlState() const;
  virtual bool IsInvincibility() const;
  bool IsFreeze() const;
  // Whoever lets it go also resumes its logic, as after a stun.
  void SetFreeze(bool enable, bool isIdle);
  virtual void Stun(bool enable, bool playAnimation);
  void SetEventControlLock(bool enable) { _isEventControlLock = enable; }
  void SetIgnoreTargeting(bool enable) { _ignoreTargeting = enable; }
  virtual bool CanBeTargeted() const { return !_ignoreTargeting; }
  bool IsJump() const { return _isJump; }
  // Ends when it has landed.
  Task<> JumpAsync(glm::vec3 targetPos, float time, bool isLookTarget, float gravity, bool ignoreStateCheck);

  void SetIgnoreDotDamage(E_DotDamageType type, bool isIgnore);
  bool IsIgnoreDotDamage(E_DotDamageType type) const;
  // By name; nothing for an empty one, an error for an unknown one.
  void SetIgnoreDotDamage(const std::string& damageType, bool isIgnore);
  bool IsIgnoreDotDamage(const std::string& damageType) const;
  static E_DotDamageType ConvertDotDamageType(const std::string& damageType);

  bool IsChained() const { return _isChained; }
  GoChainCharacter* CurrentChain() const { return _currentChain.Get(); }
  void SetChain(bool enable, GoChainCharacter* chain);

  // ── Looking ──
  void SetLockDirection(bool enable) { _lockDirection = enable; }
  // While its direction is locked, it turns only so many degrees away from where it looks now.
  void SetLockAngle(float lockAngleOffset);
  float GetClampAngleWithinLockLimit(float angle) const;
  void LookAtDirect(glm::vec3 target, bool ignoreConditions = false, bool isImmediate = false) override;
  using BattleFieldObject::LookAtUpdate;
  void LookAtUpdate(glm::vec3 target, float rotationSpeed, bool invertDirection = false) override;
  void LookAtUpdateByDirection(glm::vec3 direction, float rotationSpeedRate);

  // ── Buffs and healing ──
  Shared<TimeEffectBase> ApplyTimeEffect(Shared<DataTimeEffect> data);
  void Heal(int heal, bool isApplyAddHeal);
  // A share of all its hit points; gives how many. An external rate above 0 replaces its own added one.
  int HealByRate(float rate, bool isApplyAddHeal, float externalAddHealRate = 0);

  // ── How it is seen ──
  virtual void SetVisibleHpBar(bool visible);
  void HideHpBar(bool hideBossBar);
  void ShowHpBar();
  // Its bars' last moment. Bosses share theirs until the last one is dead.
  Task<> HideHpBarByDie();
  void SetHideSettingByAI(bool enable);
  void SetRimLight(bool on);
  void SetBaseColor(Color color);
  void SetTransparentMaterial();
  virtual void SetAlpha(float alpha);

  bool IsCollisionActive() const;
  void CollisionActivate();
  void CollisionDeactivate();

  virtual void Clear() { StopRoutines(); }
  void ClearResources(bool clearAnimationResources) override;

 protected:
  void OnAwake() override { _ownLayer = Host().Layer(); }
  void OnDestroyed() override { EndLife(); }
  virtual void FirstSetting();
  virtual void ShowHeal(int amount);
  // Again whenever it has been dressed.
  void FindVisuals();
  // Dressing turns the bone "Root"; it is turned back when the result goes.
  ScopedSubscription KeepRootRotation() const;
  virtual std::shared_ptr<CharacterStatus> CreateStatusManager(Shared<DataCharacter> dataCharacter) = 0;
  virtual void CreateHpBar() = 0;
  virtual void CreateBossHpBar() {}
  virtual Task<> DieAnimationAsync(bool showEffect);
  Task<> DieProcessAsync(bool showEffect);
  virtual void OnDamageProcess(ICollisionAttacker& collisionAttacker, int damage, bool isCritical,
                               bool ignoreDamage);
  virtual Routine CoroutineDamageEffect(float duration);
  virtual const std::string& DustEffect() const;  // while it moves; empty for none
  void PhysicsStep() override;
  // One of them, louder the faster it goes.
  void RandomMoveSound(float power, const std::vector<std::string>& soundList,
                       std::function<void()> onComplete);
  bool IsKnockedBack() const { return _knockback.Running(); }
  // From now on it shoots at the target, or straight ahead.
  void AimAt(const Object* target);
  // A text that flies up; null without an interface.
  static GoDamageText* ShowText(E_DamageTextType type, glm::vec3 position, const std::string& text);
  // Something beside a command keeps its behaviour tree from going on.
  virtual bool IsHeld() const;
  // Unless it is told to wait, or held.
  void ContinueTree();
  // Its own, and those of further bodies.
  void ForEachAnimation(const std::function<void(CharacterAnimation&)>& action, bool activeOnly = false);

  std::shared_ptr<CharacterStatus> _characterStatus;
  std::shared_ptr<TimeEffectManager> _timeEffectManager;
  std::shared_ptr<Korvane::MissileShooter> _missileShooter;
  std::shared_ptr<MissileManager> _missileManager;
  Ptr<CharacterAnimation> _characterAnimation;
  Ptr<CharacterAnimationGroupComponent> _extensionCharacterAnimation;
  std::vector<Ptr<CharacterComponentBase>> _characterComponents;
  Ptr<BehaviourTreeOwner> _treeOwner;
  Ptr<GaugeBarBase> _gaugeBar, _gaugeBossBar;
  BattleUtil::Visuals _meshRenderers;
  Subscription _disposeIdle;

 private:
  // ── Setting up ──
  void ResetLife();
  void FindBody();
  void FindAnimation();
  void ApplyMoveType();
  void WatchBody();
  void WatchStatus();
  void MeasureBody();
  void PlaceHead();
  Task<> DieAndTell();

  // ── In each step ──
  void PaceTree();
  void KeepInRoom();
  void PuffDust();

  // ── Damage ──
  bool Evades(const DamageParameter& damage) const;
  bool IsRepeatedHit(const ICollisionAttacker& attacker);
  bool StampTimes(const ICollisionAttacker& attacker, const DamageParameter& damage);
  virtual bool IsImmuneBySkill(const DamageParameter& damage) { return false; }
  Routine KnockBackCoroutine(glm::vec3 direction, float power, float time);

  // ── In the air, looking, healing ──
  Task<> WaitTakeOff();
  void ClampLook();
  const GoCharacterBase* BossLeft() const;

  Ptr<Object> _headTransformForUI, _headNubTransform;
  std::optional<float> _headHeight;  // at scale 1; none where the template places the head
  Ptr<CollisionEventHandler> _hitBoxForMissile;
  BattleDamageTimeChecker _damageTimeChecker;
  Routine _knockback;
  engine::Layer _ownLayer = Layer::Default;  // as its template has it
  float _ownHeight = 0;                      // of CharacterRoot, likewise
  LifetimeSource _lives;
  bool _isFirstSetting = false;
};

}  // namespace Korvane
