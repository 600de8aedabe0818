/*
 * Defines methods of the missile, the skill base, the collision attacker and the cooltime manager.
 * A body marked PENDING throws std::logic_error as soon as it is called, whatever the arguments.
 * Creating and destroying a missile and its OnCreated and OnStep do not throw here.
 */
#include "battle/missiles/go_collision_attacker.h"
#include "battle/missiles/missile_skill_base.h"
#include "battle/missiles/missile_skill_cooltime_manager.h"
#include "battle/rules/collision_event_handler.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/particle_system.h"
#include "framework/presentation/animation/animation_clip_player.h"

// clang-format off
#define PENDING { throw std::logic_error("not built yet"); }

namespace Korvane {

REGISTER_COMPONENT(GoMissileBase);
REGISTER_COMPONENT(GoCollisionAttacker);

// Flight has to be a complete type before the destructor below, or a std::unique_ptr to it could
// not be destroyed there. Keep it above.
struct GoMissileBase::Flight {};
GoMissileBase::GoMissileBase() = default;
GoMissileBase::~GoMissileBase() = default;
// The shooter's type is written with its namespace because, inside the class, the bare name finds
// the method MissileShooter(). The methods that return a Task contain no co_await or co_return and
// so are plain functions: they throw at the call itself, before there is a Task to await or
// forget.
void GoMissileBase::Initialize(std::shared_ptr<MissileManager>, E_Team, std::shared_ptr<DataMissile>, std::shared_ptr<DamageParameter>, std::shared_ptr<Korvane::MissileShooter>, std::optional<glm::vec3>, int) PENDING
void GoMissileBase::SetShootPointRoot(Object*, glm::vec3) PENDING
void GoMissileBase::SetShootPointRootLocalPosition(const Object&) PENDING
Task<> GoMissileBase::ShootAsync() PENDING
void GoMissileBase::AddConditionPropertyUp(const ConditionPropertyUps&) PENDING
MissileSkills GoMissileBase::GetMissileSkills() const PENDING
void GoMissileBase::RemoveSkillByType(E_MissileSkillType) PENDING
Task<> GoMissileBase::AttachEffectAsync(std::string, E_MissileAttachPos, float) PENDING
void GoMissileBase::ColliderTimer(float) PENDING
Object* GoMissileBase::FindTarget() const PENDING
bool GoMissileBase::IsOutOfWorldBounds() const PENDING
const std::shared_ptr<Korvane::MissileShooter>& GoMissileBase::MissileShooter() PENDING
bool GoMissileBase::IsTargetTag(engine::Tag) const PENDING
std::shared_ptr<DamageParameter> GoMissileBase::DamageParam() const PENDING
const std::string& GoMissileBase::KeyForDamageTimeCheck() const PENDING
void GoMissileBase::OnAnimationCreateEffect() PENDING
void GoMissileBase::OnAnimationCreateSE() PENDING
void GoMissileBase::OnAnimationShake(float) PENDING
void GoMissileBase::OnAnimationDestroy() PENDING
void GoMissileBase::ShootInternal() PENDING
void GoMissileBase::OnRotation(float, float) PENDING
Task<> GoMissileBase::ShowWarningAsync() PENDING
Task<> GoMissileBase::CoroutineLifeTimeComplete() PENDING
void GoMissileBase::ObstacleCollisionProcess(engine::Collider&) PENDING
void GoMissileBase::CommonCollisionProcess(engine::Collider&, bool) PENDING
void GoMissileBase::DestroyProcess(E_MissileDestroyType, bool) PENDING
void GoMissileBase::DestroyMissile(E_MissileDestroyType) PENDING
void GoMissileBase::Clear() PENDING
void GoMissileBase::OnCreated() {}
// Empty, so a step of the object passes without effect or exception.
void GoMissileBase::OnStep() {}

MissileSkillBase::~MissileSkillBase() = default;
// Skills call these base handlers at the start of their overrides. An exception from here leaves
// the override before its own work is done.
void MissileSkillBase::Initialize(GoMissileBase&, std::shared_ptr<DataMissileSkill>) PENDING
void MissileSkillBase::OnAttackEvent(const Contact&) PENDING
void MissileSkillBase::OnTeamContactEvent(const Contact&) PENDING
void MissileSkillBase::OnShootEvent(GoMissileBase&) PENDING

void GoCollisionAttacker::Initialize(std::shared_ptr<DamageParameter>, int, std::function<bool(engine::Tag)>) PENDING
Stream<Ptr<engine::Collider>> GoCollisionAttacker::OnHit() PENDING
void GoCollisionAttacker::ResetCollider() PENDING

void MissileSkillCooltimeManager::Initialize(Object&) PENDING
bool MissileSkillCooltimeManager::Check(E_Team, E_MissileSkillType, int) PENDING
void MissileSkillCooltimeManager::Clear(E_Team, E_MissileSkillType) PENDING

}  // namespace Korvane
