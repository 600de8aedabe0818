#pragma once

#include <map>
#include <optional>

#include "battle/room/battle_enums.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "data/skills/data_missile.h"
#include "engine/core/lifetime.h"
#include "engine/physics/collider.h"
#include "engine/templates/object_pool.h"

namespace engine {
class ParticleSystem;
class TrailRenderer;
}  // namespace engine

namespace Tarsel {
class AnimationClipPlayer;
}

namespace Korvane {

class GoCharacterBase;
class GoCharacterHero;
class MissileManager;
class MissileShooter;
class MissileSkillBase;
class WarningAttackGuideBase;

// Why a missile ends. It decides whether its end makes further missiles.
ENUM(E_MissileDestroyType, All, Enemy, Obstacle, LifeTimeEnd, None);

// All that a missile keeps for one shot. Each shot gets a fresh one.
struct MissileUse {
  Row<MissileScriptMaster> ScriptMaster;  // that it was fired by; null for a single shot
  glm::vec3 StartPositionByShoot{0};

 protected:
  struct Flight {
    float SinceReset = 0, Life = 0;
    bool IsLifeOver = false;
    float Scale = 1;
    float SpinTime = 0, SinceTurn = 0;
    float SpinSpeed = 0;  // degrees a second
    bool SpinsBack = false;
    glm::vec3 ParentPosition{0};
    float SinceMoveMissile = 0;
    int MoveMissiles = 0;
  };

  Flight _flight;
  Ptr<Object> _parent, _target, _shootBone;
  Ptr<Object> _shootPointRoot, _trailEffect;
  std::optional<SameUse> _isSameTrail;  // it goes back by itself
  Ptr<WarningAttackGuideBase> _warning;
  std::map<std::string, Ptr<Object>> _attachEffects;
  glm::vec3 _startPosition{0};
  float _elapsedTime = 0;  // since the shot, in its side's time
  float _shotIndexProgress = 0;
  float _shootSeVolume = 1;
  int _attackCount = 0, _obstacleCollisionCount = 0;
  int _maxPenetrateCount = 0, _maxObstacleCount = 0;
  int _addSpeedRateByMissileSkill = 0, _addStartSpeedByMissileSkill = 0;
  int _addScaleByMissileSkill = 0, _addScaleAccelByMissileSkill = 0;
  int _inheritCount = 0;
  bool _ignoreObstacles = false, _ignoreWalls = false;
  bool _isFlying = false;
  bool _flagDestroyed = false;
};

// A missile: placed by a shooter, it flies for a while, hits whom it touches, and ends. Its kinds differ in
// how they move. Missiles are used again and again: whatever waits does so within its Life().
class GoMissileBase : public Component, public ICollisionAttacker, public MissileUse {
  COMPONENT(GoMissileBase, Component)
  SETTINGS((Ptr<Korvane::CollisionEventHandler>, _collisionEventHandler))
  // Called by the clip of its template.
  OPERATIONS(OnAnimationCreateEffect, OnAnimationCreateSE, OnAnimationShake, OnAnimationDestroy)
 public:
  struct Contact {
    Ptr<engine::Collider> Collider;
    Ptr<GoCharacterBase> Character;  // null for anything else
  };

  GoMissileBase();
  ~GoMissileBase() override;

  // ── What happens ──
  Subject<Ptr<GoMissileBase>> OnShootEvent;
  Subject<Contact> OnAttackEvent;       // touched somebody it is out for
  Subject<Contact> OnAttackLeaveEvent;  // somebody is out of it again
  Subject<Contact> OnTeamContactEvent;  // touched somebody of its own side
  Subject<Ptr<engine::Collider>> OnCollisionObstacleEvent;
  Subject<std::pair<Ptr<GoMissileBase>, Ptr<GoMissileBase>>> OnRemoveMissileEvent;  // this one, another
  Subject<Ptr<GoMissileBase>> OnDestroyEvent;  // once; subscribe for each shot anew

