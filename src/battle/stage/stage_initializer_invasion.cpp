/*
 * Runs one long fight as a row of steps: battles, bosses and choices of skills. StartAsync listens
 * for level-ups, the timer and enemy deaths, waits for the preload and plays one step after
 * another; a step with enemies lasts until CheckBattleClearCondition holds. Level-ups break in
 * from outside this row, so _openChoices keeps time frozen and the step open, and _isShopOpen lets
 * a further level-up join the shop on screen. What is chosen goes into both the invasion skills
 * and the hero skills of the player manager.
 */
#include "battle/stage/stage_initializer_invasion.h"

#include <cmath>
#include <deque>

#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/stage_info_views.h"
#include "battle/party/player_manager.h"
#include "battle/popups/relic_popups.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/localization/localize.h"
#include "common/sound/sound_extension.h"

namespace Korvane {

namespace {

// Groups of skills that are weapons, and not for the soul.
constexpr int Weapons = 1, WeaponsOrHealing = 2;
// The border used when a chosen skill is recorded: group 109 still counts as a weapon, group 110
// as healing.
constexpr int FirstHealingGroup = 110;

// What is left of the room's time, or what has passed where it has no limit.
void ShowTime() {
  auto battle = BattleManager::Instance();
  int limit = battle->DataMap->CurrentRoom->Master->Timeout;
  // With a limit of 300 and 292.5 seconds gone this gives 7.5, which is under 10 and sets off the
  // animation. With a limit of 0 the time counts up and the animation stays off.
  float seconds = limit > 0 ? static_cast<float>(limit) - battle->RoomTimer : battle->Timer();
  battle->UI->UpdateInvasionTimer(ClockText(seconds));
  if (limit > 0 && seconds < 10) battle->UI->TriggerTimeLimitAnimation();
}

// A missing hero isn't hurt. The border is strict: 79% of the hit points is hurt, 80% is not.
bool IsHurt(const GoCharacterHero* hero) { return hero && hero->Status()->GetHpInfo().Rate < 0.8f; }

}  // namespace

Shared<DataStageRoomInvasion> StageInitializerInvasion::Room() const {
  return std::dynamic_pointer_cast<DataStageRoomInvasion>(_dataRoom);
}

Task<> StageInitializerInvasion::CreateAsync(Penalties) {
  if (_dataRoom->IsOpened) {
    IsComplete = true;
    co_return;
  }
  LogInfo("[StageBattleMaster] id : {}", _dataRoom->RoomId());
  // Loads the waves of the whole room up front; StartAsync plays no step before the flag below is
  // set.
  co_await _enemyManager->PreloadAsync(Room()->Waves());
  _isWavePreloadDone = true;
}

Task<> StageInitializerInvasion::StartAsync() {
  auto battle = BattleManager::Instance();
  auto room = Room();
  // Local, because the handlers belong to this one fight.
  Subscriptions steps;
  battle->OnLevelUp
      .Subscribe([this](int levels) {
        // The skill group is that of the step being played when the level is gained. The choice
        // isn't awaited, so the handler returns at once.
        ProcessLevelUpAsync(Room()->CurrentStep()->Master.SkillGroupId, levels).Forget();
      })
      .AddTo(steps);
  battle->OnUpdateTimer.Subscribe([] { ShowTime(); }).AddTo(steps);
  _enemyManager->OnEnemyDieBefore
      .Subscribe([this] {
        auto& step = *Room()->CurrentStep();
        ++step.CurrentEnemyKillCount;
        UpdateDescription(step);
      })
      .AddTo(steps);
  ShowTime();
  co_await Until([this] { return _isWavePreloadDone || IsLeft(); });
  while (!IsLeft()) {
    auto step = room->GetNextStep();
    if (!step) break;
    co_await PlayStep(step);
  }
  if (IsLeft()) co_return;
  StopWaveProcess();
  // Ends the handlers before the room is complete, so that no later level-up opens a choice
  // through them.
  steps.Clear();
  LogTrace("StageInitializerInvasion Battle Complete");
  CompleteRoom();
  SoundExtension::Play(E_Se::Portal_Room_Clear);
}

void StageInitializerInvasion::UpdateDescription(const DataInvasionStep& step) const {
  auto& ui = *BattleManager::Instance()->UI;
  if (step.IsBossStep()) ui.UpdateInvasionStepDescription("BOSS");
  if (step.Master.StepType != E_StepType::Battle) return;
  ui.UpdateInvasionStepDescription(
      Localize::Get("UI_INVASION_WAVEBATTLE_NOTICE",
                    {Room()->WaveStepCount(), step.CurrentEnemyKillCount, step.TotalEnemyCount}));
}

Task<> StageInitializerInvasion::PlayStep(Shared<DataInvasionStep> step) {
  if (step->Master.StepType == E_StepType::Relic) {
    // A choice that fails is only reported, and the next step follows.
    co_await Tolerate(ProcessLevelUpAsync(step->Master.SkillGroupId, 1), "relic choice");
    co_return;
  }
  if (step->Master.StepType != E_StepType::Battle && !step->IsBossStep()) co_return;
  auto& ui = *BattleManager::Instance()->UI;
  UpdateDescription(*step);
  if (!step->IsBossStep())
    co_await ui.ShowWaveInfoAsync(Room()->WaveStepCount(), step->TotalEnemyCount);
  else if (auto boss = step->GetBossData())
    co_await ui.ShowWaveBossInfoAsync(boss->Name(), boss->ElementType, Room()->IsLastStep());

  // Copied, so that the step keeps its own list while this one is used up.
  std::deque waves(step->Waves.begin(), step->Waves.end());
  while (!waves.empty() && !IsLeft()) {
    auto wave = waves.front();
    co_await WaveProcessAsync(wave, std::nullopt, false);
    if (wave->IsDone) waves.pop_front();
    // One that sends nobody must not hold the frame up.
    co_await NextFrame();
  }
  // A level-up from the last kill holds the step here until its choice is closed.
  co_await Until([this] { return IsLeft() || CheckBattleClearCondition(); });
}

// Not while a skill is chosen: time stands still then, also for the run's result.
bool StageInitializerInvasion::CheckBattleClearCondition() {
  auto manager = _manager.lock();
  // An empty field isn't enough: the current wave may have batches left, which IsDone tells, or a
  // batch may be spawning at this moment. PlayStep asks only after its queue has run out, so
  // earlier waves are done by then.
  return _openChoices == 0 && !_enemyManager->IsExistEnemy() &&
         Room()->CurrentStep()->CurrentWave()->IsDone && !manager->BackgroundManager->ExistTargetGimmicks() &&
         !IsSpawning();
}

// ── Choices ──

Task<> StageInitializerInvasion::ProcessLevelUpAsync(int skillGroupId, int levelUpCount) {
  if (GaveUp()) co_return;
  co_await BattleManager::Instance()->AwaitStandingHero();
  // Asked after the wait, during which the room may have been left or completed. Freezing time
  // comes only after this.
  if (IsLeft() || IsComplete) co_return;
  const std::string key = "StageInitializerInvasion";
  auto timeScale = BattleManager::Instance()->TimeScale;
  timeScale->SetGlobalTimeScale(key, 0);
  // Choices can overlap. With two open the count is 2; closing one leaves 1 and time stays frozen,
  // and only the step to 0 restores it. The scope below counts down on each way out, also after an
  // exception.
  ++_openChoices;
  ScopedSubscription goOn(Subscription::FromAction([=, this] {
    if (--_openChoices == 0) timeScale->RestoreGlobalTimeScale(key);
  }));
  if (skillGroupId == Weapons || skillGroupId == WeaponsOrHealing)
    co_await ChooseWeapon(skillGroupId);
  else
    co_await ChooseSouls(skillGroupId, levelUpCount);
}

Task<> StageInitializerInvasion::ChooseWeapon(int skillGroupId) {
  auto room = Room();
  auto& players = *BattleManager::Instance()->PlayerManager;
  auto& step = room->CurrentStep()->Master;
  // After the first step, a relic step offers healing as well if either hero is hurt: group 1
  // becomes 2 with one hero at 70%. Choices during a battle step keep the group they were given.
  if (step.StepType == E_StepType::Relic && step.Step != 1 &&
      (IsHurt(players.ControlHero()) || IsHurt(players.SubHero())))
    skillGroupId = WeaponsOrHealing;
  Relics skills;
  int count = SelectSkillConditionMaster::Get(skillGroupId)->Count;
  for (auto& pick : DataRelicProbMain::PickWeaponSkill(players.InvasionSkills(), count, skillGroupId,
                                                       players.WeaponTypes())) {
    if (auto master = HeroSkillMaster::First<&HeroSkillMaster::HeroSkillId>(pick.HeroSkillId))
      skills.push_back(std::make_shared<DataHeroSkill>(master));
    else
      LogError("Not Found SkillMaster {}", pick.HeroSkillId);
  }
  // Picks without a master row were logged and dropped above. If none is left there is nothing to
  // show, and the fight goes on.
  if (skills.empty()) co_return;
  auto popup = co_await CreatePopupAsync<IPopupRelicInvasion>(false);
  auto removal = popup_opening::RemoveAtEnd(dynamic_cast<PopupBase*>(popup.Get()));
  co_await popup->InitializeAsync(skills);
  auto skill = (co_await popup->ShowAsync()).HeroSkill;
  if (!skill || IsLeft()) co_return;
  // Looked up before anything is added, so a skill without a row enters neither list.
  auto row = InvasionSkillMaster::First<&InvasionSkillMaster::HeroSkillId>(skill->Master->HeroSkillId);
  if (!row) co_return;
  players.AddInvasionSkill({.Group = row->Group,
                            .Level = row->Lv,
                            .HeroSkillId = row->HeroSkillId,
                            .Master = row,
                            .Type = row->Group < FirstHealingGroup ? E_InvasionSkillType::Weapon
                                                                   : E_InvasionSkillType::HPRecovery});
  players.AddHeroSkill(skill, true);
  BattleManager::Instance()->UI->GetSkillInfoView()->Add(skill);
}

Task<> StageInitializerInvasion::ChooseSouls(int skillGroupId, int levelUpCount) {
  // One shop at a time: a level-up while it is open only raises the count. If it was opened for 1
  // and 2 more levels come, it shows 3 choices, all from the group it was opened with.
  if (_isShopOpen) {
    _relicCount += levelUpCount;
    co_return;
  }
  _isShopOpen = true;
  ScopedSubscription close(Subscription::FromAction([this] { _isShopOpen = false; }));
  _relicCount = levelUpCount;
  // The limit has to be read anew on each round, since it can grow while a popup is shown.
  for (int i = 0; i < _relicCount; ++i) {
    auto popup = co_await CreatePopupAsync<IPopupRelicShopInvasion>();
    auto removal = popup_opening::RemoveAtEnd(dynamic_cast<PopupBase*>(popup.Get()));
    co_await popup->InitializeAsync(Room(), skillGroupId);
    auto items = co_await popup->ShowAsync();
    if (IsLeft()) co_return;
    for (auto& item : items) {
      Take(item);
      BattleManager::Instance()->UI->GetSkillInfoView()->Add(item.HeroSkill);
    }
  }
}

void StageInitializerInvasion::Take(const DataRelicShopInvasionItem& item) {
  auto& players = *BattleManager::Instance()->PlayerManager;
  auto& row = *item.InvasionSkill.Master;
  // Only a row marked this way drives out the held skill of its group. With other rows the new
  // skill is added beside it.
  if (row.GroupOverlapType == "Overwrite") {
    auto& owned = players.InvasionSkills();
    auto old = std::ranges::find(owned, item.InvasionSkill.Group, &InvasionSkillData::Group);
    if (old != owned.end()) {
      auto& skills = players.SelectSkills();
      auto held = std::ranges::find_if(
          skills, [&](auto& skill) { return skill->Master->HeroSkillId == old->HeroSkillId; });
      if (held != skills.end()) {
        // Held by its own pointer, because the removals below may change the list the iterator
        // points into.
        auto skill = *held;
        // Starts at 1 because the skill itself is one of the Count: 3 means two extras and the
        // skill. This must mirror the adding at the end, or extras of the old level would stay
        // behind.
        for (int i = 1; i < old->Master->Count; ++i) players.RemoveExtraHeroSkill(skill);
        players.RemoveHeroSkill(skill);
      }
    }
  }
  players.AddInvasionSkill(item.InvasionSkill);
  players.AddHeroSkill(item.HeroSkill, true);
  for (int i = 1; i < row.Count; ++i) players.AddExtraHeroSkill(item.HeroSkill);
}

}  // namespace Korvane
