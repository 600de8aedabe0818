/*
 * Takes a run from its last fight to the result screen. GameOverAsync freezes the battle and
 * offers a continue: if it is accepted, the heroes are revived and the freeze is undone step by
 * step, otherwise DefeatAsync credits the lost room and reports it. GameClearAsync is the way out
 * for a won run. DefeatAsync and GameClearAsync both claim _hasResult, so whichever comes first
 * decides the result, and both end in ShowResult.
 */
#include "api/battle/battle_use_cases.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_break.h"
#include "battle/driver/battle_continue.h"
#include "battle/driver/battle_result_flow.h"
#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "battle/input/hero_controller.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/sound/sound_extension.h"
#include "core/analytics/analytics.h"
#include "core/sound/character_voice_manager.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_world.h"
#include "framework/data/util/mathf_ext.h"
#include "framework/presentation/scene/scene_manager.h"

// How a run ends, and its result.
namespace Korvane {

Task<> BattleManager::GameOverAsync() {
  if (IsWorld(E_WorldType::Gloomrift)) CharacterVoiceManager::Instance().PlayAsync("GameOver").Forget();
  _pauseTimers = true;
  // The returned values are kept because RemoveTimeScale needs them to lift exactly these freezes
  // after a continue.
  int enemies = TimeScale->SetTimeScale(E_Team::Enemy, 0),
      others = TimeScale->SetTimeScale(E_Team::Neutral, 0);
  // Who has only run out of time would fight on by relics and auto battle while the player is asked.
  int heroes = TimeScale->SetTimeScale(E_Team::Player, ControlHero()->IsDie() ? 1 : 0);
  MissileManager->ClearFieldMissileByTeam(E_Team::Player);
  if (SubHero()) SubHero()->StatusHero->TagCooltimeReduce(100);
  PetManager->PausePetAIs();
  // Set before the event goes out, so that its subscribers already find the game over.
  IsGameOver = true;
  OnGameOver.Publish();
  co_await WaitInBattle(1.5f);
  // A run that can't continue goes straight to defeat, without a popup.
  if (!_sceneParam->CanContinue() || !co_await BattleContinueUseCase::ContinueAsync())
    co_return co_await DefeatAsync();

  Life().Check();  // the player may have been called away while he paid
  _sceneParam->UseContinue();
  // The heroes' time is released before the revival, but that of enemies and neutrals only after
  // it, so nobody strikes them while they get up.
  TimeScale->RemoveTimeScale(heroes);
  co_await ReviveAsync(false, 1);
  OnContinue.Publish();
  TimeScale->RemoveTimeScale(enemies);
  TimeScale->RemoveTimeScale(others);
  ReleaseDyingTimeout();
  if (IsTimeOut && !IsRoomClear) ResumeAfterTimeout();
  // The clock runs on, but nobody pays for a room's last seconds: then he has its whole time, too.
  if (auto fight = BattleRoom(); fight && fight->ClearConditionType != E_BattleClearConditionType::Survive &&
                                 GetTargetInfo().RemainTime < 10)
    RoomTimer = 0;
  co_await ClearIfReserved();
}

Task<> BattleManager::DefeatAsync() {
  if (_hasLeft || SceneManager::IsLoading()) co_return;  // a move has closed the offer
  if (std::exchange(_hasResult, true)) co_return;
  _timeoutDispose.Clear();
  // The credit has to come before GetReport, which is called once, as the lambda is made. However
  // often the lambda is run, it sends that same report.
  CreditDefeat();
  StopCounting();
  RewardPtr reward;
  if (!IsOfflineMode()) {
    reward = co_await RunCalls::InsistAsync(
        [report = GetReport()] { return Api::Battle::DefeatToBattle::UseCase::ConnectAsync(report); });
    // Only after the report has been taken, or the points would be gone from it.
    SetPoint(0);
  }
  co_await ShowResult(false, reward);
}

// A lost room pays for what was done in it.
void BattleManager::CreditDefeat() {
  // An invasion room has no share to work out: all the soul gathered so far becomes the result.
  if (dynamic_cast<DataStageRoomInvasion*>(CurrentRoom().get())) {
    BaseSoul = _resultSoul = _soul;
    return;
  }
  auto room = BattleRoom();
  if (!room || !IsSoulAvailable()) return;
  if (IsRoomClear && !_sceneParam->IsClearUnpaid) return;  // its clear has paid
  float soul = static_cast<float>(room->Soul());
  int earned = 0;
  if (room->ClearConditionType == E_BattleClearConditionType::BossKillCount) {
    // Each boss is worth an equal share, and a living one pays for the health it has lost. With
    // 100 soul and two bosses, one dead and one at a quarter of its health, that is 50 + 37 = 87,
    // the half being cut off. The max keeps a stage without bosses from dividing by zero.
    float share = soul / static_cast<float>(std::max(1, Stage->GetTotalBossCount()));
    earned = MathfExt::TruncateToInt(share * static_cast<float>(EnemyManager->BossKillCount()));
    // One that is dying counts as killed already, but in mid-leap only once it has landed.
    for (auto& enemy : EnemyManager->FieldEnemies())
      if (enemy && enemy->IsBoss() && (!enemy->IsInDieProcess() || enemy->IsJump()))
        earned += MathfExt::TruncateToInt(share * (1 - HpLinkManager->HpRateOf(*enemy)));
  } else if (int count = Stage->GetTotalEnemyCount(); count > 0) {
    // Paid by the part of the enemies killed: 7 of 20 in a room of 50 soul give 17.5, cut to 17. A
    // stage with no enemies pays nothing.
    earned = MathfExt::TruncateToInt(static_cast<float>(EnemyManager->KillCount()) /
                                     static_cast<float>(count) * soul);
  }
  // Kills may outnumber the stage's total: 12 of 10 for 100 soul would give 120, but the room
  // never pays more than its 100.
  earned = std::min(earned, room->Soul());
  AddSoul(earned);
  BaseSoul += earned;
  _resultSoul = earned;
}

Task<> BattleManager::ReviveAsync(bool isSkillRevive, float reviveHpRate) {
  // The flags fall only when the revival is complete. Until then IsGameOver also keeps the event
  // collector from counting play time.
  co_await Life().Wait(PlayerManager->ReviveAsync(isSkillRevive, reviveHpRate));
  IsGameOver = _pauseTimers = false;
  if (!IsBattleMode()) ResumeAutoBattle();
}

// The last enemy fell while the hero lay dead.
Task<> BattleManager::ClearIfReserved() {
  // The reservation is withdrawn before the clear starts, so it can't be used twice.
  if (std::exchange(_reserveStageComplete, false)) co_await BattleClearProcess();
}

Task<> BattleManager::GameClearAsync() {
  if (std::exchange(_hasResult, true)) co_return;
  SoundExtension::Play(E_Se::Victory);
  OnGameClear.Publish();
  OnNextStageClear.Publish(_sceneParam);
  StopCounting();
  MissileManager->ClearFieldMissile();
  // A won room pays in full, and like the credit for a defeat this comes before the report is
  // taken.
  if (auto room = BattleRoom(); room && IsSoulAvailable()) BaseSoul += room->Soul();
  // While the server answers.
  PrefabCache->GetOrLoadAsync("Prefabs/UI/Popup/PopupBattleResult_01").Forget();
  RewardPtr reward;
  if (IsBattleExperience()) {
    reward = co_await RunCalls::InsistAsync([event = _sceneParam->TrialEvent] {
      return Api::Battle::BattleExperienceClearWorld::UseCase::ConnectAsync(event);
    });
  } else {
    auto reply = co_await RunCalls::InsistAsync(
        [report = GetReport()] { return Api::Battle::ClearRoom::UseCase::ConnectAsync(report); });
    reward = reply->Rewards;
    // The server's bonus is added to the points at hand: 120 with a bonus of 30 become 150.
    SetPoint(_point + reply->BonusPoint);
  }
  if (IsWorld(E_WorldType::Gloomrift))
    AppsFlyerEventLogger::EventOccured(StageClearAFEvt(DataWorld->WorldId));
  co_await ShowResult(true, reward);
}

Task<> BattleManager::ShowResult(bool isClear, RewardPtr reward) {
  // Comes first because the event collector works out the remaining health on this event, before
  // the loggers below are told of the result.
  OnGameEnd.Publish();
  Controller->Stop();
  for (auto& hero : PlayerManager->Heroes())
    if (hero) hero->CollisionDeactivate();
  Analytics::FirebaseEventLogger.BattleResult(isClear);
  Analytics::AdjustEventLogger.BattleResult(isClear);
  Analytics::ThinkingDataEventLogger.BattleResult(isClear);
  // By now DefeatAsync or GameClearAsync has had the server's answer. If the app is closed while
  // they still wait for it, the record is there to resume from.
  if (!IsOfflineMode()) BattleBreakUseCase::Delete();  // a trial leaves a run that was broken off alone
  return std::make_shared<BattleResultFlow>(*this, isClear, reward ? *reward : BattleResultFlow::Reward())
      ->ShowAsync();
}

}  // namespace Korvane
