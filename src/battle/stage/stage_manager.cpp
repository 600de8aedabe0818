/*
 * Builds the battle room for a stage and answers how far that room has got. CreateStageAsync picks
 * an initializer by room type, lays out the background, wires the doors and then has the
 * initializer fill the room. The progress queries read that initializer, and the choices after a
 * fight are passed on to it when it is a battle one. Until a room has been created there is no
 * initializer; IsSpawnComplete, IsBattleComplete and Fight allow for that.
 */
#include "battle/stage/stage_manager.h"

#include "battle/gimmicks/go_door.h"
#include "battle/hud/battle_ui.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/fog_canvas.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_bonus_manager.h"
#include "battle/stage/stage_event_manager.h"
#include "battle/stage/stage_initializer_battle.h"
#include "battle/stage/stage_penalty_manager.h"
#include "data/run/data_stage_room_battle.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

// Members are initialized in the order of their declaration, and the penalty and bonus managers
// are declared before _playerManager. They therefore copy the pointer before it is moved from;
// with _playerManager declared first they would get an empty one.
StageManager::StageManager(std::shared_ptr<PlayerManager> playerManager,
                           std::shared_ptr<EnemyManager> enemyManager)
    : BackgroundManager(std::make_shared<StageBackgroundManager>()),
      PenaltyManager(std::make_shared<StagePenaltyManager>(playerManager)),
      BonusManager(std::make_shared<StageBonusManager>(playerManager)),
      _playerManager(std::move(playerManager)),
      _enemyManager(std::move(enemyManager)) {}
StageManager::~StageManager() {
  // The initializer is held by a shared pointer and may outlive this object, so its waves are
  // stopped explicitly.
  if (_stageInitializer) _stageInitializer->StopWaveProcess();
}

Object* StageManager::WorldRoot() const { return BackgroundManager->WorldRoot.Get(); }

Task<> StageManager::CreateStageAsync(Shared<DataWorld> dataWorld, Shared<DataStageRoomBase> dataRoom,
                                      E_RoomStartPosition enterDirection, int fieldDropCount) {
  _dataStageMap = dataWorld->CurrentMap;
  _dataRoom = dataRoom;
  if (auto* battleRoom = dynamic_cast<DataStageRoomBattle*>(dataRoom.get()))
    battleRoom->ApplyFieldDrops(fieldDropCount);
  _stageInitializer = StageInitializerBase::Get(dataRoom->RoomType);
  if (!_stageInitializer)
    throw std::invalid_argument(fmt::format("nobody runs rooms of type {}", EnumName(dataRoom->RoomType)));
  // The doors, the gate and the initializer below all work on what this builds, so it has to be
  // finished first.
  co_await BackgroundManager->CreateAsync(_dataStageMap, dataRoom, enterDirection);
  EventManager = std::make_shared<StageEventManager>();
  for (auto& door : BackgroundManager->Doors) {
    door->SetEnable(false);
    // Doors are used again in later rooms.
    door->OnEnter.Subscribe([this](E_Direction4 side) { OnEnterExit.Publish(side); })
        .AddTo(*door)
        .AddTo(_room);
  }
  // A room opened on an earlier visit lets the hero out at once, and so does a relic room from the
  // start. An end room is left shut here even if it was opened.
  if (!dataRoom->IsEndRoom && (dataRoom->IsOpened || dataRoom->RoomType == E_RoomType::Relic))
    BackgroundManager->GateOpen();

  // The completion is subscribed to before CreateAsync runs, so a room that completes while it is
  // being created still has its gimmicks saved.
  _stageInitializer->Initialize(*this, _enemyManager, dataRoom, _dataStageMap);
  // Whoever comes back finds the gimmicks as they were.
  _stageInitializer->OnStageComplete.AsStream()
      .First()
      .Subscribe([this, dataRoom] { dataRoom->SaveGimmickState(BackgroundManager->GimmickStates()); })
      .AddTo(_room);
  co_await _stageInitializer->CreateAsync(dataWorld->StagePenalties());
  if (_dataStageMap->IsFogEnable()) co_await EnableFogAsync(_dataStageMap->FogIntensity());
}

Task<> StageManager::EnableFogAsync(float fogIntensity) {
  auto original = co_await AssetServices::Loader->LoadAsync<Template>("Prefabs/Fog/FogCanvas");
  // The room may have gone while the template was loading, so the root is looked up only now.
  if (!original || !WorldRoot()) co_return;
  auto* fog = Instantiate(*original, WorldRoot()).GetInChildren<FogCanvas>();
  if (fog) fog->SetIntensity(fogIntensity);
}

