/*
 * Plays one room from its opening to its clear. StartAsync greets the room, shows the banners and
 * sets stage, party and timers going; a clear then comes in through CompleteRoomAsync and an
 * expired time through TimeoutProcessAsync. BattleClearProcess leads from the won fight to the
 * open gate or the end of the map. Flags in _sceneParam (IsClearUnpaid, IsClearUncounted,
 * IsRoomFought) mark how far a clear has come, and LastProcessAsync uses them to finish one that
 * was broken off. The player may leave during a wait, which is why _hasLeft is tested after so
 * many of them.
 */
#include "api/battle/battle_use_cases.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/battle_log_manager.h"
#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "battle/hud/battle_ui.h"
#include "battle/input/hero_controller.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/pet_manager.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/overlap_attack_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/presenter/scene_presenter_base.h"
#include "common/sound/sound_extension.h"
#include "core/sound/character_voice_manager.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_event.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_world.h"
#include "master/config_masters.h"
#include "userdata/state/game_data_manager.h"

// A room from its opening to its clear.
namespace Korvane {

namespace {

// The task is dropped, so the room goes on while the voice is still speaking.
void Say(std::string group) { CharacterVoiceManager::Instance().PlayAsync(std::move(group)).Forget(); }

// The tutorial's story before or after a room; empty for none.
std::string ScriptOf(const DataStageRoomBase& room, std::string RoomMasterTutorial::* script) {
  // The pointer to member picks the field, so StartAsync and OfferRelics share this for the
  // scripts before and after. A master of another kind fails the cast and gives an empty string as
  // well.
  auto* tutorial = dynamic_cast<const RoomMasterTutorial*>(room.Master.get());
  return tutorial ? tutorial->*script : std::string();
}

}  // namespace

// Order matters here: the tutorial's story ends before any message, counter or enemy starts, and
// OnGameStart is published once stage and party are running, since the room timer begins with it.
Task<> BattleManager::StartAsync() {
  Life().Check();
  auto room = CurrentRoom();
  room->Enter();
  // The same test as at the end of InitializeAsync, which has shrunk the hero to nothing. If the
  // two differ, he stays unseen.
  if (room->IsStartRoom && DataMap->MapIndex >= 1) co_await ArriveByPortal();
  GreetRoom();
  // SetUpCamera has focused the camera at the last room's zoom under matching conditions; this
  // lets go of that focus, so the room's own size takes over.
  if (CameraSize != 0 && !room->IsStartRoom && _sceneParam->PreviousCameraSize != CameraSize)
    Camera->FocusOffWithBlendTime(0);
  co_await PlayBanners();
  auto* tutorial = Tutorial();
  auto script = ScriptOf(*room, &RoomMasterTutorial::EventScriptBefore);
  if (tutorial && !script.empty()) {
    co_await tutorial->InitializeAsync(script);
    if (_hasLeft || !UI) co_return;  // the player has skipped it
    UI->SetTutorialBlocker(false);
  }
  StartMessages();
  EventCollector->Start(*this);
  BattleLog->Start(*this);
  // Both belong to the run's parameter and not to this room, so they have to be stopped when the
  // battle's life ends. The lambda holds the pointers themselves and doesn't need this.
  Subscription::FromAction([counts = EventCollector, log = BattleLog] {
    counts->Stop();
    log->Stop();
  }).AddTo(Life());
  // Read before the stage starts, so that a clear which happens during the start can be told from
  // a room that was clear already.
  bool wasClear = IsRoomClear;
  Stage->Start();
  // In a tutorial room the party isn't started from here.
  if (room->RoomType != E_RoomType::Tutorial) co_await StartParty();
  OverlapAttackManager->Start();
  OnGameStart.Publish();
  IsInTransition = false;
  // Until this is set, the handler in ArmRoom for a fightless end room lets a completion pass.
  // Such a completion is made good by the IsComplete test below.
  IsGameStarted = true;
  EveryFrame()
      .Subscribe([this] {
        // Runs each frame; HoldFight itself ignores a state that hasn't changed.
        HoldFight(IsInterrupted() && IsBattleMode() && !IsGameOver);
        // For menus and choices, not while the room is played.
        bool isTaught = Tutorial() && Tutorial()->IsRunning();
        GameDataManager::Instance().EnableTouchEffect = !IsSteered() || IsGameOver || _hasLeft || isTaught;
      })
      .AddTo(Life());
  // Should the boss have fallen during his entrance, that clear ends the map by itself.
  bool isClearUnderWay = (IsRoomClear && !wasClear) || _sceneParam->IsRoomFought;
  // A fightless end room is clear from ArmRoom on, so wasClear is true and its completion ends the
  // map here. With a boss who fell during the start, wasClear is false and IsRoomClear true, and
  // BattleClearProcess does it. A room already fought is led on by LastProcessAsync.
  if (room->IsEndRoom && room->IsComplete && !isClearUnderWay) MapClearProcessAsync().Forget();
  if (_sceneParam->IsTakenUp) SettleBrokenOffRun();
}

// What was under way as the game was closed: relics were picked, or a hero was dying.
void BattleManager::SettleBrokenOffRun() {
  // The picked relics are taken out of the parameter before they are added, so a second call finds
  // none and can't grant them twice.
  for (int id : std::exchange(_sceneParam->Pick, {}).SkillIds) {
    auto skill = std::make_shared<DataHeroSkill>(HeroSkillMaster::First<&HeroSkillMaster::id>(id));
    PlayerManager->AddHeroSkill(skill, skill->SkillType != E_HeroSkillType::InstantHeal);
  }
  if (ControlHero()->IsDie()) ControlHero()->Status()->ForceCheckDeath();
}

// Brings back what InitializeAsync has hidden: the hero's scale, his pets and his bar. He appears
// after 0.1 and his bar 1.9 later, so the arrival holds up the start by 2 in all.
Task<> BattleManager::ArriveByPortal() {
  HeroPtr hero = ControlHero();
  BattleUtil::CreateEffectAsync("BG/vfx_bg_move_portal_02_end", hero->Position(), 3).Forget();
  SoundExtension::Play(E_Se::Portal_Room_Clear);
  co_await WaitInBattle(0.1f);
  hero->Host().SetLocalScale(1);
  PetManager->ShowPets();
  co_await WaitInBattle(1.9f);
  hero->ShowHpBar();
}

// Speaks one line at most. Start rooms and event rooms return before the enemies are looked at,
// and among enemies a shield goes before size.
void BattleManager::GreetRoom() {
  auto room = CurrentRoom();
  if (room->IsStartRoom) {
    // Integer division: of 10 maps the one with index 5 is half way, of 7 the one with index 3.
    // With a single map the half is 0, which the test against 0 keeps from counting.
    bool isHalfWay = IsWorld(E_WorldType::Gloomrift) && DataMap->MapIndex != 0 &&
                     DataMap->MapIndex == DataWorld->StageMapCount() / 2;
    return Say(isHalfWay ? "Enter_Stage_LaterHalf" : "Enter_NextStage");
  }
  if (auto* event = dynamic_cast<DataStageRoomEvent*>(room.get())) {
    if (event->EventMaster && event->EventMaster->SpecialType == EnumName(E_StageEventType::Pome))
      Say("Enter_Event_MonsterSpawn");
    return;
  }
  auto& enemies = EnemyManager->FieldEnemies();
  if (std::ranges::any_of(enemies, [](auto& enemy) { return enemy->DataEnemy()->ShieldHp > 0; }))
    Say("RoomEnter_Meet_Shieldmob");
  else if (std::ranges::any_of(enemies,
                               [](auto& enemy) { return enemy->IsMonsterType(E_MonsterType::LargeSize); }))
    Say("RoomEnter_Meet_Bigmob");
}

// The banner of the world comes first, then the boss's entrance, then the start sequence. Each is
// waited for, so they don't overlap; the info panel alone is shown without waiting.
Task<> BattleManager::PlayBanners() {
  auto room = CurrentRoom();
  if (IsBattleExperience() && room->IsStartRoom)
    co_await Life().Wait(UI->PlayBattleExperienceStartEffect(DataWorld->Master));
  else if (IsWorldClearMissionAvailable() && room->IsStartRoom)
    co_await Life().Wait(
        UI->PlayWorldClearMissionStartEffect(DataWorld->Master, _sceneParam->DataWorldClearMission, true));
  if (!IsWorld(E_WorldType::Storehouse) && !room->IsComplete && room->IsBattleRoom())
    co_await ProcessBossAppearSequence();

  auto fight = BattleRoom();
  auto* invasion = dynamic_cast<DataStageRoomInvasion*>(room.get());
  bool isCounted = (fight && fight->ShowStartCount) || (invasion && invasion->ShowStartCount);
  // The boss may still have made his entrance, but a tutorial and a room already fought get no
  // start sequence.
  if (IsTutorial() || _sceneParam->IsRoomFought) co_return;
  // The number tells the sequence what to show: 2 for a count with a clear condition, 1 for a
  // count alone, 3 for a condition without a count.
  if (isCounted)
    co_await Life().Wait(UI->ProcessStartSequenceAsync(IsClearConditionAvailable() ? 2 : 1));
  else if (IsClearConditionAvailable())
    co_await Life().Wait(UI->ProcessStartSequenceAsync(3));
  else if (IsWorld(E_WorldType::Durirude))
    UI->ShowDungeonInfoPanel();
}

// Presents the first boss found and returns, so a second one gets no entrance of his own.
Task<> BattleManager::ProcessBossAppearSequence() {
  for (auto& enemy : EnemyManager->FieldEnemies()) {
    if (!enemy || !enemy->IsBoss()) continue;
    enemy->LookAtDirect(ControlHero()->Position());
    SoundExtension::Play(E_Se::SE_Boss_Appear);
    co_await Life().Wait(UI->PlayBossRoomStartEffect(
        enemy->DataEnemy()->Name(), enemy->GetElementType(), DataWorld->IsLastMap(),
        IsClearConditionAvailable() && !IsTutorial(), enemy->Position().z));
    // InitializeAsync has hidden the common UI in a room with a boss; here it comes back.
    UI->ToggleCommonUI(true, 0.4f).Forget();
    co_return;
  }
}

// The room's messages come in turn, each ConditionValue seconds after the last.
void BattleManager::StartMessages() {
  auto& key = CurrentRoom()->Master->MessageGroupKey;
  if (key.empty()) return;
  auto rows = IngameMessageConfigMaster::Where<&IngameMessageConfigMaster::GroupKey>(key);
  if (rows.empty()) return;
  // The position in the list and the time passed live in the lambda. With the values 3 and 5 the
  // messages come at about 3 and 8 seconds. Being in _timeoutDispose, they end with the clear or
  // the timeout, and they stand still while PauseTimer holds.
  EveryFrame()
      .Subscribe([this, rows, next = size_t(0), passed = 0.0f](Unit) mutable {
        if (PauseTimer() || next >= rows.size()) return;
        passed += BattleTime::GetDeltaTime(E_Team::Player);
        if (passed < static_cast<float>(rows[next]->ConditionValue)) return;
        UI->ProcessBattleToastMessage(std::string(rows[next++]->MessageKey));
        passed = 0;
      })
      .AddTo(_timeoutDispose);
}

// The players are given the delay and the same delay is then waited for, so the pets don't start
// ahead of them. It is 0 outside battle rooms.
Task<> BattleManager::StartParty() {
  float delay = CurrentRoom()->IsBattleRoom() ? GlobalConfigMaster::GetFloat("BattleAttackStartDelay", 0) : 0;
  PlayerManager->Start(delay);
  co_await WaitInBattle(delay);
  PetManager->Start(*ControlHero(), 0);
}

// Hands out relic picks that are still owed and, for a room already fought, goes through the rest
// of its clear: death call, count, and the way on.
Task<> BattleManager::LastProcessAsync() {
  co_await Stage->LastProcessAsync();
  // The game may have been closed before the first of them was shown.
  if (_sceneParam->IsRoomFought) {
    // Replaces the count from TakeRunState by the number of level-up boards still to be chosen
    // from.
    _relicShopCount = static_cast<int>(GetSkillBoards(BattleSkillGetCauseType::SoulLevelUp).size());
    // Restored because CountRoom takes a count of 0 for a room without damage.
    PlayerManager->DamageCount = _sceneParam->RoomDamageCount;
  }
  if (BattleRoom() && _relicShopCount > 0) {
    co_await WaitInBattle(0.2f);
    co_await AwaitStandingHero();
    co_await Stage->ProcessLevelUpAsync(_relicShopCount, false, GetCurrentLevel());
    co_await WaitInBattle(0.6f);
  }
  if (!_sceneParam->IsRoomFought) co_return;
  co_await OfferDeathCall();
  if (_hasLeft) co_return;
  // The flag is still set if the soul was paid but the run broke off before CountRoom; otherwise
  // the room would be counted twice.
  if (_sceneParam->IsClearUncounted) CountRoom();
  co_await OpenWayAsync();
}

// ── Clocks ──

// Who has fallen is seen to by the defeat.
void BattleManager::HoldFight(bool isHeld) {
  // Nothing to do if the wish matches the state. Without this each frame would add another set of
  // keys.
  if (isHeld == !_heldKeys.empty()) return;
  for (int key : std::exchange(_heldKeys, {})) TimeScale->RemoveTimeScale(key);
  if (!isHeld) return;
  // One scale of 0 for each team. The keys are kept so that exactly these are removed later and
  // time scales set by others stay.
  for (auto team : EnumValues<E_Team>()) _heldKeys.push_back(TimeScale->SetTimeScale(team, 0));
}

// RoomTimer starts from 0, while _timer goes on through the run. An untimed room counts too, but
// has no title to update and no limit.
void BattleManager::StartRoomTimer(bool isTimed) {
  RoomTimer = 0;
  IsTimeOut = false;
  EveryFrame().Subscribe([this, isTimed](Unit) { StepRoomTimer(isTimed); }).AddTo(_timeoutDispose);
}

void BattleManager::StepRoomTimer(bool isTimed) {
  if (PauseTimer()) return;
  float delta = BattleTime::GetDeltaTime(E_Team::Player);
  _timer += delta;
  RoomTimer += delta;
  OnUpdateTimer.Publish(_timer);
  if (!isTimed) return;
  if (auto fight = BattleRoom()) UI->UpdateConditionTitle(*fight, *this);
  // With a limit of 60 and frames of 0.02, a RoomTimer of 60.01 gives 59.99 and passes; the next
  // frame gives 60.01 and the time is up. A limit of 0 means none.
  int limit = CurrentRoom()->Master->Timeout;
  // A frame after the time is up: the goal may have been reached in that one.
  if (limit > 0 && RoomTimer - delta >= static_cast<float>(limit)) TimeoutProcessAsync().Forget();
}

Task<> BattleManager::TimeoutProcessAsync() {
  // Comes first, or StepRoomTimer would call this again in the next frame.
  _timeoutDispose.Clear();
  auto fight = BattleRoom();
  bool isSurvived = fight && fight->ClearConditionType == E_BattleClearConditionType::Survive;
  if (!isSurvived) co_await Life().NextFrame();  // the goal may have been reached in this one
  if (IsRoomClear) co_return;
  IsTimeOut = true;
  // In a survival room the end of the time is no defeat, so IsTimeOut is all that is set. If the
  // game is over already, that defeat is under way.
  if (isSurvived || IsGameOver) co_return;
  Controller->Stop();
  ControlHero()->Stop();
  ControlHero()->ActiveAI(false);
  IsGameOver = _pauseTimers = true;
  co_await WaitInBattle(1);
  co_await GameOverAsync();
}

// Who goes on has the room's whole time again.
void BattleManager::ResumeAfterTimeout() {
  // Undoes the Stop in TimeoutProcessAsync. The old timer was cleared there, so starting a new one
  // doesn't leave two running.
  Controller->Start();
  StartRoomTimer(true);
}

// ── The clear ──

Task<> BattleManager::CompleteRoomAsync() {
  if (_gaveUp) co_return;
  // Set before anything is waited for, so a run broken off from here on shows that its soul is
  // still owed.
  _sceneParam->IsClearUnpaid = true;
  bool canTag = PlayerManager->IsAutoTagAvailable();
  // A fallen hero doesn't hold up the clear if his partner can step in by himself.
  if (IsGameOver || PlayerManager->IsAllDie() || (ControlHero()->IsDie() && !canTag))
    _reserveStageComplete = true;  // whoever is revived clears it
  else
    co_await BattleClearProcess();
}

// The steps follow what can be resumed: the report to the server, the soul, the change from unpaid
// to uncounted, then relics, death call, count and the way on. Moving one across a flag changes
// what a broken-off run gets.
Task<> BattleManager::BattleClearProcess() {
  LogTrace("BattleClearProcess Start");
  // Set before the first wait, because TimeoutProcessAsync looks at it after its extra frame and
  // then lets the clear win.
  IsRoomClear = true;
  _timeoutDispose.Clear();
  co_await Life().Until([this] { return !IsPlayingTagSkillAnimation; });
  if (_hasLeft) co_return;
  auto fight = BattleRoom();
  // The timer that kept the title current has just been stopped, so it is brought up to date once
  // more.
  if (fight && (fight->Master->Timeout > 0 || fight->Master->TargetCount > 0))
    UI->UpdateConditionTitle(*fight, *this);
  _resultSoul = EarnedSoul();
  StopGimmicks();

  // Points come from the server's reply or, offline, from ScoreRoom. Taking the old value before
  // both gives the whole gain for ShowDurirudeGetPointAsync.
  int pointBefore = _point;
  if (!IsOfflineMode()) co_await ReportRoomAsync();
  DataWorld->StagePenaltyProcessByRoomClear();

  bool isLastRoom = DataWorld->IsLastMap() && CurrentRoom()->IsEndRoom;
  bool paysSoul = fight && IsSoulAvailable();
  bool isLevelViewShown = !isLastRoom && paysSoul && fight->Soul() > 0;
  if (isLastRoom) MissileManager->ClearFieldMissile();
  if (isLevelViewShown) co_await UI->ShowLevelUpViewAsync();
  co_await CollectDrops();
  if (_hasLeft) co_return;
  int levelUpCount = paysSoul && !_hasResult ? CreditSoul() : 0;  // a defeat meanwhile has paid
  // Nothing is waited for between crediting the soul and these two flags, so no wait can be broken
  // off with the soul paid but still marked as owed.
  _sceneParam->IsClearUnpaid = false;
  _sceneParam->IsClearUncounted = true;
  OnBattleClear.Publish();
  if (paysSoul) UI->ShowExpProgress(GetCurrentExpRate(_soul), levelUpCount);
  ScoreRoom();
  if (IsWorld(E_WorldType::Durirude)) {
    co_await UI->ShowDurirudeGetPointAsync(_point - pointBefore);
    LogTrace("Battle Clear Time : {} Battle Point : {}", EventCollector->BattleClearTime(), _point);
  }
  co_await OfferRelics(isLevelViewShown, levelUpCount);
  co_await OfferDeathCall();
  if (_hasLeft) co_return;
  CountRoom();
  co_await OpenWayAsync();
}

void BattleManager::StopGimmicks() {
  for (auto& gimmick : EnemyManager->GimmickEnemies()) {
    if (!gimmick) continue;
    gimmick->PauseLogic();
    gimmick->TreeOwner()->StopBehaviour();  // or the warnings of its attack would stay
  }
}

// What the room pays by itself.
int BattleManager::EarnedSoul() const {
  // An invasion with a boss soul of 500 gives 500; with 0 it gives all of _soul. Rooms without a
  // fight give 0.
  if (auto* invasion = dynamic_cast<DataStageRoomInvasion*>(CurrentRoom().get()))
    return invasion->GetBossSoul() != 0 ? invasion->GetBossSoul() : _soul;
  auto fight = BattleRoom();
  return fight ? fight->Soul() : 0;
}

// Relics do, among them those that this room has brought.
void BattleManager::CountRoom() {
  // Reset before the events go out, so the room is counted once. A room without a fight takes the
  // branch of OnDamageClear, whatever the damage count.
  _sceneParam->IsClearUncounted = false;
  if (CurrentRoom()->IsBattleRoom() && PlayerManager->DamageCount == 0) {
    Say("No_Damage_Clear");
    OnNoDamageClear.Publish();
  } else {
    OnDamageClear.Publish();
  }
}

// The hero may fall after the last enemy. Then relics and the next map wait until he has been revived or his
// partner has stepped in, for good where neither comes. Nor does anything come above a pause.
Task<> BattleManager::AwaitStandingHero() {
  // A run that is won no longer waits for a standing hero, but still for the end of a pause.
  return Life().Until([this] {
    bool isStanding = !IsGameOver && !IsPlayingTagSkillAnimation && ControlHero() && !ControlHero()->IsDie();
    return !_isPaused && (IsRunWon() || isStanding);
  });
}

Task<> BattleManager::OfferDeathCall() {
  if (!IsDeathCallOffered() || _hasLeft) co_return;
  co_await AwaitStandingHero();
  co_await Stage->ProcessDeathCallAsync();
}

// To the next room or the next map.
Task<> BattleManager::OpenWayAsync() {
  // The gate opens under the same name by which ArmRoom or InitializeAsync has shut it.
  if (CurrentRoom()->IsEndRoom)
    co_await MapClearProcessAsync();
  else
    Stage->BackgroundManager->GateOpen("BattleManager");
  if (!Life().IsOver()) StopCounting();
}

// The room is won, so the player keeps the stick meanwhile. Only who has paused must wait, or he could leave before
// the server knows.
Task<> BattleManager::ReportRoomAsync() {
  // The report is made once, with the lambda, so a repeated call sends the same one. Whether the
  // game is paused is read anew at each call.
  auto reply = co_await RunCalls::InsistAsync(
      [this, report = GetReport()] { return Api::Battle::End::UseCase::ConnectAsync(report, !_isPaused); });
  SelectableSkillBoards = reply->SkillBoards;
  // The reply holds the new total, so the gain is the difference: from 250 to 290 adds 40.
  int before = _point;
  SetPoint(reply->Point);
  EventCollector->GainPoint += _point - before;
}

// What lies about flies to the player. A soul that comes shows first what the room pays.
Task<> BattleManager::CollectDrops() {
  // An invasion credits each soul as it is picked up, in ArmInvasion, and has nothing to wait for
  // here.
  if (IsInvasion() || !FieldDrop->IsExistFieldDrop()) co_return;
  // Must be asked before the drops start to move.
  bool hasSoul = FieldDrop->GetClosestFieldDrop(ControlHero()->Position(), E_FieldDropType::Soul) != nullptr;
  FieldDrop->MoveToPlayerWithDelay();
  if (!BattleRoom() || !IsSoulAvailable() || !hasSoul) co_return;
  // Shared, since the subscription belongs to the UI and may outlast this coroutine.
  auto came = std::make_shared<bool>(false);
  FieldDrop->OnGetSoul.AsStream().First().Subscribe([came](auto&) { *came = true; }).AddTo(*UI);
  // Also ends when no drop is left, so a soul that never reports its arrival can't block the
  // clear.
  co_await Life().Until([this, came] { return *came || !FieldDrop->IsExistFieldDrop(); });
}

// Returns how many levels the room's soul gains.
int BattleManager::CreditSoul() {
  // The soul is added first because GetLevelUpCount takes the total after the gain and the gain
  // itself. Online the boards from the server decide instead.
  int soul = GetModifiedStageSoul();
  AddSoul(soul);
  if (soul <= 0) return 0;
  return IsOfflineMode() ? GetLevelUpCount(_soul, soul)
                         : static_cast<int>(GetSkillBoards(BattleSkillGetCauseType::SoulLevelUp).size());
}

void BattleManager::ScoreRoom() {
  auto fight = BattleRoom();
  if (!fight) return;
  auto score = fight->GetBattlePoint(EventCollector->BattleClearTime(), EventCollector->PlayerRoomDamageCount,
                                     DataWorld->CurrentMap->PerHitPenaltyPoint());
  // Of 100 possible points with 70 reached, 30 go to the penalty.
  EventCollector->HitPenaltyPoint += score.MaxPoints - score.Points;
  // Online the total has come with the reply in ReportRoomAsync; adding the points here would
  // count them twice.
  if (!IsOfflineMode()) return;
  SetPoint(_point + score.Points);
  EventCollector->GainPoint += score.Points;
}

// A forced relic choice goes before level-ups and replaces them. The tutorial's script plays just
// before the level-up choice, or by itself at the end when no level view was shown.
Task<> BattleManager::OfferRelics(bool isLevelViewShown, int levelUpCount) {
  auto fight = BattleRoom();
  auto* tutorial = Tutorial();
  auto script = tutorial ? ScriptOf(*CurrentRoom(), &RoomMasterTutorial::EventScriptAfter) : std::string();
  if (isLevelViewShown) {
    co_await UI->HideLevelUpViewAsync();
    LogTrace("Soul : {}, BaseSoul : {}, ModifiedStageSoul : {}, CurrentLevel : {}, MaxLevel : {}", _soul,
             BaseSoul, GetModifiedStageSoul(), GetCurrentLevel(), GetMaxLevel());
  }
  if (fight && fight->ForceShowRelicSelect) {
    co_await WaitInBattle(0.2f);
    co_await AwaitStandingHero();
    _relicShopCount = 1;
    co_await Stage->ProcessForceSkillGetAsync(1, false, GetCurrentLevel(), fight->IsBossRoom());
    co_await WaitInBattle(0.6f);
  } else if (isLevelViewShown && levelUpCount > 0) {
    co_await WaitInBattle(0.2f);
    co_await AwaitStandingHero();
    if (!script.empty()) co_await tutorial->InitializeAsync(script);
    if (_hasLeft) co_return;  // the player has skipped it
    _relicShopCount = levelUpCount;
    co_await Stage->ProcessLevelUpAsync(levelUpCount, IsDeathCallOffered(), GetCurrentLevel());
    co_await WaitInBattle(0.6f);
  }
  // Once the level view has been shown, the script has either been played above or is left out.
  if (script.empty() || isLevelViewShown) co_return;
  UI->SetTutorialBlocker(true);
  co_await tutorial->InitializeAsync(script);
  UI->SetTutorialBlocker(false);
}

}  // namespace Korvane
