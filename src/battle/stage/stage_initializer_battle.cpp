/*
 * Plays a room that is fought for. Creation brings in the first wave; the start then sends the
 * others while it polls the clear condition, and both loops give up once IsLeft turns true. They
 * share _waves and two flags: _isWavePreloadDone holds the start back until the first wave is
 * dealt with, and _isSending keeps a lull between waves from passing for the end. Once the
 * condition holds, the waves are stopped first, then the room's data is completed, then leftover
 * enemies are removed. Level-up choices and the death call are separate steps that nothing here
 * calls.
 */
#include "battle/stage/stage_initializer_battle.h"

#include "battle/gimmicks/go_goal.h"
#include "battle/hud/battle_ui.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_event_manager.h"
#include "battle/stage/stage_initializer_relic.h"
#include "battle/stage/stage_manager.h"
#include "common/presenter/scopes.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_relic.h"
#include "master/config_masters.h"

namespace Korvane {

using Condition = E_BattleClearConditionType;

// The cast is unchecked, so this class may only be initialized with a DataStageRoomBattle.
DataStageRoomBattle& StageInitializerBattle::Room() const {
  return static_cast<DataStageRoomBattle&>(*_dataRoom);
}

Task<> StageInitializerBattle::CreateAsync(Penalties penalties) {
  auto& room = Room();
  // Comes before the test for an opened room, so the death call is at hand there as well.
  if (room.DeathcallEventMaster)
    _eventExecutor = StageEventManager::GetEvent(room.DeathcallEventMaster, room.RandomSeed());
  if (room.IsOpened) {
    IsComplete = true;
    co_return;
  }
  LogInfo("[StageBattleMaster] id : {}", room.Master->Id);
  // A copy to be used up: CountEnemies still needs the room's own list in full.
  _waves.assign(room.Waves.begin(), room.Waves.end());
  _penalties = std::move(penalties);
  // A first wave of nothing but null entries brings nobody, so creation doesn't wait for it.
  // StartAsync still does, through _isWavePreloadDone.
  bool isEmpty =
      !_waves.empty() && std::ranges::all_of(_waves[0]->Enemies, [](auto& enemy) { return !enemy; });
  auto first = CreateFirstWave(isEmpty);
  if (!isEmpty) co_await first;

  auto battle = BattleManager::Instance();
  if (battle->FieldDrop)
    battle->FieldDrop->OnGetObjective
        .Subscribe([data = _dataRoom] {
          // Pickups count only until the room's data is complete. The handler holds that data
          // itself and doesn't use this object.
          if (!data->IsComplete) ++static_cast<DataStageRoomBattle&>(*data).ObjectiveCount;
        })
        .AddTo(_room);
  auto manager = _manager.lock();
  if (auto& goal = manager->BackgroundManager->Goal)
    goal->OnEnter.Subscribe([this] { _reachedGoal = true; }).AddTo(_room);
}

Task<> StageInitializerBattle::CreateFirstWave(bool isEmpty) {
  if (!_waves.empty()) {
    auto wave = _waves.front();
    _waves.pop_front();
    co_await WaveProcessAsync(wave, _penalties, true);
  }
  if (!isEmpty) StartEnemies().Forget();
  // Set last, because StartAsync waits for it before SendWaves: the first wave and the later ones
  // must not be in process together.
  _isWavePreloadDone = true;
}

Task<> StageInitializerBattle::StartEnemies() {
  co_await Until([this] { return IsLeft() || BattleManager::Instance()->IsGameStarted; });
  // The wait ends for either reason, so leaving has to be told apart from the start of the game.
  if (!IsLeft()) _enemyManager->Start();
}

Task<> StageInitializerBattle::StartAsync() {
  auto& room = Room();
  auto battle = BattleManager::Instance();
  Subscription continued;
  if (room.ClearConditionType == Condition::Collect) {
    DropObjectives();
    // A continue drops objectives anew, until the room is cleared and the subscription disposed.
    continued = battle->OnContinue.Subscribe([this] { DropObjectives(); });
    continued.AddTo(_room);
  }
  co_await Until([this] { return IsLeft() || _isWavePreloadDone; });
  if (IsLeft()) co_return;
  // Not awaited, because a goal, a time limit or a count can be met while waves are still to come.
  // It goes before the first check so that _isSending is already up when IsFought reads it.
  SendWaves().Forget();
  co_await Until([this] { return IsLeft() || CheckBattleClearCondition(); });
  if (IsLeft()) co_return;

  // This calls off a wave that is waiting, while _forceStop below keeps SendWaves from taking
  // another from the queue.
  StopWaveProcess();
  continued.Dispose();
  _forceStop = true;      // nor does anybody come whose warning shows already
  _dataRoom->Complete();  // or whoever is removed would leave clones
  LogTrace("StageInitializerBattle Battle Complete");
  auto condition = room.Master->ClearConditionType;
  // The heroes fight no more: whoever is left would chase them to the door or the portal.
  if ((battle->IsTutorial() && condition != Condition::Default) || condition == Condition::Survive ||
      condition == Condition::Collect || _enemyManager->IsExistEnemy())
    _enemyManager->ForceRemoveAll();
  CompleteRoom();
}

void StageInitializerBattle::DropObjectives() {
  BattleManager::Instance()->FieldDrop->DropObjectivesWithInterval(
      Room().TimerInterval, GlobalConfigMaster::GetInt("CollectObjectAppearCount", 2));
}

Task<> StageInitializerBattle::SendWaves() {
  // Held for the whole loop, also while the field is empty between two waves. Without it IsFought
  // would end the room in the first such gap.
  auto sending = HoldFlag(_isSending);
  while (!_waves.empty() && !_forceStop) {
    auto wave = _waves.front();
    co_await WaveProcessAsync(wave, _penalties, false);
    // A call sends one batch, so a wave that needs three batches stays in front for three rounds.
    if (wave->IsDone) _waves.pop_front();
    // One that sends nobody must not hold the frame up.
    co_await NextFrame();
    if (IsLeft()) co_return;
  }
}

// ── The end ──

// Nobody is left, and nobody comes any more: what the room still asks for can't be done.
bool StageInitializerBattle::IsFought() const {
  // All three must hold: with the last enemy dead and the queue empty, a target gimmick that still
  // stands keeps the room going.
  return !_isSending && !_enemyManager->IsExistEnemy() &&
         !_manager.lock()->BackgroundManager->ExistTargetGimmicks();
}

// True at the target, or when nothing is left to reach it with: with a target of 10 and only 8
// enemies, the room still ends after the eighth kill. The tutorial view is updated on each poll
// and capped, so 12 of 10 shows as 10 of 10.
bool StageInitializerBattle::Reached(int count, bool isShown) {
  int target = Room().TargetConditionCount;
  auto battle = BattleManager::Instance();
  if (isShown && battle->UI && battle->IsTutorial())
    battle->UI->UpdateTutorialInfoView(std::min(count, target), target);
  return count >= target || IsFought();
}

bool StageInitializerBattle::CheckBattleClearCondition() {
  auto& enemies = *_enemyManager;
  auto battle = BattleManager::Instance();
  auto& players = battle->PlayerManager;
  // Reached takes a target of 0 as met at once, so the two kill counts fall back to IsFought
  // without one.
  bool hasTarget = Room().TargetConditionCount > 0;
  switch (Room().ClearConditionType) {
    case Condition::KillCount:
      return hasTarget ? Reached(enemies.KillCount(), true) : IsFought();
    case Condition::BossKillCount:
      return hasTarget ? Reached(enemies.BossKillCount(), true) : IsFought();
    case Condition::ProgressKillCount:
      return enemies.KillCount() >= GetTotalEnemyCount() || IsFought();
    // This condition and the next two have no way out through IsFought: a room without enemies
    // stays open until the goal, the time or the objectives are reached.
    case Condition::ReachGoal:
      return _reachedGoal;
    case Condition::Survive:
      return battle->IsTimeOut;
    case Condition::Collect:
      return Room().ObjectiveCount >= Room().TargetConditionCount;
    case Condition::AttackHitCount:
      return Reached(enemies.AttackHitCount(), false);
    case Condition::ChargeAttackCount:
      return Reached(players->ChargeAttackCount(), true);
    case Condition::ChargeAttackHitCount:
      return Reached(enemies.ChargeAttackHitCount(), false);
    case Condition::ChargeAttackKillCount:
      return Reached(enemies.ChargeAttackKillCount(), true);
    case Condition::TagCount:
      return Reached(players->TagSkillCount(), true);
    case Condition::TagAttackKillCount:
      return Reached(enemies.TagAttackKillCount(), true);
    default:
      return IsFought();
  }
}

int StageInitializerBattle::GetTotalEnemyCount() const {
  return CountEnemies([](const DataCharacterEnemy&) { return true; });
}

int StageInitializerBattle::GetTotalBossCount() const {
  return CountEnemies([](const DataCharacterEnemy& enemy) { return enemy.Grade == E_EnemyGrade::Boss; });
}

// Skips null entries and gimmicks, and counts the others once for each repeat: a wave of two
// enemies and a gimmick with a RepeatCount of 3 gives 6. It reads the room's list and not _waves,
// so the total doesn't shrink as waves are sent.
template <class Accept>
int StageInitializerBattle::CountEnemies(Accept accept) const {
  int count = 0;
  for (auto& wave : Room().Waves)
    for (auto& enemy : wave->Enemies)
      if (enemy &&
          std::ranges::find(enemy->MonsterTypes, E_MonsterType::Gimmick) == enemy->MonsterTypes.end() &&
          accept(*enemy))
        count += wave->RepeatCount;
  return count;
}

// ── Afterwards ──

Task<> StageInitializerBattle::ProcessDeathCallAsync() {
  if (!_eventExecutor) co_return;
  _manager.lock()->EventManager->EventStart(*_eventExecutor);
  co_await Tolerate(_eventExecutor->ExecuteAsync({0, 0, 0}), "death call");
}

// Nothing for modes without such choices.
std::optional<int> StageInitializerBattle::FindSkillGroup(int currentLevel) const {
  auto* master = _dataRoom->Master.get();
  if (dynamic_cast<const RoomMasterGloomrift*>(master) || dynamic_cast<const RoomMasterTutorial*>(master)) {
    // Under a soul penalty the server may offer a level before the gauge has left the first.
    constexpr int firstLevelGained = 2;
    // The level is raised to at least 2: level 1 looks up the row for 2, level 5 its own.
    auto row = GloomriftSkillGroupSoulLevelMaster::First<&GloomriftSkillGroupSoulLevelMaster::World,
                                                         &GloomriftSkillGroupSoulLevelMaster::SoulLevel>(
        _dataStageMap->Master()->WorldId, std::max(currentLevel, firstLevelGained));
    if (row) return row->SkillGroupID;
    LogError("No skills for soul level {} of world {}", currentLevel, _dataStageMap->Master()->WorldId);
  } else if (dynamic_cast<const RoomMasterDurirude*>(master) ||
             dynamic_cast<const RoomMasterZedizev*>(master)) {
    auto row = SelectSkillRoomClearMaster::First<&SelectSkillRoomClearMaster::RoomId>(_dataRoom->RoomId());
    if (row) return row->SkillGroupId;
    LogError("No skills for room {}", _dataRoom->RoomId());
  }
  // Also the end for a missing row, which has been logged by then. ProcessLevelUpAsync offers
  // nothing in that case.
  return std::nullopt;
}

Task<> StageInitializerBattle::ProcessLevelUpAsync(int levelUpCount, bool isDeathCall, int currentLevel,
                                                   BattleSkillGetCauseType causeType) {
  auto skillGroup = FindSkillGroup(currentLevel);
  auto manager = _manager.lock();
  if (!skillGroup || !manager) co_return;
  // The shop works on a relic room made up for this one choice, so completing it leaves this
  // battle room's data alone.
  auto room = std::make_shared<DataStageRoomRelic>(_dataStageMap->Master(), *skillGroup);
  room->Initialize(_dataRoom->BackgroundMaster->Key, _dataRoom->IsStartRoom, _dataRoom->IsEndRoom);
  auto shop = std::make_shared<StageInitializerRelic>();
  shop->Initialize(*manager, _enemyManager, room, _dataStageMap);
  // A failure here must not skip ShowRelicShop: that is what starts the controller again after
  // InitializeRelicShop has stopped it.
  co_await Tolerate(shop->InitializeRelicShop(true, causeType, levelUpCount), "relic shop");
  co_await shop->ShowRelicShop(isDeathCall);
}

}  // namespace Korvane