// ── How far the room is ──

bool StageManager::IsSpawnComplete() const {
  // Without an initializer the type falls back to Relic. That fails both comparisons below, so the
  // null pointer is not dereferenced. A boss room gives false, too.
  auto type = _stageInitializer ? _stageInitializer->RoomType() : E_RoomType::Relic;
  return (type == E_RoomType::Battle || type == E_RoomType::Invasion) && !_stageInitializer->IsSpawning();
}

bool StageManager::IsBattleComplete() const {
  if (!_stageInitializer) return false;
  switch (_stageInitializer->RoomType()) {
    case E_RoomType::Battle:
    case E_RoomType::Boss:
    case E_RoomType::Invasion:
      return _stageInitializer->IsComplete;
    case E_RoomType::Special:
    case E_RoomType::Tutorial: {
      // In these rooms a fight exists only if an event has started one. No fight, no enemy left or
      // a completed fight each count as finished, and a missing EventManager counts as no fight.
      auto fight = EventManager ? EventManager->EventBattleStageInitiailizer : nullptr;
      return !fight || !_enemyManager->IsExistEnemy() || fight->IsComplete;
    }
    default:
      return true;
  }
}

std::shared_ptr<StageInitializerBattle> StageManager::Fight() const {
  // The cast gives null both before a room is created and for an initializer of another kind, so
  // callers need just one check.
  return std::dynamic_pointer_cast<StageInitializerBattle>(_stageInitializer);
}

int StageManager::GetTotalEnemyCount() const { return Fight() ? Fight()->GetTotalEnemyCount() : 0; }
int StageManager::GetTotalBossCount() const { return Fight() ? Fight()->GetTotalBossCount() : 0; }

std::vector<std::string> StageManager::GetRemainingUniqueEnemyNames() const {
  std::vector<std::string> names;
  // The map's current room may be the next one already.
  for (auto& each : _dataStageMap->Rooms()) {
    auto* room = dynamic_cast<DataStageRoomBattle*>(each.get());
    // Rooms are compared by sequence: from a room with sequence 3, those with 1 to 3 are skipped
    // and 4 onwards are read. Each path is listed once, in the order of its first appearance.
    if (!room || room->StageMaster->Sequence <= _dataRoom->StageMaster->Sequence) continue;
    for (auto& wave : room->Waves)
      for (auto& enemy : wave->Enemies)
        if (enemy && std::ranges::find(names, enemy->GetPrefabPath()) == names.end())
          names.push_back(enemy->GetPrefabPath());
  }
  return names;
}

glm::vec3 StageManager::GetRandomStagePosition() const {
  return BattleUtil::GetNearestPosition(BackgroundManager->GetRandomWorldPosition());
}

// ── After a fight ──

Task<> StageManager::ProcessLevelUpAsync(int levelUpCount, bool isDeathCall, int currentLevel) {
  // The local pointer keeps the fight alive while the coroutine waits, even if the manager moves
  // on to another room.
  auto fight = Fight();
  if (!fight) co_return;
  co_await fight->ProcessLevelUpAsync(levelUpCount, isDeathCall, currentLevel,
                                      BattleSkillGetCauseType::SoulLevelUp);
}

Task<> StageManager::ProcessForceSkillGetAsync(int levelUpCount, bool isDeathCall, int currentLevel,
                                               bool isBossRoom) {
  auto fight = Fight();
  if (!fight) co_return;
  auto cause = isBossRoom ? BattleSkillGetCauseType::ClearBossRoom : BattleSkillGetCauseType::ClearBattleRoom;
  co_await fight->ProcessLevelUpAsync(levelUpCount, isDeathCall, currentLevel, cause);
}

Task<> StageManager::ProcessDeathCallAsync() {
  auto& skills = _playerManager->SelectSkills();
  // A dead hero rules out the death call unless one of the selected skills is an AutoTag. With one
  // of two heroes dead it takes such a skill; with both dead there is no call at all.
  bool canTag =
      std::ranges::any_of(skills, [](auto& skill) { return skill->SkillType == E_HeroSkillType::AutoTag; });
  auto fight = Fight();
  if (fight && !_playerManager->IsAllDie() && (!_playerManager->IsAnyDie() || canTag))
    co_await fight->ProcessDeathCallAsync();
  // The shop before it has left its relics untold; only a call that is accepted tells them.
  auto battle = BattleManager::Instance();
  if (battle && battle->UI) battle->UI->GetSkillInfoView()->Show();
}

}  // namespace Korvane
