/*
 * Defines methods of many gimmick and warning components with one of two kinds of body. Those
 * written with PENDING throw std::logic_error as soon as they are called. Callbacks such as
 * OnStep, OnCreated and OnUpdate are empty instead, so running them changes nothing and throws
 * nothing. The definitions share no state, and none of them calls another.
 */
#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_auto_rotation.h"
#include "battle/gimmicks/go_balrog_hook.h"
#include "battle/gimmicks/go_bronze_gear_parts.h"
#include "battle/gimmicks/go_chain_character.h"
#include "battle/gimmicks/go_collision_time_effect.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/gimmicks/go_gimmick_black_hole.h"
#include "battle/gimmicks/go_goal.h"
#include "battle/gimmicks/go_pomeranian.h"
#include "battle/gimmicks/go_portal.h"
#include "battle/gimmicks/go_targeting.h"
#include "battle/gimmicks/go_trap_ground.h"
#include "battle/gimmicks/go_vfx_trail.h"
#include "battle/gimmicks/missile_blocker.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/gimmicks/warning_attack_guides.h"
#include "battle/missiles/go_collision_attacker.h"
#include "battle/rules/collision_event_handler.h"
#include "engine/draw/tilemap.h"
#include "engine/draw/particle_system.h"
#include "framework/presentation/animation/animation_clip_player.h"

// clang-format off
#define PENDING { throw std::logic_error("not built yet"); }

