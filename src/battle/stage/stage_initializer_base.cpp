/*
 * Decides when a wave of enemies comes and brings it into the room; the initializers made by Get
 * build on it. WaveProcessAsync waits in WaitForStart, notes the wave's index and calls
 * SpawnWaveAsync, which finds places, rolls for reinforced enemies and creates them through
 * SpawnEnemyAsync. The subscriptions of a wait live in _waveProcess, and _forceStop, set when the
 * kill count is reached, keeps further enemies from coming. Initialize must run first. Since the
 * battle can end during any wait, the steps ask GaveUp again after it.
 */
#include "battle/stage/stage_initializer_base.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_initializer_battle.h"
#include "battle/stage/stage_initializer_event.h"
#include "battle/stage/stage_initializer_invasion.h"
#include "battle/stage/stage_initializer_relic.h"
#include "battle/stage/stage_manager.h"
#include "common/sound/sound_extension.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_invasion.h"
#include "engine/core/random.h"
#include "master/config_masters.h"

namespace Korvane {

namespace {

template <class T>
void Shuffle(std::vector<T>& list) {
  // Each pass swaps the last open element with a random one up to and including itself. Lists of
  // one or none draw no random number.
  for (size_t left = list.size(); left > 1; --left)
    std::swap(list[left - 1], list[static_cast<size_t>(Random::Range(0, static_cast<int>(left)))]);
}

}  // namespace

Shared<StageInitializerBase> StageInitializerBase::Get(E_RoomType roomType) {
  switch (roomType) {
    case E_RoomType::Battle:
    case E_RoomType::Boss:
      return std::make_shared<StageInitializerBattle>();
    case E_RoomType::Relic:
      return std::make_shared<StageInitializerRelic>();
    case E_RoomType::Special:
      return std::make_shared<StageInitializerEvent>();
    case E_RoomType::Invasion:
      return std::make_shared<StageInitializerInvasion>();
    default:
      return nullptr;
  }
}

StageInitializerBase::~StageInitializerBase() = default;

void StageInitializerBase::Initialize(StageManager& manager, std::shared_ptr<EnemyManager> enemyManager,
                                      Shared<DataStageRoomBase> dataRoom, Shared<DataStageMap> stageMap) {
  // Held weakly, so an initializer doesn't keep its manager alive. FindPlaces locks it without a
  // check and needs the manager to exist.
  _manager = manager.weak_from_this();
  _enemyManager = std::move(enemyManager);
  _dataRoom = std::move(dataRoom);
  _dataStageMap = std::move(stageMap);
}

bool StageInitializerBase::IsLeft() const {
  return _manager.expired() || !BattleManager::IsExist() || BattleManager::Instance()->HasLeft();
}

bool StageInitializerBase::GaveUp() {
  return !BattleManager::IsExist() || BattleManager::Instance()->GaveUp();
}

void StageInitializerBase::CompleteRoom() {
  // The room's data and the flag are set before the event goes out, so listeners see a finished
  // room.
  _dataRoom->Complete();
  IsComplete = true;
  OnStageComplete.Publish(_dataRoom->RoomType);
}

Task<> StageInitializerBase::Tolerate(Task<> part, std::string name) {
  try {
    co_await part;
  } catch (const Cancelled&) {
    throw;
  } catch (...) {
    ReportError(std::current_exception(), name);
  }
}

// ── When a wave comes ──

Task<> StageInitializerBase::WaveProcessAsync(Shared<WaveEntity> wave, std::optional<Penalties> penalties,
                                              bool isInitializeSpawn) {
  if (wave->Enemies.empty()) co_return;
  bool isNeeded = co_await WaitForStart(*wave);
  // Ends the wait's subscriptions, which would otherwise react to the enemies of the wave about to
  // come.
  _waveProcess.Clear();
  if (!isNeeded) co_return;
  NoteCurrentWave(*wave);
  co_await SpawnWaveAsync(wave, std::move(penalties), isInitializeSpawn);
}

Task<bool> StageInitializerBase::WaitForStart(const WaveEntity& wave) {
  // There is one set of subscriptions, so only one wave can wait at a time: a new wait drops those
  // of an earlier one.
  _waveProcess.Clear();
  Completion<bool> start;
  auto task = start.GetTask();
  // For CountUnder the value is a number of enemies: 2 means the wave is due with two or fewer on
  // the field. For Time the same field is a duration.
  auto isDue = [this, limit = wave.ConditionValue] { return _enemyManager->FieldEnemyCount() <= limit; };
  // Whatever it waits for, it comes when nobody is left. The last ones may be gone before it begins to wait.
  bool isDeserted = !_enemyManager->SpawnedEnemies().empty() && _enemyManager->FieldEnemies().empty() &&
                    !_enemyManager->IsExistEnemy();
  // The answer is set before the task is returned, so nothing needs to be subscribed. A room where
  // nobody has spawned yet doesn't count as deserted.
  if (wave.ConditionType == E_ExtraWaveConditionType::Always || isDeserted ||
      (wave.ConditionType == E_ExtraWaveConditionType::CountUnder && isDue())) {
    start.Set(true);
    return task;
  }
  // Holds for timed waves too: if the field is emptied with time left, the wave comes early.
  _enemyManager->OnEnemyAllDie
      .Subscribe([start] {
        LogTrace("Enemy all die");
        start.Set(true);
      })
      .AddTo(_waveProcess);
  if (wave.ConditionType == E_ExtraWaveConditionType::CountUnder) {
    _enemyManager->OnEnemyDieBefore
        .Subscribe([this, start, isDue] {
          // When this death already meets the kill count, the wave is called off with false.
          // _forceStop also stops spawns that are under way.
          auto* room = dynamic_cast<DataStageRoomBattle*>(_dataRoom.get());
          if (room && room->ClearConditionType == E_BattleClearConditionType::KillCount &&
              CheckBattleClearCondition()) {
            _forceStop = true;
            start.Set(false);
          } else if (isDue()) {
            start.Set(true);
          }
        })
        .AddTo(_waveProcess);
  } else if (wave.ConditionType == E_ExtraWaveConditionType::Time) {
    EveryFrame()
        .Subscribe([start, left = static_cast<float>(wave.ConditionValue)]() mutable {
          // The time left is kept in the handler itself and falls by the enemies' battle time, not
          // by real time.
          if ((left -= BattleTime::GetDeltaTime(E_Team::Enemy)) <= 0) start.Set(true);
        })
        .AddTo(_waveProcess);
  }
  return task;
}

void StageInitializerBase::NoteCurrentWave(const WaveEntity& wave) {
  if (auto* battle = dynamic_cast<DataStageRoomBattle*>(_dataRoom.get()))
    battle->CurrentWaveIndex = wave.Index;
  if (auto* invasion = dynamic_cast<DataStageRoomInvasion*>(_dataRoom.get()))
    invasion->CurrentStep()->CurrentWaveIndex = wave.Index;
}

// ── How it comes ──

// Makes champions of some enemies of a batch.
struct StageInitializerBase::Reinforcement {
  Reinforcement(const WaveEntity& entity, const std::optional<Penalties>& penalties) : wave(entity) {
    // Without penalties the chance stays 0 and Roll does nothing, even if the wave has a
    // probability of its own.
    if (!penalties) return;
    chance = wave.ReinforceProb;
    for (auto& penalty : *penalties) {
      if (penalty->PenaltyType != E_StagePenaltyType::ReinforceEnemy) continue;
      chance += penalty->Value;
      groups.emplace_back(penalty->Master->ParamString, 0);
    }
    // A wave with 200 and penalties of 300 and 600 adds up to 1100 and is cut to 1000, which is
    // every roll.
    chance = std::min(chance, 1000);
    // The wave's own group joins those of the penalties, so Roll has something to draw from
    // whenever the chance isn't 0.
    groups.emplace_back(wave.ReinforceId, 0);
  }

