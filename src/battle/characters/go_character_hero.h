#pragma once

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_base.h"
#include "battle/input/hero_controller.h"
#include "data/characters/data_character_hero.h"

namespace Korvane {

struct BehaviourTree;
class CharacterStatusHero;
class CharacterWeaponAttacher;
class ChargeSkillBar;
class ControlMarkerRange;
class DataMonsterDamageBonus;
class GaugeBarDash;
class GoCharacterEnemy;
class GoTargeting;
class HeroSkillManager;
class OutlineColorChanger;
class TagSkillPlayerBase;

// What a hero gathers in one room beyond that of any character.
struct HeroState {
  bool IsCheckAttackCooltime = false;
  bool IsTaggedOut = false;
  bool IsTagged = false;  // came in by a tag
  bool IsTagSkillEnd = false;

 protected:
  Ptr<BattleFieldObject> _targetBattleFieldObject;
  std::shared_ptr<TagSkillPlayerBase> _tagSkillPlayer;
  std::vector<Shared<DataMonsterDamageBonus>> _damageBonus;

  // Seconds.
  float _curAttackCooltime = 0;
  float _attackAnimationTime = 0, _curAttackAnimationTime = 0;
  float _invincibilityTime = 0.1f, _curInvincibilityTime = 0;
  float _dashCooltime = 0, _dashCooltimeSec = 1;
  int _dashCount = 3, _dashTotal = 3;
  int _attackCount = 0;          // shots of the present combo
  int _windowedDamageCount = 0;  // hits of the last seconds
  int _redirect = 0;             // the step that triggered combos begin with

  float _touchStopArea = 0.1f;  // the stick may lean so far without moving it
  bool _allowTouchStop = false;
  bool _isTouch = false;
  bool _isStartMove = false;
  bool _isAttackMode = false;
  bool _isInChargeMotion = false;
  bool _disableCharge = false;
  bool _isMovingForward = false;
  Subscription _rush;  // what moves it forward
  bool _isDash = false;
  bool _wasOutsideRange = false;
  bool _invincibilityByTakeDamage = false;
  bool _isPlayingDieAnimation = false;
  bool _isLevitated = false;
  bool _isProtected = false;
  int _tagProtection = 0, _tagProtections = 0;
  bool _isLeaving = false;
  bool _isReady = false;  // set up
};

// A hero of the party: the one that the player controls, or its partner, who is hidden until it is tagged in.
// Held, the stick moves it and charges; let go, it attacks by itself. In auto battle a behaviour tree steers.
class GoCharacterHero final : public GoCharacterBase, public HeroState {
  COMPONENT(GoCharacterHero, GoCharacterBase)
  SETTINGS((Ptr<Object>, _controlMarkAttackRange), (Ptr<Object>, _controlMark02),
           (Ptr<ControlMarkerRange>, _controlMarkRange), (Ptr<Object>, _characterModeling),
           (float, Scale, 1.0f))
 public:
  struct AttackStart {
    Ptr<GoCharacterEnemy> Target;  // null for none
    glm::vec3 ShootPosition{0};
  };
  struct AttackEnd {
    int Index = 0;                                              // of the step
    std::shared_ptr<Korvane::DamageParameter> DamageParameter;  // null where nothing was shot
    Ptr<GoCharacterEnemy> Target;
  };
  struct DashProgress {
    float RemainTime = 0;  // seconds to the next charge
    float Total = 0;       // charges at most
  };

  GoCharacterHero();
  ~GoCharacterHero() override;

  Subject<AttackStart> OnNormalAttackStart, OnChargeAttackStart;
  Subject<AttackEnd> OnNormalAttackEnd;
  Subject<> OnChargeAnimationStart, OnChargeAnimationEnd;
  Subject<> OnTagSkill, OnTagSkillEnd;
  Subject<> OnTagIn, OnTagOut;
  Subject<> OnControlOn, OnControlOff;
  Subject<Ptr<GoCharacterBase>> OnRevive;
  Subject<ICollisionAttacker*> OnHeroDie;  // killed by that one
  Subject<int> OnDashReady;                // charges there are
  Subject<DashProgress> OnDashProgress;