  // ── For shooters, in this order ──
  void Initialize(std::shared_ptr<MissileManager> manager, E_Team myTeam, Shared<DataMissile> data,
                  std::shared_ptr<DamageParameter> damageParameter,
                  std::shared_ptr<Korvane::MissileShooter> shooter, std::optional<glm::vec3> targetPos,
                  int inheritCount);
  void SetTarget(Object* target) { _target = target; }
  void SetShootBone(Object* bone) { _shootBone = bone; }
  void SetShotIndexProgress(float progress) { _shotIndexProgress = progress; }  // from 0 to 1 in its volley
  void SetShootSeVolume(float volume) { _shootSeVolume = volume; }
  // Puts what is seen of it there.
  void SetShootPointRoot(Object* shootPoint, glm::vec3 shootPointOffset);
  void SetShootPointRootLocalPosition(const Object& shootPoint);
  void ResetShootPointRoot();
  virtual Task<> ShootAsync();

  // ── For skills ──
  void AddSpeed(int rate) { _addSpeedRateByMissileSkill += rate; }  // ‰
  void AddStartSpeed(int speed) { _addStartSpeedByMissileSkill += speed; }
  void AddScale(int rate) { _addScaleByMissileSkill += rate; }
  void AddScaleAcceleration(int rate) { _addScaleAccelByMissileSkill += rate; }
  void AddMaxPenetrateCount(int count) { _maxPenetrateCount += count; }
  void AddMaxObstacleCount(int count) { _maxObstacleCount += count; }
  void AddConditionPropertyUp(const ConditionPropertyUps& bonuses);
  const std::shared_ptr<ConditionPropertyUps>& ConditionProperties() const { return _conditionProperties; }
  MissileSkills GetMissileSkills() const;
  // What is shot from its data goes without them too, until the owner hands his skills out again.
  void RemoveSkillByType(E_MissileSkillType type);
  void SetIgnoreObstacles() { _ignoreObstacles = true; }
  void SetIgnoreWalls() { _ignoreWalls = true; }
  // For those who count its hits themselves.
  void IncreaseAttackCount() { ++_attackCount; }
  // An effect that stays with it to its end.
  Task<> AttachEffectAsync(std::string assetName, E_MissileAttachPos pos, float scale);
  void ColliderTimer(float time);
  // The nearest in its sight.
  Object* FindTarget() const;
  // Immediately: without effects and further missiles.
  void ForceDestroy(bool immediate) { DestroyProcess(E_MissileDestroyType::None, immediate); }

  // ── What it is ──
  E_Team MyTeam = E_Team::Enemy;
  const Shared<DataMissile>& Data() const { return _data; }
  const MissileMaster& Master() const { return *_data->Master; }
  Ptr<Korvane::CollisionEventHandler> CollisionHandler() const { return _collisionEventHandler; }
  Object* Target() const { return _target.Get(); }
  Object* Parent() const { return _parent.Get(); }  // who shot it
  int InheritCount() const { return _inheritCount; }
  int ObstacleCollisionCount() const { return _obstacleCollisionCount; }
  bool IsPenetrated() const { return _attackCount > 1; }
  int PenetrationCount() const { return _attackCount - 1; }
  bool IsPenetrateMissile() const { return _maxPenetrateCount > 0; }
  bool IgnoreObstacles() const { return Master().IgnoreObstacle == 1 || _ignoreObstacles; }
  bool IgnoreWalls() const { return Master().IgnoreWalls == 1 || _ignoreWalls; }
  bool IsDestroyed() const { return _flagDestroyed; }
  bool IsOutOfWorldBounds() const;
  virtual glm::vec3 GetHitBoxPosition() const { return Host().Position(); }
  // Of whoever shot it; its own missiles come from it.
  const std::shared_ptr<Korvane::MissileShooter>& MissileShooter();
  // Of this shot.
  Lifetime Life() { return _lives.Current(); }

  // ── As an attacker ──
  bool IsTargetTag(engine::Tag tag) const override;
  std::shared_ptr<DamageParameter> DamageParam() const override;
  int KnockBackPower() const override { return _data->Knockback(); }
  float KnockBackTime() const override { return Master().KnockBackTime; }
  const std::string& KeyForDamageTimeCheck() const override;