  void Roll(DataCharacterEnemy& enemy) {
    if (chance == 0 || enemy.IsReinforce) return;
    // A limit of 0 means no limit. The count runs through both passes of SpawnWaveAsync.
    if (wave.ReinforceLimitCount != 0 && count >= wave.ReinforceLimitCount) return;
    // The roll is from 1 to 1000, so a chance of 250 succeeds on 1 to 250.
    if (Random::Range(1, 1001) > chance) return;
    auto& group = groups[static_cast<size_t>(Random::Range(0, static_cast<int>(groups.size())))];
    enemy.Reinforce(group.Pick());
    ++count;
  }

  const WaveEntity& wave;
  int chance = 0;  // ‰
  std::vector<DataEnemyReinforce> groups;
  int count = 0;
};

std::vector<glm::vec3> StageInitializerBase::FindPlaces(std::vector<WaveEntity::Spawn>& batch,
                                                        bool isShuffled) const {
  auto& positions = _manager.lock()->BackgroundManager->MonsterPositions;
  // Spawns count from 0 and markers from 1: spawn 4 needs marker 5.
  auto lacksPlace = [&](auto& spawn) { return !positions.contains(spawn.first + 1); };
  if (auto missing = std::ranges::find_if(batch, lacksPlace); missing != batch.end())
    LogError("Spawn position not found : {}", missing->first + 1);
  // Removes them from the caller's batch, which keeps batch and places the same length. Only the
  // first missing one has been logged.
  std::erase_if(batch, lacksPlace);
  std::vector<glm::vec3> places;
  for (auto& [place, enemy] : batch) places.push_back(positions.at(place + 1));
  if (isShuffled) Shuffle(places);
  return places;
}

Task<bool> StageInitializerBase::SpawnWaveAsync(Shared<WaveEntity> wave, std::optional<Penalties> penalties,
                                                bool isInitializeSpawn) {
  auto batch = wave->GetSpawnTable();
  auto places = FindPlaces(batch, wave->RandomOrder);
  Reinforcement reinforcement(*wave, penalties);
  std::vector<std::pair<glm::vec3, Shared<DataCharacterEnemy>>> spawns;
  auto& first = wave->ReinforceTargetIndexes;
  for (size_t i = 0; i < batch.size(); ++i) {
    auto place =
        isInitializeSpawn ? places[i] : BattleUtil::GetNearestPositionWithCheckSphere(places[i], 0.3f);
    // Works on a copy, as reinforcing and marking an enemy must not change the wave's table.
    auto enemy = batch[i].second->Clone();
    // The preferred enemies roll first, before the limit can be used up. This has to precede the
    // shuffle, because the indexes refer to the batch's order.
    if (std::ranges::find(first, static_cast<int>(i)) != first.end()) reinforcement.Roll(*enemy);
    spawns.emplace_back(place, enemy);
  }
  if (spawns.empty() || _forceStop || GaveUp()) co_return false;

  _isSpawning = true;
  // Lowers the flag also when the spawning is cancelled or throws.
  ScopedSubscription spawned(Subscription::FromAction([this] { _isSpawning = false; }));
  Shuffle(spawns);
  std::vector<Task<>> coming;
  for (auto& [place, enemy] : spawns) {
    if (GaveUp()) break;
    if (_eventBattle) enemy->SetEventMonster();
    // Everyone rolls here, so a preferred enemy that failed gets a second chance.
    reinforcement.Roll(*enemy);
    coming.push_back(SpawnEnemyAsync(enemy, place, isInitializeSpawn));
    if (!isInitializeSpawn) co_await Delay(0.2);
  }
  co_await WhenAll(coming);
  spawned.Dispose();
  // The opening enemies are placed but not started here; only later waves reach the call to Start.
  if (isInitializeSpawn) co_return true;
  co_await Delay(0.5);
  if (GaveUp()) co_return false;
  _enemyManager->Start();
  co_return true;
}

Task<> StageInitializerBase::SpawnEnemyAsync(Shared<DataCharacterEnemy> enemy, glm::vec3 position,
                                             bool isInitializeSpawn) {
  if (GaveUp()) co_return;
  if (!isInitializeSpawn || _eventBattle) {
    SoundExtension::Play(E_Se::Respawn);
    BattleUtil::CreateEffectAsync("Common/Mon/vfx_mon_common_spawn_01", position, 2).Forget();
    co_await Delay(GlobalConfigMaster::GetFloat("ExtraWaveSpawnDelay", 2));
    BattleUtil::CreateEffectAsync("Common/Mon/vfx_mon_common_spawn_02", position, 2).Forget();
  }
  // The warning effect took time, in which the room may have been won or given up.
  if (_forceStop || GaveUp()) co_return;
  auto spawned = co_await _enemyManager->CreateEnemy(enemy, position);
  auto battle = BattleManager::Instance();
  // With no hero to face, the enemy keeps its own direction.
  auto* hero = battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
  if (spawned && hero) spawned->LookAtDirect(hero->Position());
}

}  // namespace Korvane
