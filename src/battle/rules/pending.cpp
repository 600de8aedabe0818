/*
 * Gives definitions to members of several battle rule classes, so that code calling them links.
 * Nearly every body is the same macro, which throws std::logic_error, so such a call compiles but
 * fails when it is reached. The exceptions are defaulted constructors and destructors, one empty
 * function and the constructor that stores the missile manager. The definitions share no state and
 * don't call one another.
 */
#include "battle/rules/battle_util.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/rules/condition_property_up.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/enemy_manager.h"
#include "battle/rules/field_drop_manager.h"
#include "battle/rules/field_indicator.h"
#include "battle/rules/overlap_attack_manager.h"
#include "battle/rules/time_effect_manager.h"
#include "data/run/run_raw_data.h"

namespace Korvane {

// Takes the place of a whole function body, braces included, so it follows the signature and its
// qualifiers without a semicolon. A body that ends in a throw needs no return statement, which
// lets one macro fit functions that return a value, a reference or nothing. The message is the
// same for all of them and doesn't tell which function was called.
#define PENDING                              \
  {                                          \
    throw std::logic_error("not built yet"); \
  }

// Read from one PENDING to the next, not line by line, since each one closes a function wherever
// it stands. DamageParameter::Result behind GetPropertyUpValue, for example, is the return type of
// ResultDamage on the next line, and the const behind GetLinkedKeys belongs to the return type of
// Find. Whoever gives one of these a body replaces only its own PENDING and leaves what follows in
// place. The TimeEffectManager constructor throws too, so no object comes out of it.
bool ConditionPropertyUp::IsCC() const PENDING
    bool ConditionPropertyUp::IsActive(const Object*, const GoCharacterBase&, float, float,
                                       std::span<const E_DamageType>) const PENDING
    int ConditionPropertyUp::GetPropertyUpValue(float) const PENDING DamageParameter::Result
    DamageParameter::ResultDamage(GoCharacterBase&) const PENDING

    CharacterHpLinker& CharacterHpLinkManager::GetLinker(const std::string&)
        PENDING std::vector<std::string> CharacterHpLinkManager::GetLinkedKeys() const PENDING const
    CharacterHpLinker& CharacterHpLinkManager::Find(const std::string&) const PENDING
    void CharacterHpLinker::Link(GoCharacterBase&) PENDING void CharacterHpLinker::Damaged(int) PENDING
    CharacterStatus::HpParam CharacterHpLinker::GetHpInfo() const PENDING

    ITeamManager* BattleUtil::GetTeamManager(E_Team) PENDING ITeamManager* BattleUtil::GetTargetTeamManager(
        E_Team) PENDING BattleUtil::FieldObjects BattleUtil::GetEnemies(E_Team) PENDING
    BattleUtil::FieldObjects BattleUtil::GetEnemiesWithinRange(E_Team, glm::vec3, float) PENDING
    BattleUtil::FieldObjects BattleUtil::GetEnemiesOutsideRange(E_Team, glm::vec3, float) PENDING
    BattleFieldObject* BattleUtil::FindTarget(E_Team, glm::vec3) PENDING
    BattleFieldObject* BattleUtil::GetTargetForAI(E_TargetForAI, BattleFieldObject*, bool, float)
        PENDING glm::vec3 BattleUtil::NormalizePositionToWorldPosition(glm::vec2, bool) PENDING glm::vec3
    BattleUtil::GetNearestPosition(glm::vec3) PENDING
    std::optional<glm::vec3> BattleUtil::GetNearestPositionWithCheckSphereRecursive(
        glm::vec3, glm::vec3, float, int,
        LayerMask) PENDING glm::vec3 BattleUtil::GetPositionWithCharacterPosition(const GoCharacterBase&,
                                                                                  E_CharacterPosition)
            PENDING std::shared_ptr<MissileShooter> BattleUtil::CreateMissileShooter(E_Team, Object*) PENDING

    TimeEffectManager::TimeEffectManager(GoCharacterBase&) PENDING
    std::shared_ptr<TimeEffectBase> TimeEffectManager::Apply(std::shared_ptr<DataTimeEffect>) PENDING
    void TimeEffectManager::Play() PENDING void TimeEffectManager::Clear() PENDING
    void TimeEffectManager::ClearByType(E_TimeEffect) PENDING
    void TimeEffectManager::ClearByData(const std::shared_ptr<DataTimeEffect>&) PENDING
    void TimeEffectManager::ClearDebuff() PENDING
    void TimeEffectManager::RemoveTimeEffectBySkillId(std::string_view) PENDING
    void TimeEffectManager::ForceRemoveTimeEffect(TimeEffectBase&) PENDING
    bool TimeEffectManager::IsExistDotDamage(E_DotDamageType) const PENDING
    bool TimeEffectManager::IsLogicResumable(const TimeEffectBase&) const PENDING
    bool TimeEffectManager::IsCC(const DataTimeEffect&) PENDING TimeEffectTransferData
    TimeEffectManager::GetTransferData() const PENDING
    void TimeEffectManager::ApplyTransferData(const TimeEffectTransferData&, bool) PENDING
    void TimeEffectBase::ForceRelease() PENDING

