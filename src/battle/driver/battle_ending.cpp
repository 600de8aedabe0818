#include "api/battle/battle_use_cases.h"
#include "api/durirude/durirude_use_cases.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_asset_manager.h"
#include "battle/driver/battle_break.h"
#include "battle/driver/battle_continue.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/battle_log_manager.h"
#include "battle/driver/battle_manager.h"
#include "battle/driver/battle_time_scale_controller.h"
#include "battle/driver/scene_param.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/popups/next_run.h"
#include "battle/popups/popup_battle_result_world_clear_mission.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/sound/sound_extension.h"
#include "core/analytics/analytics.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/sound/character_voice_manager.h"
#include "core/state/tutorials.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_world.h"
#include "framework/data/util/mathf_ext.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/scene/scene_manager.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"

// How a run ends, and its result.
namespace Korvane {

Task<> BattleManager::GameOverAsync() {
  if (IsWorld(E_WorldType::Gloomrift)) CharacterVoiceManager::Instance().PlayAsync("GameOver").Forget();
  _pauseTimers = true;
  int enemies = TimeScale->SetTimeScale(E_Team::Enemy, 0),
      others = TimeScale->SetTimeScale(E_Team::Neutral, 0);
  MissileManager->ClearFieldMissileByTeam(E_Team::Player);
  if (SubHero()) SubHero()->StatusHero->TagCooltimeReduce(100);
  PetManager->PausePetAIs();
  IsGameOver = true;
  OnGameOver.Publish();
  GameDataManager::Instance().EnableTouchEffect = true;
  co_await Delay(1.5);
  if (_sceneParam->CanContinue() && co_await BattleContinueUseCase::ContinueAsync()) {
    _sceneParam->UseContinue();
    GameDataManager::Instance().EnableTouchEffect = false;
    co_await ReviveAsync(false, 1);
    OnContinue.Publish();
    TimeScale->RemoveTimeScale(enemies);
    TimeScale->RemoveTimeScale(others);
    ReleaseDyingTimeout();
    co_return;
  }
  _timeoutDispose.Clear();
  CreditDefeat();
  EventCollector->Stop();
  BattleLog->Stop();
  RewardPtr reward;
  if (!IsOfflineMode()) {
    reward = co_await Api::Battle::DefeatToBattle::UseCase::ConnectAsync(GetReport());
    SetPoint(0);
  }
  co_await ShowResult(false, reward);
}

// A lost room pays for what was done in it.
void BattleManager::CreditDefeat() {
  if (dynamic_cast<DataStageRoomInvasion*>(CurrentRoom().get())) {
    BaseSoul = _resultSoul = _soul;
    return;
  }
  auto room = BattleRoom();
  if (!room || !IsSoulAvailable()) return;
  float soul = static_cast<float>(room->Soul());
  int earned = 0;
  if (room->ClearConditionType == E_BattleClearConditionType::BossKillCount) {
    float share = soul / static_cast<float>(std::max(1, Stage->GetTotalBossCount()));
    earned = MathfExt::TruncateToInt(share * static_cast<float>(EnemyManager->BossKillCount()));
    for (auto& enemy : EnemyManager->FieldEnemies())
      if (enemy && enemy->IsBoss())
        earned += MathfExt::TruncateToInt(share * (1 - enemy->Status()->GetHpInfo().Rate));
  } else if (int count = Stage->GetTotalEnemyCount(); count > 0) {
    earned = MathfExt::TruncateToInt(static_cast<float>(EnemyManager->KillCount()) /
                                     static_cast<float>(count) * soul);
  }
  earned = std::min(earned, room->Soul());
  AddSoul(earned);
  BaseSoul += earned;
  _resultSoul = earned;
}

Task<> BattleManager::ReviveAsync(bool isSkillRevive, float reviveHpRate) {
  co_await PlayerManager->ReviveAsync(isSkillRevive, reviveHpRate);
  if (_reserveStageComplete) co_await BattleClearProcess();
  IsGameOver = _reserveStageComplete = _pauseTimers = false;
}

Task<> BattleManager::GameClearAsync() {
  SoundExtension::Play(E_Se::Victory);
  OnGameClear.Publish();
  OnNextStageClear.Publish(_sceneParam);
  EventCollector->Stop();
  BattleLog->Stop();
  MissileManager->ClearFieldMissile();
  GameDataManager::Instance().EnableTouchEffect = true;
  if (auto room = BattleRoom(); room && IsSoulAvailable()) {
    AddSoul(room->Soul());
    BaseSoul += room->Soul();
  }
  RewardPtr reward;
  if (IsBattleExperience()) {
    reward = co_await Api::Battle::BattleExperienceClearWorld::UseCase::ConnectAsync(DataWorld->WorldId);
  } else if (auto reply = co_await Api::Battle::ClearRoom::UseCase::ConnectAsync(GetReport())) {
    reward = reply->Rewards;
    SetPoint(_point + reply->BonusPoint);
  }
  if (IsWorld(E_WorldType::Gloomrift))
    AppsFlyerEventLogger::EventOccured(StageClearAFEvt(DataWorld->WorldId));
  co_await ShowResult(true, reward);
}

// ── The result's pages ──

Task<> BattleManager::ShowResult(bool isClear, RewardPtr reward) {
  if (!reward) reward = std::make_shared<Api::Battle::ClearRoom::Reward>();
  OnGameEnd.Publish();
  for (auto& hero : PlayerManager->Heroes())
    if (hero) hero->CollisionDeactivate();
  Analytics::FirebaseEventLogger.BattleResult(isClear);
  Analytics::AdjustEventLogger.BattleResult(isClear);
  Analytics::ThinkingDataEventLogger.BattleResult(isClear);
  BattleBreakUseCase::Delete();
  _firstPage = co_await App::Popup->CreateAsync<PopupBattleResult_01>();
  if (!_firstPage) co_return LeaveBattle(_sceneParam->ReturnScene);
  co_await ShowPage(_firstPage, isClear, reward);
  _firstPage->OnClickNext()
      .Subscribe([=, this](Unit) {
        _pageButtons.Clear();
        ShowSecondPage(isClear, reward).Forget();
      })
      .AddTo(_pageButtons);
  _firstPage->ResultTask().Forget();
}

Task<> BattleManager::ShowPage(Ptr<PopupBattleResult> page, bool isClear, RewardPtr reward) {
  int kills = EventCollector->EnemyKillCount + EventCollector->BossKillCount;
  co_await page->ShowAsync(isClear, EventCollector->BattleTimeSec, kills, *reward, _sceneParam->IsPractice,
                           true, Tutorials::IsTutorial(EnumName(E_Scene::ScGloomriftMain)));
  _pageButtons.Clear();
  page->OnClickRestart().Subscribe([=, this](Unit) { RunAgain(page).Forget(); }).AddTo(_pageButtons);
}

Task<> BattleManager::ShowSecondPage(bool isClear, RewardPtr reward) {
  _firstPage->TutorialOff();
  Ptr<PopupBattleResultWorldClearMission> starPage;
  Ptr<PopupBattleResult> page;
  if (IsWorldClearMissionAvailable())
    page = starPage = co_await App::Popup->CreateAsync<PopupBattleResultWorldClearMission>();
  else
    page = co_await App::Popup->CreateAsync<PopupBattleResult>();
  co_await ShowPage(page, isClear, reward);
  if (starPage && _firstPage) _firstPage->Host().SetActive(false);

  auto leaveTo = [this](E_Scene scene) {
    return [this, scene](Unit) {
      _pageButtons.Clear();
      LeaveBattle(scene);
    };
  };
  page->OnClickShop().Subscribe(leaveTo(E_Scene::ScGacha)).AddTo(_pageButtons);
  page->OnClickMate().Subscribe(leaveTo(E_Scene::ScRevenentList)).AddTo(_pageButtons);
  page->OnClickNext().Subscribe([=, this](Unit) { RunNext(page).Forget(); }).AddTo(_pageButtons);
  if (page->_closeButton)
    ButtonClickEventHelper::OnClickEvent(*page->_closeButton, E_Se::Touch)
        .Subscribe([this](Unit) { CloseResult().Forget(); })
        .AddTo(_pageButtons);
  if (starPage) {
    // The page waits while the player looks after his team.
    auto keepPage = [=, this](E_Scene scene, int64_t hero) {
      _pageButtons.Clear();
      SceneManager::BattleResultTeamEdit(*starPage);
      starPage->isBlockClose = true;
      LeaveBattle(scene, hero);
    };
    starPage->OnClickTeamEdit()
        .Subscribe([keepPage](Unit) { keepPage(E_Scene::ScBattleReady, 0); })
        .AddTo(_pageButtons);
    starPage->SceneMoveToCharacter
        .Subscribe([keepPage](int64_t hero) { keepPage(E_Scene::ScCharacter, hero); })
        .AddTo(_pageButtons);
  }
  page->ResultTask().Forget();
}

Task<> BattleManager::CloseResult() {
  co_await RefreshTower();
  _pageButtons.Clear();
  LeaveBattle(_sceneParam->ReturnScene);
}

Task<> BattleManager::RefreshTower() {
  if (_sceneParam->ReturnScene == E_Scene::ScTowerSelect)
    co_await Api::Durirude::Info::UseCase::ConnectAsync();
}

// ── Once more ──

Task<> BattleManager::RunAgain(Ptr<PopupBattleResult> page) {
  co_await RefreshTower();
  co_await RunWorld(DataWorld->Master, page);
}

Task<> BattleManager::RunNext(Ptr<PopupBattleResult> page) {
  co_await RefreshTower();
  if (page->IsNextButtonDisabled()) co_return App::Popup->ShowToastMessage("UI_NEXT_STAGE_BUTTON_ON_NOTICE");
  auto& current = *DataWorld->Master;
  auto next = NextRun::NextLevel(current);
  if (!next) {
    next = NextRun::NextGroup(current);
    if (GameDataManager::Instance().FirstClearWorldId == DataWorld->WorldId) {
      if (!IsWorld(E_WorldType::Gloomrift)) co_return;
      auto block = InputBlockController::BlockWithUsing();
      co_await App::Popup->ShowToastMessageAsync("UI_ALRAM_OPEN_GLOOMRIFT_FLOOR");
      _pageButtons.Clear();
      if (next) UserGameSaveData::Instance().gloomriftSelectWorldId = next->World;
      co_return LeaveBattle(_sceneParam->ReturnScene);
    }
  }
  if (!next) co_return App::Popup->ShowToastMessage("UI_NEXT_STAGE_BUTTON_ON_NOTICE");
  NextRun::Remember(*next, current);
  co_await RunWorld(next, page);
}

Task<> BattleManager::RunWorld(Row<WorldMaster> world, Ptr<PopupBattleResult> page) {
  auto answer = co_await NextRun::AskAsync(world, [page] {
    if (page) page->UpdateRestartInfo();
  });
  if (answer == NextRun::Answer::No) co_return;
  _pageButtons.Clear();
  _hasLeft = true;
  BattleAssetManager::Instance().Clear();
  StartBattleAsync(_sceneParam->ReturnScene, world->World, NextRun::TypeOf(*world),
                   App::MainMenu ? App::MainMenu->GetHeaderRecoveryModel() : nullptr,
                   answer == NextRun::Answer::Practice)
      .Forget();
}

}  // namespace Korvane