  Task<> InitializeAsync(Shared<DataCharacter> dataCharacter,
                         std::shared_ptr<MissileManager> missileManager) override;
  std::string ToString() const;
  // Before the scene changes, and at its end.
  void DisposeEventForSceneMove();
  void RemoveAllComponents();

  Shared<DataCharacterHero> DataHero;
  std::shared_ptr<CharacterStatusHero> StatusHero;
  std::shared_ptr<Korvane::HeroSkillManager> HeroSkillManager;
  Ptr<Animator> CharacterAnimator;
  Object* HeadIconRoot() const;  // for status icons
  bool IsLongRangeWeaponType() const;

  E_Team MyTeam() const override { return E_Team::Player; }
  bool IsActive() const override { return !IsDie() && !IsTaggedOut; }
  E_ElementType GetElementType() const override { return DataHero->ElementType; }
  bool IsExistTarget() const override { return true; }
  bool CanAttack() const override { return true; }
  // Its body hurts nobody.
  bool IsTargetTag(engine::Tag) const override { return false; }
  std::shared_ptr<DamageParameter> DamageParam() const override { return nullptr; }

  void Move(glm::vec3 direction, float power = 1, bool lookDirection = true,
            bool isMoveAnimation = true) override;
  void Stop() override;
  void Idle() override;
  void ShowCharacter() { CharacterRoot->SetActive(true); }
  void HideCharacter() { CharacterRoot->SetActive(false); }
  Task<> PlayGetAnimationAsync();
  Task<> PlayWinAnimationAsync();
  Task<> PlayStageHangOnAnimationAsync();

  // ── Auto battle ──
  void SetAi(GoCharacterHero* friendHero);
  void ActiveAI(bool on);
  void StopFollowAI() { ActiveAI(false); }
  void SetAutoBattle(bool on);
  bool IsAiRunning() const;
  void ResumeLogic() override;

  // ── The player's hand ──
  void ControlOn(IHeroController& controller, bool disableCharge);
  void ControlOff();

  // ── Targets ──
  BattleFieldObject* Target() const override { return _targetBattleFieldObject.Get(); }
  void SetTarget(BattleFieldObject* target) override;
  BattleFieldObject* FindTarget() override;
  void HideTargeting();
  float AttackRangeDistance() const;  // 0 for no limit
  float EffectiveRange() const override { return AttackRangeDistance(); }
  int TargetCountWithinRange() const;
  bool IsOutsideRange() const;  // of every enemy
  void UpdateAttackRangeMark();

  // ── Normal attacks ──
  // Attacks again and again while it stands.
  void AttackMode();
  void AutoAttackMode();
  Task<> AttackAsync(std::string trigger, Ptr<Object> target) override;
  Task<> AutoAttackAsync();
  void StopAutoAttack();
  void StopCoAttackCoroutine();
  bool IsTransitionIdle() const override { return !_isAttackMode; }
  int GetAttackIndex() const;  // the step of the combo
  Shared<DataMissileScript> GetSkill(int index) override;
  Shared<DataMissileScript> GetRangeSkill() const;
  // With a sword or a hammer, where nobody is near enough to be struck from there.
  static bool Throws(const DataCharacterHero& hero, glm::vec3 from);
  void ApplyAttackSpeed(int speed) override;
  float AttackAnimTime() const { return _attackAnimationTime; }
  void ResetWeaponAnimation();

  // ── Charge attacks ──
  bool IsMoveChargeAttack() const;  // it rushes forward with them
  void UpdateCharge(bool enable);
  void ShowChargeReadyEffect(int chargeCount);
  void ExecuteChargeAttack(glm::vec3 position, Object* shootBone, float damageRate);
  void ExecuteExtraChargeAttack(float damageRate, bool isProbChargeMissile);
  // Until the time is over or something is so near ahead; 0 for whatever distance.
  void MoveForwardAsync(float power, float time, float stopByDistance);

