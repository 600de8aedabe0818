/*
 * Gives the character classes and their helpers bodies that answer a call with std::logic_error,
 * before any state is read or changed. What runs without a throw is the registration of the
 * components and the defaulted constructors and destructors, so trouble shows at the first call of
 * a member and not when an object is made. ShieldHp differs, for its constructor throws too. The
 * members stand grouped by class, each component class behind its registration.
 */
#include "common/pools/simple_pool.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/character_attachers.h"
#include "battle/characters/character_components.h"
#include "battle/characters/character_distance_under_checker.h"
#include "battle/characters/control_marker_range.h"
#include "battle/characters/enemy_special_skill_handler.h"
#include "battle/characters/go_character_base.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/characters/go_character_hero_illusion.h"
#include "battle/characters/go_character_pet.h"
#include "battle/characters/go_rezedede_leg.h"
#include "battle/characters/shield_hp.h"

namespace Korvane {

// Registration goes class by class and needs the full class in view, hence the includes above. The
// distance checker, the special skill handler and ShieldHp are not registered.
REGISTER_COMPONENT(CharacterAnimation);
// A body that ends in a throw needs no return statement, whatever its return type, because control
// never reaches the closing brace. The same form therefore serves for void, bool, float, pointers
// and tasks.
auto CharacterAnimation::Initialize(Object* parent, GoCharacterBase* character)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::Run()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::IsRunning() const -> bool { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ChargeRun()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::Dash(bool on)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::AttackLoop()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::Damage(float speed)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetChargeCount(int count)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetIsMoveChargeAttack(bool enable)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetIsOutsideRange(bool isOutsideRange)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::GetIsOutsideRange() const -> bool { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetIsSingleAttack(bool isSingleAttack)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetMoveSpeed(float rate)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::GetMoveSpeed() const -> float { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetAttackSpeed(float rate, int index)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::GetAttackSpeed() const -> float { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetChargeAttackSpeed(float rate)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetAnimationSpeed(float speed)  -> void { throw std::logic_error("not built yet"); }
// GoCharacterBase comes here from two sides, SetFreeze and the end of a stun. They share one
// switch, so the stun first checks that SetFreeze no longer holds the character.
auto CharacterAnimation::Freeze(bool enable)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::PauseAnimation()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ResumeAnimation()  -> void { throw std::logic_error("not built yet"); }
// There is no co_await or co_return in this body, so it is a plain function and not a coroutine.
// The exception leaves at the call itself, before there is a Task: a caller that stores the task
// and awaits it later never gets that far.
auto CharacterAnimation::SetTriggerAsync(std::string trigger)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::DieAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ReviveAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::DrinkAsync()  -> Task<> { throw std::logic_error("not built yet"); }
// The jump in GoCharacterBase starts this and forgets it. It takes its timing from OnJumpStart
// instead, so the end of this task does not mark the landing.
auto CharacterAnimation::JumpAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SummonAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SpecialAnimationAsync(int index)  -> Task<> { throw std::logic_error("not built yet"); }
// GoCharacterBase::Stun passes -1 as the time and ends the stun itself through Freeze(false), so a
// negative time is a value that callers do use.
auto CharacterAnimation::StunAsync(bool playAnimation, float stunTime)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::IsState(const StateNames& states) const -> bool { throw std::logic_error("not built yet"); }
auto CharacterAnimation::IsLocomotionAnimation() const -> bool { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ChangeCharacterAnimController(E_WeaponType weaponType)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetWeaponAnimation(E_WeaponType weaponType, bool isUnique, bool triggerChangeWeapon)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetWeaponAnimation_Idle(E_WeaponType weaponType)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::TriggerChangeWeapon()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetCustomAnimation(const std::string& clipName)  -> bool { throw std::logic_error("not built yet"); }
auto CharacterAnimation::StartCustomAnimation()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ExitCustomAnimation()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetPhase(int index)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::LobbySwap()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::LobbySwap_Trigger()  -> void { throw std::logic_error("not built yet"); }
// The return type stands after the class name, and is therefore looked up in the scope of the
// class first. Clip needs no prefix here even if it is nested in CharacterAnimation; written in
// front, it would need one.
auto CharacterAnimation::GetAnimation(std::string_view animationName) const -> std::shared_ptr<Clip> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::GetAnimationLength(const std::string& animationName) const -> float { throw std::logic_error("not built yet"); }
auto CharacterAnimation::GetAnimationByDefaultName(std::string_view defaultName) const -> std::shared_ptr<Clip> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::Clear()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationEffectEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationCameraEffectEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationEquipEffectEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationTimeEffectEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationMoveEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationCharacterComponentEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnPauseEvent()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnPlaySe(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationCameraShakeEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationCameraSizeEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::OnAnimationBoundOffFocusEvent(const AnimationEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ClearAnimationValues()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::SetTrigger(const std::string& key)  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ClearTriggers()  -> void { throw std::logic_error("not built yet"); }
auto CharacterAnimation::WaitTransition(std::string trigger)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ResetAtStart()  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterAnimation::ShowBoundOff(float seconds)  -> Task<> { throw std::logic_error("not built yet"); }
// A span only views numbers that the caller owns, so it must not be kept beyond the call.
auto CharacterAnimation::IsStateHash(std::span<const int> hashes) const -> bool { throw std::logic_error("not built yet"); }
auto CharacterAnimation::GetBone(const std::string& bone)  -> Ptr<Object> { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(CharacterWeaponAttacher);
// String and pointer arguments of such tasks come by value. A coroutine keeps by-value parameters
// in its own frame, while a reference could outlive what it refers to at the first suspension.
auto CharacterWeaponAttacher::InitializeAsync(std::shared_ptr<DataEquipWeapon> dataEquipWeapon, Ptr<Object> characterRoot)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterWeaponAttacher::ChangeAsync(std::shared_ptr<DataEquipWeapon> dataEquipWeapon)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterWeaponAttacher::ProcessWeaponAnimationStructure()  -> void { throw std::logic_error("not built yet"); }
auto CharacterWeaponAttacher::DropBones()  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(CharacterHatAttacher);
auto CharacterHatAttacher::Initialize(std::shared_ptr<DataCharacterHero> hero)  -> void { throw std::logic_error("not built yet"); }
// The name is taken by value for the same reason: the caller's string may be gone while the prefab
// loads.
auto CharacterHatAttacher::EquipAsync(std::string prefabName)  -> Task<> { throw std::logic_error("not built yet"); }
auto CharacterHatAttacher::UnEquip()  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(CharacterComponentBase);
auto CharacterComponentBase::Initialize(GoCharacterBase& character)  -> void { throw std::logic_error("not built yet"); }
// Only the registration is needed for this class here; none of its members has a body in this
// place.
REGISTER_COMPONENT(CharacterAnimationGroupComponent);
REGISTER_COMPONENT(AnimationGameObjectChanger);
auto AnimationGameObjectChanger::Initialize(GoCharacterBase& character)  -> void { throw std::logic_error("not built yet"); }
auto AnimationGameObjectChanger::OnGameObjectChange(int index)  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(AnimationMaterialChanger);
auto AnimationMaterialChanger::Initialize(GoCharacterBase& character)  -> void { throw std::logic_error("not built yet"); }
auto AnimationMaterialChanger::OnMaterialChange(int index)  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(CharacterComponentBronzeGearRunFx);
auto CharacterComponentBronzeGearRunFx::OnCreated()  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentBronzeGearRunFx::OnFrame()  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(CharacterComponentEyeFx);
auto CharacterComponentEyeFx::SetShown(bool shown)  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(CharacterComponentGroundPlane);
auto CharacterComponentGroundPlane::Initialize(GoCharacterBase& character)  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentGroundPlane::SetAlpha(float alpha)  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentGroundPlane::OnFrame()  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentGroundPlane::Fade(bool on)  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(CharacterComponentObjectActivator);
auto CharacterComponentObjectActivator::Clear()  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentObjectActivator::Set(int index, bool active)  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentObjectActivator::SetActive(int index, bool active, float delayTime)  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentObjectActivator::SetActiveWithAutoDeactivate(int index, float time, float delayTime)  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentObjectActivator::ApplyScaleMultiplier(int index, float scaleMultiplier)  -> void { throw std::logic_error("not built yet"); }
auto CharacterComponentObjectActivator::GetObjectAtIndex(int index) const -> Object* { throw std::logic_error("not built yet"); }
// Takes the same arguments as SetActive but hands back a Routine. A component passes such a thing
// to Start, as GoRezededeLeg does with CoCollision.
auto CharacterComponentObjectActivator::SetLater(int index, bool active, float delayTime)  -> Routine { throw std::logic_error("not built yet"); }
auto CharacterComponentObjectActivator::ShowFor(int index, float time, float delayTime)  -> Routine { throw std::logic_error("not built yet"); }
// The parent comes as a reference, so it must exist at this call. Check takes a Ptr to it instead,
// which can be tested before use.
auto CharacterDistanceUnderChecker::Start(E_Team targetTeam, Object& parent, float checkDistance)  -> void { throw std::logic_error("not built yet"); }
auto CharacterDistanceUnderChecker::Dispose()  -> void { throw std::logic_error("not built yet"); }
auto CharacterDistanceUnderChecker::Check(E_Team targetTeam, const Ptr<Object>& parent, float checkDistance)  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(ControlMarkerRange);
auto ControlMarkerRange::OnStep()  -> void { throw std::logic_error("not built yet"); }
auto ControlMarkerRange::OnTriggerEnter(engine::Collider& other)  -> void { throw std::logic_error("not built yet"); }
auto ControlMarkerRange::OnTriggerExit(engine::Collider& other)  -> void { throw std::logic_error("not built yet"); }
auto ControlMarkerRange::SetParticleColor()  -> void { throw std::logic_error("not built yet"); }
auto EnemySpecialSkillHandler::Execute(DataEnemySpecialSkill data, GoCharacterEnemy& enemy)  -> std::shared_ptr<EnemySpecialSkillHandler> { throw std::logic_error("not built yet"); }
auto EnemySpecialSkillHandler::PlayActiveEffect(glm::vec3 pos) const -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(GoCharacterBase);
// Defaulted here and not inside the class, so the code that builds and destroys the members is
// made at this point, with the included types in view. The members take their starting values from
// the initialisers in the class.
GoCharacterBase::GoCharacterBase() = default;
GoCharacterBase::~GoCharacterBase() = default;
auto GoCharacterBase::InitializeAsync(std::shared_ptr<DataCharacter> dataCharacter, std::shared_ptr<MissileManager> missileManager)  -> Task<> { throw std::logic_error("not built yet"); }
// ShowHpBar asks this before it shows the bars. The hero illusion overrides it and answers by
// IsDie alone.
auto GoCharacterBase::IsActive() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::HeadTransformForUI()  -> Object* { throw std::logic_error("not built yet"); }
auto GoCharacterBase::TopPosition() const -> glm::vec3 { throw std::logic_error("not built yet"); }
auto GoCharacterBase::GetPosition(E_CharacterPosition position)  -> glm::vec3 { throw std::logic_error("not built yet"); }
auto GoCharacterBase::Move(glm::vec3 direction, float power, bool lookDirection, bool isMoveAnimation)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::Idle()  -> void { throw std::logic_error("not built yet"); }
// GoCharacterPet awaits this with a scoped action that restarts its cooldown. That action also
// runs when an exception leaves here, so a failed attack costs the pet a full wait.
auto GoCharacterBase::AttackAsync(std::string trigger, Ptr<Object> target)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterBase::AttackWithoutMotion(int skillIndex, E_CharacterPosition position, Object* target, bool useShootPointSpecial)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ApplyAttackSpeed(int speed)  -> void { throw std::logic_error("not built yet"); }
// The namespace is written out because a return type in this place is looked up in the class
// first, where a member of the same name would hide the type.
auto GoCharacterBase::CreateMissileShooter()  -> std::shared_ptr<Korvane::MissileShooter> { throw std::logic_error("not built yet"); }
auto GoCharacterBase::CreateMissileShooterWithTeam(E_Team team)  -> std::shared_ptr<Korvane::MissileShooter> { throw std::logic_error("not built yet"); }
// The overload for Object pointers and the one for bool lie close together. A pointer of a type
// not derived from Object still converts to bool, and would store a plain true without any error.
// Pass the host object and not the component; nullptr picks this overload.
auto GoCharacterBase::SetBlackboardVariable(Blackboard* board, Object* object, const std::string& key)  -> void { throw std::logic_error("not built yet"); }
// A literal false picks this one, but a literal 0 fits both overloads equally well and does not
// compile.
auto GoCharacterBase::SetBlackboardVariable(Blackboard* board, bool value, const std::string& key)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::OnCollisionDamageEvent(ICollisionAttacker& attacker)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::DamageByManual(std::shared_ptr<DamageParameter> damageParameter)  -> void { throw std::logic_error("not built yet"); }
// The list of types is passed by value, so a caller may build it in place.
auto GoCharacterBase::ForceDamage(int damage, std::vector<E_DamageType> damageTypes, bool isCritical, E_ElementType elementType)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsDamageTimeCheckerReady(const ICollisionAttacker& attacker) const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsDotDamage(E_DamageType damageType)  -> bool { throw std::logic_error("not built yet"); }
// Only borrows the shared pointer. To keep the entry beyond the call, a body would have to copy
// it.
auto GoCharacterBase::RemoveDamageReduce(const std::shared_ptr<DataDamageReduce>& entry)  -> void { throw std::logic_error("not built yet"); }
// A view of the caller's types, valid during the call. An empty view is possible and has to be
// reckoned with.
auto GoCharacterBase::GetDamageReduce(std::span<const E_DamageType> damageTypes) const -> float { throw std::logic_error("not built yet"); }
auto GoCharacterBase::RemoveStageBonusDamageReduce(const std::shared_ptr<DataDamageReduce>& entry)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::GetStageBonusDamageReduce(std::span<const E_DamageType> damageTypes) const -> float { throw std::logic_error("not built yet"); }
// A std::function may be empty, and calling an empty one throws std::bad_function_call. Whatever
// the function captures by reference must live as long as it stays registered.
auto GoCharacterBase::AddInterruptDamage(int hash, std::function<bool(ICollisionAttacker&)> func)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetIgnoreDamageType(E_DamageType damageType, bool ignoreDamage)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::KnockBackAsync(glm::vec3 direction, float power, float time)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsMoveFixedUpdate() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsCantControlState() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsInvincibility() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsFreeze() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetFreeze(bool enable, bool isIdle)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::Stun(bool enable, bool playAnimation)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::JumpAsync(glm::vec3 targetPos, float time, bool isLookTarget, float gravity, bool ignoreStateCheck)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetIgnoreDotDamage(E_DotDamageType type, bool isIgnore)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsIgnoreDotDamage(E_DotDamageType type) const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetIgnoreDotDamage(const std::string& damageType, bool isIgnore)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsIgnoreDotDamage(const std::string& damageType) const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ConvertDotDamageType(const std::string& damageType)  -> E_DotDamageType { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetChain(bool enable, GoChainCharacter* chain)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetLockAngle(float lockAngleOffset)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::GetClampAngleWithinLockLimit(float angle) const -> float { throw std::logic_error("not built yet"); }
auto GoCharacterBase::LookAtDirect(glm::vec3 target, bool ignoreConditions, bool isImmediate)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::LookAtUpdate(glm::vec3 target, float rotationSpeed, bool invertDirection)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::LookAtUpdateByDirection(glm::vec3 direction, float rotationSpeedRate)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ApplyTimeEffect(std::shared_ptr<DataTimeEffect> data)  -> std::shared_ptr<TimeEffectBase> { throw std::logic_error("not built yet"); }
auto GoCharacterBase::Heal(int heal, bool isApplyAddHeal)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::HealByRate(float rate, bool isApplyAddHeal, float externalAddHealRate)  -> int { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetVisibleHpBar(bool visible)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::HideHpBar(bool hideBossBar)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ShowHpBar()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::HideHpBarByDie()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetHideSettingByAI(bool enable)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetRimLight(bool on)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetBaseColor(Color color)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetTransparentMaterial()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::SetAlpha(float alpha)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::IsCollisionActive() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::CollisionActivate()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::CollisionDeactivate()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ClearResources(bool clearAnimationResources)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::FirstSetting()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::DieAnimationAsync(bool showEffect)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterBase::DieProcessAsync(bool showEffect)  -> Task<> { throw std::logic_error("not built yet"); }
// GoCharacterPet overrides this with an empty body, so a hit that is passed to a pet through this
// method has no effect.
auto GoCharacterBase::OnDamageProcess(ICollisionAttacker& collisionAttacker, int damage, bool isCritical, bool ignoreDamage)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::CoroutineDamageEffect(float duration)  -> Routine { throw std::logic_error("not built yet"); }
// Returns a reference, so an override must name a string that lives on, such as a member or a
// static one. A local string would be gone when the caller reads it.
auto GoCharacterBase::DustEffect() const -> const std::string& { throw std::logic_error("not built yet"); }
auto GoCharacterBase::PhysicsStep()  -> void { throw std::logic_error("not built yet"); }
// The sound list is borrowed while the callback is taken by value, so the callback can be kept
// until the sound ends but the list cannot.
auto GoCharacterBase::RandomMoveSound(float power, const std::vector<std::string>& soundList, std::function<void()> onComplete)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::AimAt(const Object* target)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::FindBody()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::FindAnimation()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::FindHitBox()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ApplyMoveType()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::WatchIdle()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::CreateBars()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::MeasureBody()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::DieAndTell()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterBase::PaceTree()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::KeepInRoom()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::PuffDust()  -> void { throw std::logic_error("not built yet"); }
// Everything is const in this check, so asking twice changes nothing through these arguments.
auto GoCharacterBase::Evades(const ICollisionAttacker& attacker, const DamageParameter& damage) const -> bool { throw std::logic_error("not built yet"); }
// Neither the character nor the attacker is const here, so the check may leave a mark on both. Do
// not call it a second time just to read the answer.
auto GoCharacterBase::PassesTimeChecks(ICollisionAttacker& attacker, const DamageParameter& damage)  -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ImmuneBySkill(const DamageParameter& damage) const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::KnockBackCoroutine(glm::vec3 direction, float power, float time)  -> Routine { throw std::logic_error("not built yet"); }
auto GoCharacterBase::StepJump(glm::vec3 point, glm::vec3 lookDirection)  -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ClampLook()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterBase::ShowHeal(int amount)  -> void { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(GoCharacterEnemy);
GoCharacterEnemy::GoCharacterEnemy() = default;
GoCharacterEnemy::~GoCharacterEnemy() = default;
auto GoCharacterEnemy::InitializeAsync(std::shared_ptr<DataCharacter> dataCharacter, std::shared_ptr<MissileManager> missileManager)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::IsMonsterType(E_MonsterType monsterType) const -> bool { throw std::logic_error("not built yet"); }
// The form for several types views an array of the caller, which has to live only until the answer
// is given.
auto GoCharacterEnemy::IsMonsterType(std::span<const E_MonsterType> monsterTypes) const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::LookAtRotationSpeed() const -> float { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::CheckOutBound() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::Move(glm::vec3 direction, float power, bool lookDirection, bool isMoveAnimation)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::DamageParam() const -> std::shared_ptr<DamageParameter> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::IsInvincibility() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::PauseLogic()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ResumeLogic()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::RestartLogic()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::SetAiTarget(GoCharacterBase* character)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::SetBlackboardCCTrigger()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::GetSkill(int index)  -> std::shared_ptr<DataMissileScript> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::SetAttackSkill(int index)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ShootMissile(std::shared_ptr<DataMissileScript> skill, glm::vec3 pos, Object* shootBone, Object* shootPoint)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::GetDamageParam() const -> std::shared_ptr<DamageParameter> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::GetDamageUpPenaltyRate() const -> float { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ForceActivateSpecialSkill(int index, bool disableExistingTrigger)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ForceDeactivateSpecialSkill(int index)  -> void { throw std::logic_error("not built yet"); }
// Returns void in spite of its name, so it cannot be awaited; only the overload with positions
// gives a Task. An empty pair of braces as the first argument picks this overload with index 0,
// and not an empty list of positions.
auto GoCharacterEnemy::SummonAsync(int summonIndex, std::string summonKey)  -> void { throw std::logic_error("not built yet"); }
// The positions are passed by value, so the task does not depend on the caller's list while it
// waits.
auto GoCharacterEnemy::SummonAsync(std::vector<glm::vec3> positions, std::string summonKey)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::DamageByManual(std::shared_ptr<DamageParameter> damageParameter)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::CreateShieldAsync(int shieldHp, float regenSpeed, float regenWaitTime)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::RemoveShield()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::StopByDamage()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ShowDieEffect()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::IsDeadAnimationAvailable() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::Clear()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ActivateIndicator(bool activate)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ResetAnimation()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::OnUpdate()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::FirstSetting()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::CreateStatusManager(std::shared_ptr<DataCharacter> dataCharacter)  -> std::shared_ptr<CharacterStatus> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::CreateHpBar()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::CreateBossHpBar()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::DieAnimationAsync(bool showEffect)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::OnDamageProcess(ICollisionAttacker& collisionAttacker, int damage, bool isCritical, bool ignoreDamage)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::CreateEnemyIndicator()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::CreateDamageParams()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ApplySpecialSkills()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::WatchStatus()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::PrepareMoveSound()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::Blink()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ShowTargetMark(bool show)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::StartAIAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::WatchAnimation()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::OnShoot(const Ptr<Object>& bone)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ShowComponentObject(int index, float duration)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::EndCCTrigger()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::FindDamageTextPositions()  -> void { throw std::logic_error("not built yet"); }
// Takes the same arguments as the summoning by index, but returns a Task, so its end can be waited
// for.
auto GoCharacterEnemy::SummonInRing(int summonIndex, std::string summonKey)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::PlaceSummoned(std::vector<glm::vec3> positions)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::SummonEnemyAsync(std::shared_ptr<DataCharacterEnemy> summonEnemy, glm::vec3 pos)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::TakeByShield(const DamageParameter& damage, int amount)  -> int { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ShakeByDamage()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ShakeModel(float duration, float strength)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::PushBack(const ICollisionAttacker& attacker, const DamageParameter& damage)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::StopsBy(const DamageParameter& damage, bool isCritical) const -> bool { throw std::logic_error("not built yet"); }
// The name is a bare pointer to characters that nobody copies here; a text built for the call must
// live until it returns.
auto GoCharacterEnemy::LogHit(const char* eventName, const ICollisionAttacker& attacker, int absorbed) const -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ShowDamage(const DamageInfo& damage)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::WatchShield()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::BreakShield()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::RemoveShieldResources()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ShowShieldGauges(bool show)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::UpdateDamageStop(float delta)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::BossDieAnimation(bool showEffect)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::PlainDieAnimation(bool showEffect)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::EnemyDieProcess(bool clearTimeEffects)  -> void { throw std::logic_error("not built yet"); }
// Both flags are bool, so the compiler cannot notice if they change places. The animation comes
// first and the effect second.
auto GoCharacterEnemy::ForceDestroyAsync(bool showAnimation, bool showEffect)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterEnemy::ForceDisappearAsync()  -> Task<> { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(GoCharacterHero);
GoCharacterHero::GoCharacterHero() = default;
GoCharacterHero::~GoCharacterHero() = default;
auto GoCharacterHero::InitializeAsync(std::shared_ptr<DataCharacter> dataCharacter, std::shared_ptr<MissileManager> missileManager)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ToString() const -> std::string { throw std::logic_error("not built yet"); }
auto GoCharacterHero::DisposeEventForSceneMove()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::RemoveAllComponents()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::HeadIconRoot() const -> Object* { throw std::logic_error("not built yet"); }
auto GoCharacterHero::IsLongRangeWeaponType() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterHero::Move(glm::vec3 direction, float power, bool lookDirection, bool isMoveAnimation)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::Stop()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::Idle()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::PlayGetAnimationAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::PlayWinAnimationAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::PlayStageHangOnAnimationAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SetAi(GoCharacterHero* friendHero)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ActiveAI(bool on)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SetAutoBattle(bool on)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::IsAiRunning() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterHero::PauseLogic()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ResumeLogic()  -> void { throw std::logic_error("not built yet"); }
// The controller is a reference and not an owner: it must exist at the call, and nothing in the
// signature keeps it alive afterwards.
auto GoCharacterHero::ControlOn(IHeroController& controller, bool disableCharge)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ControlOff()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SetTarget(BattleFieldObject* target)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::FindTarget()  -> BattleFieldObject* { throw std::logic_error("not built yet"); }
auto GoCharacterHero::HideTargeting()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::AttackRangeDistance() const -> float { throw std::logic_error("not built yet"); }
auto GoCharacterHero::TargetCountWithinRange() const -> int { throw std::logic_error("not built yet"); }
auto GoCharacterHero::IsOutsideRange() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterHero::UpdateAttackRangeMark()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::AttackMode()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::AutoAttackMode()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::AttackAsync(std::string trigger, Ptr<Object> target)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::AutoAttackAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::StopAutoAttack()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::StopCoAttackCoroutine()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::GetAttackIndex() const -> int { throw std::logic_error("not built yet"); }
// Not const, unlike GetRangeSkill, so it cannot be called on a const hero.
auto GoCharacterHero::GetSkill(int index)  -> std::shared_ptr<DataMissileScript> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::GetRangeSkill() const -> std::shared_ptr<DataMissileScript> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ApplyAttackSpeed(int speed)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::GetWeaponAnimationLength(E_WeaponType weaponType, const std::string& animationName) const -> float { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ResetWeaponAnimation()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::IsMoveChargeAttack() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterHero::UpdateCharge(bool enable)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ShowChargeReadyEffect(int chargeCount)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ExecuteChargeAttack(glm::vec3 position, Object* shootBone, float damageRate)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ExecuteExtraChargeAttack(float damageRate, bool isProbChargeMissile)  -> void { throw std::logic_error("not built yet"); }
// Returns void in spite of its name, so a caller can neither await the movement nor learn from it
// when it has ended.
auto GoCharacterHero::MoveForwardAsync(float power, float time, float stopByDistance)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::Dash(glm::vec3 direction, bool inputDir)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::DashReady()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SetInvisible()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ChangeNormalAsync()  -> Task<> { throw std::logic_error("not built yet"); }
// The swapped hero comes as a Ptr, which can be tested again after each wait in case the hero has
// gone meanwhile.
auto GoCharacterHero::TagSkillAsync(Ptr<GoCharacterHero> swappedCharacter)  -> Task<> { throw std::logic_error("not built yet"); }
// Works without waiting and takes a reference, so the caller must have made sure that the hero
// still exists.
auto GoCharacterHero::TagSkillCleanUp(GoCharacterHero& swappedCharacter)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ShootTagMissile(std::shared_ptr<DataMissileScript> script, glm::vec3 position, Object* shootBone, float damageRate, bool forceShootForward)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SetTagSuperArmorMode(bool enable)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ApplyTagSkillParamBonus(const std::string& paramName, int value)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::RemoveTagSkillParamBonus(const std::string& paramName, int value)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::IsPlayingTagSkill() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ShowTagReadyEffect()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::IsInvincibility() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ProcessBodyAttackKnockBack(const ICollisionAttacker& attacker)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::BlinkEffectAsync(float duration)  -> Task<> { throw std::logic_error("not built yet"); }
// Both flags are bool and can be swapped unnoticed: whether the hero is the controlled one comes
// before whether a skill revives it.
auto GoCharacterHero::ReviveAsync(bool isControlCharacter, bool isSkillRevive, float reviveHpRate)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SetLevitationMode(bool enable)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::GetDamageParam(E_HeroAttackType attackType, float damageRate) const -> std::shared_ptr<DamageParameter> { throw std::logic_error("not built yet"); }
// Told from the next overload by its fourth argument, an attack type and not an object. This one
// also returns the damage of the shot, which the other does not.
auto GoCharacterHero::ShootMissile(std::shared_ptr<DataMissileScript> script, glm::vec3 position, Object* shootBone, E_HeroAttackType attackType, float damageRate, bool forceShootForward)  -> std::shared_ptr<DamageParameter> { throw std::logic_error("not built yet"); }
// The form known to the base class. A nullptr in fourth place picks this overload, as it does not
// convert to an attack type.
auto GoCharacterHero::ShootMissile(std::shared_ptr<DataMissileScript> script, glm::vec3 position, Object* shootBone, Object* shootPoint)  -> void { throw std::logic_error("not built yet"); }
// The script is a reference that is not const, so changes made to it reach the caller's script and
// whoever shares it.
auto GoCharacterHero::ProcessMissileSkillsAndBonus(DataMissileScript& script, E_HeroAttackType attackType)  -> void { throw std::logic_error("not built yet"); }
// Takes a share of the bonus by value, so it can be kept after the caller lets go. The removal
// only borrows the pointer.
auto GoCharacterHero::ApplyMonsterDamageBonus(std::shared_ptr<DataMonsterDamageBonus> bonus)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::RemoveMonsterDamageBonus(const std::shared_ptr<DataMonsterDamageBonus>& bonus)  -> void { throw std::logic_error("not built yet"); }
// Has the same name as the base's method for damage types. A method in a derived class hides those
// of the base unless the class names them in a using-declaration.
auto GoCharacterHero::GetDamageReduce(const GoCharacterEnemy& enemy) const -> float { throw std::logic_error("not built yet"); }
// The type is written with its namespace, so a class member of the same name cannot be taken for
// it.
auto GoCharacterHero::ChangeWeapon(std::shared_ptr<Korvane::DataEquipWeapon> weapon)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ChangeWeaponMissile(std::shared_ptr<DataMissileScript> script)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SetSubWeaponActive(bool active)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::EnableOutlineEffect(const std::string& outlineMetaName)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::DisableOutlineEffect()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::RadiusKnockback(float radius, float power, const std::string& shootDownMissileName)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ProcessShootDownSkill(const std::string& shootDownMissileName)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::CreateStatusManager(std::shared_ptr<DataCharacter> dataCharacter)  -> std::shared_ptr<CharacterStatus> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::CreateHpBar()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::DieAnimationAsync(bool showEffect)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::OnDamageProcess(ICollisionAttacker& attacker, int damage, bool isCritical, bool ignoreDamage)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::CoroutineDamageEffect(float duration)  -> Routine { throw std::logic_error("not built yet"); }
auto GoCharacterHero::DustEffect() const -> const std::string& { throw std::logic_error("not built yet"); }
auto GoCharacterHero::DressAsync()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::PrepareControlMark()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ApplyAbilities()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::WatchBattle()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::CleanUpAtDeath()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::Update()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::RegisterAnimationEvents()  -> void { throw std::logic_error("not built yet"); }
// The event is borrowed, which is enough for a handler that finishes before it returns.
auto GoCharacterHero::OnAttackEvent(const CharacterAnimation::BoneEvent& event)  -> void { throw std::logic_error("not built yet"); }
// The event is passed by value, in contrast to the handler above, since a task may still need it
// after the sender has dropped it.
auto GoCharacterHero::PlayAnimationEffect(CharacterAnimation::EffectEvent event)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::PlayAnimationTimeEffect(CharacterAnimation::TimeEffectEvent event)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::FindSkill(E_HeroSkillType type) const -> HeroSkill { throw std::logic_error("not built yet"); }
auto GoCharacterHero::BeginAttack(bool isAuto)  -> void { throw std::logic_error("not built yet"); }
// The flag is passed by reference and belongs to the caller, so it can carry what one step found
// on to the next.
auto GoCharacterHero::StepAttackLoop(bool& wasOutsideRange, int redirect)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::StepAttack(int redirect)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::HasValidTarget() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterHero::CheckRangeReentry()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::RestartAttack()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::CoAttackStart(bool isAuto)  -> Routine { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ChargeMotion()  -> Routine { throw std::logic_error("not built yet"); }
auto GoCharacterHero::EndChargeMotion()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::FinishAttackMode()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::RedirectedStep() const -> int { throw std::logic_error("not built yet"); }
auto GoCharacterHero::NormalShot(glm::vec3 position, Object* bone)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::TargetEnemy() const -> GoCharacterEnemy* { throw std::logic_error("not built yet"); }
auto GoCharacterHero::StepForward(float power, float stopByDistance, LayerMask mask)  -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterHero::MoveTargeting()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::OnStick(const InputInfo& input)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::OnStickRelease()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::WatchCharge()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ShowControlMarkAsync(Ptr<Object> controlMark)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SetControlMarksActive(bool active)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::UpdateDash(float delta)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SufferDeath(ICollisionAttacker& attacker)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::SpeakOfDamage()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::KnockBackAndAttack(glm::vec3 direction, float power, float time)  -> Task<> { throw std::logic_error("not built yet"); }
// The one knocked back may be destroyed during the task; a Ptr allows a test for that after each
// wait, which a reference would not.
auto GoCharacterHero::KnockEnemyBack(Ptr<GoCharacterBase> character, float power)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ShowUniqueWeapon(bool show)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHero::ChangeOutfit()  -> Task<> { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(GoCharacterHeroIllusion);
// The attack index starts at 0 through its initialiser in the class; aim, attacher and damage
// start without a value.
GoCharacterHeroIllusion::GoCharacterHeroIllusion() = default;
GoCharacterHeroIllusion::~GoCharacterHeroIllusion() = default;
// The class declares this parameter as Shared<DataCharacter>. The two match only because Shared
// names std::shared_ptr, and the same holds for the other definitions written this way.
auto GoCharacterHeroIllusion::InitializeAsync(std::shared_ptr<DataCharacter> dataCharacter, std::shared_ptr<MissileManager> missileManager)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::AttackAsync(int attackIndex, std::shared_ptr<DamageParameter> damageParam, Ptr<BattleFieldObject> target)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::AttackAsync(std::string trigger, Ptr<Object> target)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::GetSkill(int index)  -> std::shared_ptr<DataMissileScript> { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::ShootMissile(std::shared_ptr<DataMissileScript> skill, glm::vec3 pos, Object* shootBone, Object* shootPoint)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::ApplyAttackSpeed(int speed)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::ResetWeaponAnimation()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::RemoveAllComponents()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::CreateStatusManager(std::shared_ptr<DataCharacter> dataCharacter)  -> std::shared_ptr<CharacterStatus> { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::DustEffect() const -> const std::string& { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::GetWeaponAnimationLength(E_WeaponType weaponType, const std::string& animationName) const -> float { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::OnAttackEvent(const CharacterAnimation::BoneEvent& event)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterHeroIllusion::PlayAnimationEffect(CharacterAnimation::EffectEvent event)  -> Task<> { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(GoCharacterPet);
GoCharacterPet::GoCharacterPet() = default;
GoCharacterPet::~GoCharacterPet() = default;
auto GoCharacterPet::InitializeAsync(std::shared_ptr<DataCharacter> dataCharacter, std::shared_ptr<MissileManager> missileManager)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterPet::StartAI()  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterPet::SetAiTarget(GoCharacterBase* character)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::SetMaster(GoCharacterHero& hero)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::Show()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::Hide()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::SetExternalMissileSkills(const std::vector<std::shared_ptr<DataMissileSkill>>& skills)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::Stop()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::GetDamageParam() const -> std::shared_ptr<DamageParameter> { throw std::logic_error("not built yet"); }
auto GoCharacterPet::IsExistTarget() const -> bool { throw std::logic_error("not built yet"); }
auto GoCharacterPet::AttackAsync(std::string trigger, Ptr<Object> target)  -> Task<> { throw std::logic_error("not built yet"); }
auto GoCharacterPet::ShootMissile(std::shared_ptr<DataMissileScript> skill, glm::vec3 pos, Object* shootBone, Object* shootPoint)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::PauseLogic()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::ResumeLogic()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::OnFrame()  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::CreateStatusManager(std::shared_ptr<DataCharacter> dataCharacter)  -> std::shared_ptr<CharacterStatus> { throw std::logic_error("not built yet"); }
auto GoCharacterPet::OnShoot(const Ptr<Object>& bone)  -> void { throw std::logic_error("not built yet"); }
auto GoCharacterPet::StartBodyAttack()  -> Task<> { throw std::logic_error("not built yet"); }
REGISTER_COMPONENT(GoRezededeLeg);
auto GoRezededeLeg::OnActivated()  -> void { throw std::logic_error("not built yet"); }
// As a plain function it throws while the argument of Start is being worked out in OnAttackEvent.
// Start is then never called, and the exception goes to whoever raised the attack event.
auto GoRezededeLeg::CoCollision()  -> Routine { throw std::logic_error("not built yet"); }
// An object whose constructor throws never comes into being, so its destructor does not run; only
// members already built are destroyed. With std::make_shared the memory is given back and the
// caller gets no pointer.
ShieldHp::ShieldHp(GoCharacterBase& parent) { throw std::logic_error("not built yet"); }
auto ShieldHp::Initialize(int maxHp, float regenSpeed, float regenWaitTime)  -> void { throw std::logic_error("not built yet"); }
auto ShieldHp::Start()  -> void { throw std::logic_error("not built yet"); }
// Const, so it can be read through a const shield; Damaged is not, since taking damage may change
// the shield.
auto ShieldHp::Current() const -> int { throw std::logic_error("not built yet"); }
auto ShieldHp::Damaged(int damage)  -> int { throw std::logic_error("not built yet"); }
auto ShieldHp::ForceBreak()  -> void { throw std::logic_error("not built yet"); }
auto ShieldHp::ForceRemove()  -> void { throw std::logic_error("not built yet"); }
auto ShieldHp::Recovery(float rate)  -> void { throw std::logic_error("not built yet"); }
auto ShieldHp::Regenerate()  -> void { throw std::logic_error("not built yet"); }
auto ShieldHp::Empty()  -> void { throw std::logic_error("not built yet"); }

}  // namespace Korvane