    OverlapAttackManager::OverlapAttackManager() = default;
// Defaulted here and not in the class, so the members' types have to be complete at this point,
// through the includes above.
OverlapAttackManager::~OverlapAttackManager() = default;
// With no co_await or co_return in its body this is an ordinary function, although it returns a
// Task. The exception therefore leaves at the call itself, before there is a task to await or
// forget.
Task<> OverlapAttackManager::InitializeAsync(std::shared_ptr<BattlePrefabCache>) PENDING
    void OverlapAttackManager::Start() PENDING void OverlapAttackManager::Clear() PENDING
    OverlapAttackManager::Data& OverlapAttackManager::Attack(int, GoCharacterBase&, float) PENDING
    bool OverlapAttackManager::CanOverlapAttack(int, const GoCharacterBase&) const PENDING
    int OverlapAttackManager::GetOverlapCount(int) const PENDING

    REGISTER_COMPONENT(FieldIndicator);
FieldIndicator::~FieldIndicator() = default;
// RemoveIndicator below has an empty body instead of the macro, so calling it does nothing and
// doesn't throw, unlike Initialize and Activate.
void FieldIndicator::Initialize(std::string, float, float) PENDING void FieldIndicator::Activate(bool) PENDING
    void FieldIndicator::RemoveIndicator() {}

FieldDropManager::FieldDropManager() = default;
FieldDropManager::~FieldDropManager() = default;
// Throws at the call, like DropFieldDropsAsync. The functions that return a GoDropItem pointer
// throw as well instead of returning null, so a null check at the caller doesn't cover them.
Task<> FieldDropManager::InitializeAsync(int) PENDING
    void FieldDropManager::CleanUp() PENDING GoDropItem* FieldDropManager::DropSoul(glm::vec3, bool) PENDING
    GoDropItem* FieldDropManager::DropHeal(glm::vec3, bool,
                                           bool) PENDING GoDropItem* FieldDropManager::DropGold(glm::vec3,
                                                                                                bool) PENDING
    GoDropItem* FieldDropManager::DropObjectiveItem(glm::vec3, bool) PENDING
    void FieldDropManager::TryDropHeal(glm::vec3) PENDING
    void FieldDropManager::TryDropGold(glm::vec3) PENDING void FieldDropManager::DropObjectivesWithInterval(
        float, int) PENDING Task<> FieldDropManager::DropFieldDropsAsync(glm::vec3, int) PENDING
    void FieldDropManager::MoveToPlayer() PENDING void FieldDropManager::MoveToPlayerWithDelay() PENDING
    GoDropItem* FieldDropManager::GetClosestFieldDrop(glm::vec3, E_FieldDropType) const PENDING
    void FieldDropManager::ForceReturnCachedDrops() PENDING

    EnemyManager::EnemyManager(std::shared_ptr<MissileManager> missileManager)
    : _missileManager(std::move(missileManager)) {}
// The constructor above takes its shared pointer by value and moves it into the member, so the
// manager is a co-owner of the missile manager until it is destroyed.
EnemyManager::~EnemyManager() = default;
// The members from here on throw, ClearAll and ForceRemoveAll among them. Calling one of those
// from a destructor would end the program, since destructors are noexcept by default.
Task<> EnemyManager::PreloadAsync(std::vector<std::shared_ptr<WaveEntity>>)
    PENDING Task<Ptr<GoCharacterEnemy>> EnemyManager::CreateEnemy(std::shared_ptr<DataCharacterEnemy>,
                                                                  glm::vec3) PENDING
    void EnemyManager::Start() PENDING void EnemyManager::SetAiTarget(GoCharacterBase*) PENDING
    void EnemyManager::ResumeAIs() PENDING GoCharacterEnemy* EnemyManager::GetClosestEnemy(
        glm::vec3) const PENDING GoCharacterBase* EnemyManager::GetClosestCharacter(glm::vec3) const PENDING
    void EnemyManager::ForceRemove(GoCharacterEnemy&, bool) PENDING
    void EnemyManager::ForceRemoveAll() PENDING void EnemyManager::ForceDisappear(GoCharacterEnemy&) PENDING
    void EnemyManager::ForceDisappearAll() PENDING void EnemyManager::ClearAll() PENDING
    void EnemyManager::ActivateIndicators(bool) PENDING void EnemyManager::HideGaugeUIs() PENDING
    void EnemyManager::SetGlobalMissileSpeedModifier(int) PENDING CharacterStatus::HpParam
    EnemyManager::GetCombinedBossHpParam() const PENDING

}  // namespace Korvane