  void OnAnimationCreateEffect();
  void OnAnimationCreateSE();
  void OnAnimationShake(float time);
  void OnAnimationDestroy();

 protected:
  // Once, when the object is made.
  virtual void OnAwake() {}
  // At the end of Initialize, for each shot anew. The place is where it is aimed at, if that is known.
  virtual void OnInitialized(std::optional<glm::vec3> targetPos) {}
  virtual void ShootInternal();
  virtual void OnRotation(float rotationSpeed, float delta);
  virtual Task<> ShowWarningAsync();
  virtual Task<> CoroutineLifeTimeComplete();
  // In each physics step of its flight.
  virtual void OnFlight(float delta) {}

  virtual void ObstacleCollisionProcess(engine::Collider& collider);
  virtual void CommonCollisionProcess(engine::Collider& collider, bool isObstacleCollision);
  // Whether what it touches may end it.
  virtual bool IsCheckDestroyCondition() const { return true; }
  virtual void DestroyProcess(E_MissileDestroyType destroyType, bool immediate);
  virtual void DestroyMissile(E_MissileDestroyType destroyType);
  bool IsDestroyTypeMatched(E_MissileDestroyType destroyType) const;
  // Tells its end and gives it back.
  void EndUse();
  virtual void Clear();

  void OnCreated() override;
  void OnDestroyed() override { _lives.End(); }
  void OnStep() override;

  // How fast it begins, of its speeds and those of its skills.
  float StartSpeed() const;
  float Accelerate(float speed, float delta) const;
  // Units in this time.
  float WayOf(float speed, float delta) const;
  // On the ground, of its range or else as wide as its collider.
  Task<> ShowLandingWarningAsync(glm::vec3 position);
  Task<> ShowWarningAt(glm::vec3 position, float range);
  Task<> EffectAsync(std::string effectName, Ptr<engine::Collider> collider, float scale);
  Task<> EffectAsync(std::string effectName, glm::vec3 pos, float scale);
  void PlaySe(const std::string& name, float delay, float volume = 1) const;

  Shared<DataMissile> _data;
  std::shared_ptr<DamageParameter> _damageParameter;
  std::shared_ptr<MissileManager> _manager;
  std::vector<Ptr<Object>> _effectRoots;

 private:
  // Its shooter hears of what it does.
  bool IsScripted() const { return ScriptMaster != nullptr && !_flagDestroyed; }
  void FindCollisionHandler();
  struct Standing;
  // Whom it could aim at, and where they are.
  const std::vector<Standing>& Targets() const;
  void AttachSkills();
  void WatchColliders();
  void AttachForwardOnlyBox();

  void ResetCollider(float delta);
  void FollowParent();
  void LoseLife(float delta);
  Task<> EndLife();
  void Grow(float delta);
  void Spin(float delta);
  void MakeMoveMissiles(float delta);
  void CreateChildMissile(const std::string& missileScript);

  Task<> CommonCollisionProcessAsync(Ptr<engine::Collider> collider, bool isObstacleCollision);
  void RemoveMissiles(const engine::Collider& collider);
  void RemoveMissile(GoMissileBase& other, bool immediate);
  void ShowHit(const Ptr<engine::Collider>& collider, GoCharacterBase* character);
  // False where nothing more may happen.
  Task<bool> WeaponEffectsAsync(LifePtr<GoCharacterBase> character);
  void CheckDestroy(int attackCountBefore);
  // The hero who shot it; null for anybody else.
  const GoCharacterHero* ShootingHero();

  Task<> CreateCreateEffectAsync();
  void ShowDestroyEffect();
  void HideWarning();

  LifetimeSource _lives;
  std::shared_ptr<Korvane::MissileShooter> _shooter;
  std::vector<Shared<MissileSkillBase>> _missileSkills;
  std::shared_ptr<ConditionPropertyUps> _conditionProperties;
  Ptr<AnimationClipPlayer> _animation;
  std::vector<Ptr<engine::ParticleSystem>> _particles;
  std::vector<Ptr<engine::TrailRenderer>> _trailRenderers;
};

}  // namespace Korvane