  // ── Dashing ──
  bool CanDash() const { return !_isDash && _dashCount > 0; }
  bool DashComplete() const { return !_isDash; }
  // With `inputDir` the direction is the stick's.
  Task<> Dash(glm::vec3 direction, bool inputDir);
  void DashReady();  // one more charge

  // ── Tags ──
  void SetInvisible();         // out
  Task<> ChangeNormalAsync();  // in
  Task<> TagSkillAsync(Ptr<GoCharacterHero> swappedCharacter);
  void TagSkillCleanUp(GoCharacterHero& swappedCharacter);
  void ShootTagMissile(Shared<DataMissileScript> script, glm::vec3 position, Object* shootBone,
                       float damageRate, bool forceShootForward);
  void SetTagSuperArmorMode(bool enable);
  void ApplyTagSkillParamBonus(const std::string& paramName, int value);
  void RemoveTagSkillParamBonus(const std::string& paramName, int value);
  bool IsPlayingTagSkill() const;
  void ShowTagReadyEffect();

  // ── Damage ──
  bool IsInvincibility() const override;
  void Stun(bool enable, bool playAnimation) override;
  // New damage over time doesn't take hold.
  bool IsInvincibleForTimeEffect() const {
    return GoCharacterBase::IsInvincibility() || IsSystemInvisibilityOn();
  }
  // He is protected himself, the player can't help him now, or the last enemies only have to come down
  // (BattleManager::IsInterrupted, AreEnemiesBeaten).
  bool IsSystemInvisibilityOn() const;
  // Only the first.
  bool IsProtected() const { return _isProtected || _tagProtection || _isLeaving; }
  void SetInvincibilityMode(bool on) { _isProtected = on; }
  // Each tag gives the heroes a protection of its own, which leaves any other alone when it ends.
  void ProtectByTag() { _tagProtection = ++_tagProtections; }
  int TagProtection() const { return _tagProtection; }  // its number; 0 for none
  void EndTagProtection(int number) {
    if (_tagProtection == number) _tagProtection = 0;
  }
  // On the way out of the room, whatever else protected it and ends now.
  void ProtectUntilNextRoom() { _isLeaving = true; }
  void ProcessBodyAttackKnockBack(const ICollisionAttacker& attacker);
  void KnockBackProcess(glm::vec3 direction, float power, float time) {
    KnockBackAndAttack(direction, power, time).Forget();
  }
  Task<> ReviveAsync(bool isControlCharacter, bool isSkillRevive, float reviveHpRate);
  // Its rim shines for so many seconds, and is dark for as long.
  Task<> BlinkEffectAsync(float duration);
  void SetLevitationMode(bool enable);
  // Who floats above an obstacle shoots over them all.
  bool ShootsOverObstacles() const;

  // ── Shots ──
  std::shared_ptr<DamageParameter> GetDamageParam(E_HeroAttackType attackType, float damageRate = 1) const;
  // Null where nothing was shot.
  std::shared_ptr<DamageParameter> ShootMissile(Shared<DataMissileScript> script, glm::vec3 position,
                                                Object* shootBone, E_HeroAttackType attackType,
                                                float damageRate, bool forceShootForward);
  void ShootMissile(Shared<DataMissileScript> script, glm::vec3 position, Object* shootBone,
                    Object* shootPoint) override;
  void ProcessMissileSkillsAndBonus(DataMissileScript& script, E_HeroAttackType attackType);
  void ApplyMonsterDamageBonus(Shared<DataMonsterDamageBonus> bonus);
  void RemoveMonsterDamageBonus(const Shared<DataMonsterDamageBonus>& bonus);
  using GoCharacterBase::GetDamageReduce;
  float GetDamageReduce(const GoCharacterEnemy& enemy) const;  // of what comes from it

