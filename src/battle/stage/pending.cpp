/*
 * Defines members of the stage's background, bonus, penalty, event, initializer and manager
 * classes. Every body marked PENDING throws std::logic_error when called, whatever its arguments,
 * while the constructors and destructors written out here do not throw from their own bodies. The
 * StageManager constructor makes its own StageBackgroundManager, keeps the PlayerManager and
 * ignores the EnemyManager it is given.
 */
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_bonus_manager.h"
#include "battle/stage/stage_event_manager.h"
#include "battle/stage/stage_initializer_base.h"
#include "battle/stage/stage_manager.h"
#include "battle/stage/stage_penalty_manager.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "engine/draw/tilemap.h"

// clang-format off
#define PENDING { throw std::logic_error("not built yet"); }

namespace Korvane {

// Destructors here have empty bodies and not PENDING: they are noexcept by default, so a throw
// would end the program through std::terminate.
StageBackgroundManager::~StageBackgroundManager() {}
// With no co_await or co_return in its body, this is a plain function and not a coroutine. The
// exception leaves the call itself, before there is a Task to await, so a try block must enclose
// the call and not just a later co_await. The same goes for the other Task functions here.
Task<> StageBackgroundManager::CreateAsync(std::shared_ptr<DataStageMap> dataStageMap, std::shared_ptr<DataStageRoomBase> dataRoom, E_RoomStartPosition enterDirection) PENDING
void StageBackgroundManager::CleanUpForSceneMove() PENDING
void StageBackgroundManager::ClearAll() PENDING
glm::vec3 StageBackgroundManager::GetStartPosition(E_RoomStartPosition start) const PENDING
glm::vec3 StageBackgroundManager::GetDoorPosition(E_Direction4 exit) const PENDING
glm::vec3 StageBackgroundManager::GetStageCenterPosition() const PENDING
glm::vec3 StageBackgroundManager::GetEventPosition() PENDING
glm::vec3 StageBackgroundManager::GetRandomWorldPosition() const PENDING
glm::vec3 StageBackgroundManager::GetWorldPosition(glm::ivec3 cell) const PENDING
glm::ivec3 StageBackgroundManager::GetTilePosition(glm::vec3 position) const PENDING
bool StageBackgroundManager::ExistTargetGimmicks() const PENDING
void StageBackgroundManager::GateOpen() PENDING
void StageBackgroundManager::GateOpen(const std::string& key) PENDING
void StageBackgroundManager::GateClose() PENDING
void StageBackgroundManager::ApplySpriteAtlasForSpriteRenderer(Object& object) const PENDING
std::vector<std::shared_ptr<Sprite>> StageBackgroundManager::GetAnimationSprites(const std::string& name) PENDING
class StageBonusApplyHandler {};
// Stands before the penalty manager's constructor and destructor, so the type is complete there.
// Destroying a std::unique_ptr to it would need that.
class StagePenaltyApplyHandler {};
// The player is not stored: this copy of the pointer ends with the call and does not keep the
// player alive.
StageBonusManager::StageBonusManager(std::shared_ptr<PlayerManager> player) {}
StageBonusManager::~StageBonusManager() {}
// Throws before the bonuses are read, so a caller that catches it finds the manager unchanged.
void StageBonusManager::Initialize(const DataWorld::Bonuses& bonuses) PENDING
void StageBonusManager::Apply(std::shared_ptr<DataStageBonus> bonus) PENDING
void StageBonusManager::Release(const std::shared_ptr<DataStageBonus>& bonus) PENDING
StageEventBase::~StageEventBase() {}
// Needs no return although it promises a Row, because control never reaches the end of the body.
Row<StageEventScriptMaster> StageEventBase::GetScriptMaster(std::string_view key) PENDING
std::shared_ptr<StageEventBase> StageEventManager::GetEvent(const SpecialRoomConfigMaster& master, int randomSeed) PENDING
std::shared_ptr<StageEventBase> StageEventManager::GetEvent(Row<DeathCallMaster> master, int randomSeed) PENDING
void StageEventManager::EventStart(StageEventBase& stageEvent) PENDING
std::shared_ptr<StageInitializerBase> StageInitializerBase::Get(E_RoomType roomType) PENDING
StageInitializerBase::~StageInitializerBase() {}
void StageInitializerBase::Initialize(StageManager& manager, std::shared_ptr<EnemyManager> enemyManager, std::shared_ptr<DataStageRoomBase> dataRoom, std::shared_ptr<DataStageMap> stageMap) PENDING
Task<> StageInitializerBase::WaveProcessAsync(std::shared_ptr<WaveEntity> wave, const Penalties* penalties, bool isInitializeSpawn) PENDING
Task<bool> StageInitializerBase::SpawnWaveAsync(std::shared_ptr<WaveEntity> wave, std::shared_ptr<Penalties> penalties, bool isInitializeSpawn) PENDING
void StageInitializerBase::CompleteRoom() PENDING
StageManager::StageManager(std::shared_ptr<PlayerManager> playerManager, std::shared_ptr<EnemyManager>) : BackgroundManager(std::make_shared<StageBackgroundManager>()), _playerManager(playerManager) {}
// Gives up this manager's share of the background, which is destroyed here unless someone else
// still holds it. ClearAll is not called on the way.
StageManager::~StageManager() {}
Task<> StageManager::CreateStageAsync(std::shared_ptr<DataWorld> dataWorld, std::shared_ptr<DataStageRoomBase> dataRoom, E_RoomStartPosition enterDirection, int fieldDropCount) PENDING
bool StageManager::IsSpawnComplete() const PENDING
bool StageManager::IsBattleComplete() const PENDING
int StageManager::GetTotalEnemyCount() const PENDING
int StageManager::GetTotalBossCount() const PENDING
std::vector<std::string> StageManager::GetRemainingUniqueEnemyNames() const PENDING
glm::vec3 StageManager::GetRandomStagePosition() const PENDING
Task<> StageManager::ProcessLevelUpAsync(int levelUpCount, bool isDeathCall, int currentLevel) PENDING
Task<> StageManager::ProcessForceSkillGetAsync(int levelUpCount, bool isDeathCall, int currentLevel, bool isBossRoom) PENDING
Task<> StageManager::ProcessDeathCallAsync() PENDING
Task<> StageManager::EnableFogAsync(float fogIntensity) PENDING
Object* StageManager::WorldRoot() const PENDING
StagePenaltyManager::StagePenaltyManager(std::shared_ptr<PlayerManager> player) {}
StagePenaltyManager::~StagePenaltyManager() {}
void StagePenaltyManager::Initialize(const DataWorld::Penalties& penalties) PENDING
void StagePenaltyManager::Apply(std::shared_ptr<DataStagePenalty> penalty) PENDING
void StagePenaltyManager::Release(const std::shared_ptr<DataStagePenalty>& penalty) PENDING
void StagePenaltyManager::ReleaseByName(std::string_view penaltyName) PENDING

}  // namespace Korvane