namespace Korvane {

// PENDING is the whole body, braces included, so these lines end without a semicolon. A function
// with a result needs no return statement, because the throw leaves it first.
glm::vec3 GimmickCreatorBase::GetWorldPosition(const Tilemap& tilemap, glm::ivec3 cell) PENDING
Task<Ptr<Object>> GimmickCreatorBase::MakeFrom(std::string path) PENDING
Object& GimmickCreatorBase::MakeObject(std::string name) PENDING
REGISTER_COMPONENT(GimmickCreatorBase);
REGISTER_COMPONENT(GoAutoRotation);
// The throw comes before `target` is looked at, so a null target or an empty `objects` ends like
// any other call.
void GoAutoRotation::Initialize(Object* target, const std::vector<Ptr<Object>>& objects, Orbit orbit) PENDING
void GoAutoRotation::SetDependencyHero(IHeroController& controller, GoCharacterHero& hero) PENDING
REGISTER_COMPONENT(GoBalrogHook);
// Nothing of the parent, the target or the two numbers is stored before the throw. OnStep does
// nothing, whether or not this was called before.
void GoBalrogHook::Initialize(GoCharacterBase& parent, BattleFieldObject& target, float speedRate, float gravityPower) PENDING
void GoBalrogHook::Release() PENDING
void GoBalrogHook::OnStep() {}
REGISTER_COMPONENT(GoBronzeGearParts);
// MoveAttack and MoveHeal, below, hold no co_await or co_return, so they are plain functions and
// not coroutines. They throw at the call itself, before there is a Task, and a try block around a
// later co_await of the result would not catch it.
void GoBronzeGearParts::Initialize(glm::vec3 targetPos, GoCharacterEnemy& parent, int damage) PENDING
Task<> GoBronzeGearParts::MoveAttack(int damage) PENDING
Task<> GoBronzeGearParts::MoveHeal(float rate) PENDING
REGISTER_COMPONENT(GoChainCharacter);
// `damageParameter` comes by value, so this call holds a share of its own. That share is given
// back when the exception leaves, and a failed call does not prolong the parameter's life.
void GoChainCharacter::Initialize(GoCharacterBase& parent, GoCharacterBase& target, std::shared_ptr<DamageParameter> damageParameter, int knockback, float colliderResetTime) PENDING
void GoChainCharacter::Release() PENDING
void GoChainCharacter::OnStep() {}
REGISTER_COMPONENT(GoCollisionTimeEffect);
// As with the tasks, the exception reaches whoever calls this, not whoever would run the Routine.
Routine GoCollisionTimeEffect::SwitchColliderAnew() PENDING
void GoCollisionTimeEffect::Initialize(std::shared_ptr<DataTimeEffect> dataTimeEffect, std::function<bool(engine::Tag)> isTargetTag) PENDING
REGISTER_COMPONENT(GoDoor);
// Opening, closing and setting up a door throw at the call, but OnDestroyed is empty, so that
// callback adds no exception while a door is being torn down.
Task<> GoDoor::Initialize(E_Direction4 direction, bool isBossRoom, bool isLastRoom) PENDING
void GoDoor::SetEnable(bool enable) PENDING
Task<> GoDoor::OpenAsync() PENDING
Task<> GoDoor::CloseAsync() PENDING
void GoDoor::OnDestroyed() {}
REGISTER_COMPONENT(GoDropItem);
// The flags and the speed of MoveToPlayerAsync make no difference: the throw precedes any change
// to the item.
void GoDropItem::Play() PENDING
Task<> GoDropItem::MoveToPlayerAsync(float moveSpeed, bool ignoreLiftUp, bool ignoreRotation) PENDING
void GoDropItem::EnableLightFog() PENDING
void GoDropItem::OnDeactivated() {}
// Phase can stand without its class here because a parameter list after `GoDropItem::` is looked
// up in the class too. A return type in front of the name is not, which is why Warning is written
// out in full further down.
void GoDropItem::SetPhase(Phase phase) PENDING
REGISTER_COMPONENT(GoDropItemFieldDrop);
Task<> GoDropItemFieldDrop::DisappearAsync() PENDING
REGISTER_COMPONENT(GoGimmickBase);
// Even with an empty body the base and the members are set up first, by their own default
// initialisers. A plain number without one would stay unset.
GoGimmickBase::GoGimmickBase() {}
// The members are destroyed after this empty body, in reverse order of their declaration, and then
// the base.
GoGimmickBase::~GoGimmickBase() {}
// HeadTransformForUI and CreateHpBar, below, return pointers but throw instead of giving null, so
// a null test at the caller does not cover them.
void GoGimmickBase::Initialize(const GimmickCreatorBase& creator, glm::ivec3 cell) PENDING
void GoGimmickBase::DeActivate() PENDING
Object* GoGimmickBase::HeadTransformForUI() PENDING
glm::vec3 GoGimmickBase::GetPosition(E_CharacterPosition position) PENDING
void GoGimmickBase::SetRimLight(bool on) PENDING
GaugeBarBase* GoGimmickBase::CreateHpBar(bool isShield) PENDING
void GoGimmickBase::OnCreated() {}
// Throws for any `seconds`, zero included, so no wait ever begins.
Task<> GoGimmickBase::ModifiedTimeWaitAsync(float seconds) PENDING
REGISTER_COMPONENT(GimmickCreatorBlackHole);
// The tilemap is not touched before the throw, so a null one is no special case.
Task<Ptr<GoGimmickBase>> GimmickCreatorBlackHole::CreateGimmick(Ptr<Tilemap> tilemap) PENDING
Task<Ptr<GoGimmickBlackHole>> GimmickCreatorBlackHole::CreateBlackHole() PENDING
REGISTER_COMPONENT(GoGimmickBlackHole);
Task<> GoGimmickBlackHole::InitializeAsync(Ptr<GimmickCreatorBlackHole> data) PENDING
void GoGimmickBlackHole::DeActivate() PENDING
REGISTER_COMPONENT(GoGoal);
void GoGoal::Initialize() PENDING
REGISTER_COMPONENT(GoPomeranian);
void GoPomeranian::Initialize() PENDING
void GoPomeranian::PlayIdle() PENDING
Task<> GoPomeranian::ResumeWalkingAsync() PENDING
Task<> GoPomeranian::HideAsync() PENDING
REGISTER_COMPONENT(GoPortal);
void GoPortal::Hide() PENDING
Routine GoPortal::CoUnLockCollision() PENDING
void GoPortal::OnCreated() {}
REGISTER_COMPONENT(GoTargeting);
// A null `fieldObject` and a real one end alike. OnUpdate is empty and needs no target.
void GoTargeting::Targeting(BattleFieldObject* fieldObject) PENDING
void GoTargeting::Hide() PENDING
void GoTargeting::OnUpdate() {}
REGISTER_COMPONENT(GoTrapGround);
// The two overloads differ in their second argument alone. A whole number such as 3 picks the
// float one, since an int does not turn into an enum by itself; the other needs a real
// E_DamageType.
void GoTrapGround::Initialize(const GimmickDamageTableMaster& damage, E_DamageType damageType) PENDING
void GoTrapGround::Initialize(const GimmickDamageTableMaster& damage, float resetTime) PENDING
void GoTrapGround::Activate() PENDING
void GoTrapGround::Deactivate() PENDING
void GoTrapGround::SetEnemyKill() PENDING
bool GoTrapGround::IsTargetTag(engine::Tag tag) const PENDING
void GoTrapGround::OnFrame() {}
REGISTER_COMPONENT(GoVfxTrail);
void GoVfxTrail::OnActivated() {}
REGISTER_COMPONENT(MissileBlocker);
void MissileBlocker::Initialize(GoCharacterBase& character, int blockCount) PENDING
Task<WarningAttackGuideManager::Warning> WarningAttackGuideManager::SpawnLine(Ptr<Object> character, float size, LayerMask layerMask, int reflectCount, float customAngle, float limitDistance) PENDING
Task<WarningAttackGuideManager::Warning> WarningAttackGuideManager::SpawnTrail(Ptr<Object> character, float lifeTime, float size, LayerMask layerMask) PENDING
Task<WarningAttackGuideManager::Warning> WarningAttackGuideManager::SpawnFanShape(Ptr<Object> character, float size, float fanAngle, float customAngle) PENDING
Task<WarningAttackGuideManager::Warning> WarningAttackGuideManager::SpawnGround(std::string prefabName, glm::vec3 pos, float size, float fillTime) PENDING
Task<WarningAttackGuideManager::Warning> WarningAttackGuideManager::SpawnGroundLineFill(std::string prefabName, glm::vec3 pos, float widthScale, float heightScale, float fillTime, bool isVerticalFill, float customAngle) PENDING
void WarningAttackGuideManager::Clear() PENDING
REGISTER_COMPONENT(WarningAttackGuideBase);
std::vector<glm::vec3> WarningAttackGuideBase::GetPathByRaycast(glm::vec3 pos, glm::vec3 direction, LayerMask layerMask, int reflectCount, engine::Tag stopCastByTag) PENDING
REGISTER_COMPONENT(WarningAttackGuideLine);
void WarningAttackGuideLine::Initialize(Object& shooter, float size, LayerMask layerMask, int reflectCount, float customAngle, float limitDistance) PENDING
void WarningAttackGuideLine::OnStep() {}
REGISTER_COMPONENT(WarningAttackGuideTrail);
void WarningAttackGuideTrail::Initialize(Object& shooter, float moveTime, float size, LayerMask layerMask) PENDING
void WarningAttackGuideTrail::OnStep() {}
REGISTER_COMPONENT(WarningAttackGuideArc);
void WarningAttackGuideArc::Initialize(float fanAngle, float customAngle) PENDING
REGISTER_COMPONENT(WarningAttackGuideGround);
REGISTER_COMPONENT(WarningAttackGuideGroundFill);
Task<> WarningAttackGuideGroundFill::InitializeAsync(float scale, float fillTime) PENDING
REGISTER_COMPONENT(WarningAttackGuideLineFill);
void WarningAttackGuideLineFill::Initialize(float widthScale, float heightScale, float fillTime, bool isVerticalFill, float customAngle) PENDING
void WarningAttackGuideLineFill::SetHeightScale(float heightScale) PENDING

}  // namespace Korvane