  void ChangeWeapon(Shared<Korvane::DataEquipWeapon> weapon);
  void ChangeWeaponMissile(Shared<DataMissileScript> script);
  void EnableUniqueWeapon() { ShowUniqueWeapon(true); }
  void DisableUniqueWeapon() { ShowUniqueWeapon(false); }
  void SetSubWeaponActive(bool active);
  void EnableOutlineEffect(const std::string& outlineMetaName);
  void DisableOutlineEffect();
  // Pushes all around it away, but neither bosses nor fixed enemies.
  void RadiusKnockback(float radius, float power, const std::string& shootDownMissileName);
  void ProcessShootDownSkill(const std::string& shootDownMissileName);

 protected:
  std::shared_ptr<CharacterStatus> CreateStatusManager(Shared<DataCharacter> dataCharacter) override;
  void CreateHpBar() override;
  Task<> DieAnimationAsync(bool showEffect) override;
  void OnDamageProcess(ICollisionAttacker& attacker, int damage, bool isCritical, bool ignoreDamage) override;
  void OnUpdate() override;
  void PhysicsStep() override;
  bool IsHeld() const override { return _isDash || GoCharacterBase::IsHeld(); }
  Routine CoroutineDamageEffect(float duration) override;
  const std::string& DustEffect() const override;

 private:
  // ── Damage and healing ──
  bool IsImmuneBySkill(const DamageParameter& damage) override;
  void ShowHeal(int amount) override;  // not of the partner, who isn't seen

  // ── Setting up ──
  Task<> DressAsync();
  Task<> PrepareControlMark();
  void CreateBars();
  void ApplyAbilities();
  void WatchBattle();
  void CleanUpAtDeath();
  void RegisterAnimationEvents();
  void OnAttackEvent(const CharacterAnimation::BoneEvent& event);
  Task<> PlayAnimationEffect(CharacterAnimation::EffectEvent event);
  Task<> PlayAnimationTimeEffect(CharacterAnimation::TimeEffectEvent event);
  // The last of its skills of that type that its weapon allows; null for none.
  Shared<DataHeroSkill> FindSkill(E_HeroSkillType type) const;
  DataEquipWeapon& Weapon() const { return *DataHero->DataEquipWeapon; }

  // ── Attacking ──
  bool MayAttack() const;
  int FirstComboStep() const;  // 0, but for a relic that skips some
  void BeginAttack(bool isAuto);
  void StepAttackLoop(bool& wasOutsideRange);
  void StepAttack();
  bool HasValidTarget() const;
  void CheckRangeReentry();
  void RestartAttack();
  Routine CoAttackStart(bool isAuto);
  void EndChargeMotion();
  void FinishAttackMode();
  void NormalShot(glm::vec3 position, Object* bone);
  GoCharacterEnemy* TargetEnemy() const;
  void ShootCharge(Shared<DataMissileScript> script, glm::vec3 position, Object* bone, float damageRate);
  bool IsBlockedAhead(float stopByDistance) const;

  // ── Control ──
  // In the player's hand, which lets it stand: it strikes on by itself.
  bool StandsFree() const { return _disposableController && !_isTouch; }
  void OnStick(const InputInfo& input);
  void OnStickRelease();
  void WatchCharge();
  Task<> ShowControlMarkAsync(Ptr<Object> controlMark);
  void HideControlMarks();
  void ShowControlBars(bool show);
  void UpdateDash(float delta);

  // ── Suffering ──
  void SufferDeath(ICollisionAttacker& attacker);
  void SpeakOfDamage();
  Task<> KnockBackAndAttack(glm::vec3 direction, float power, float time);
  void ShowUniqueWeapon(bool show);
  Task<> PlayToIdle(std::string trigger);

  std::unique_ptr<Subscriptions> _disposableController;  // null without control
  Subscription _attackDispose;
  Routine _coAttack, _coAutoAttack;
  Ptr<Blackboard> _blackBoard;
  Shared<BehaviourTree> _aiTreeAsset;
  Ptr<CharacterWeaponAttacher> _weaponAttacher;
  Ptr<OutlineColorChanger> _outlineColorChanger;
  Ptr<Object> _controlMark;
  Ptr<GoTargeting> _targeting;
  Ptr<ChargeSkillBar> _chargeSkillBar;
  Ptr<GaugeBarDash> _dashBar;
};

}  // namespace Korvane
