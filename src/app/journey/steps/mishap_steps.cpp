/*
 * Brings about moments of a battle that seldom come by chance, such as a hero falling together
 * with the last enemy or a swap of heroes at a door. The steps wait for the fight to begin or let
 * a BattlePlayer play up to the right moment, then change the battle's state, call its methods or
 * publish its events directly. Some check the result themselves, and others only cause the mishap
 * and end.
 */
#include "app/journey/steps/battle_player.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/scene_param.h"
#include "battle/gimmicks/go_door.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_world.h"

// What a battle comes to too seldom for a journey to wait for it.
namespace Korvane {
namespace {

// Doesn't check for null, so a battle must exist. Conditions that may be asked outside a battle
// use BattleManager::Instance() and test it.
BattleManager& Battle() { return *BattleManager::Instance(); }

Task<> RunOutOfTime(Step step) {
  co_await step.WaitFor(&HasFightBegun);
  int limit = Battle().DataMap->CurrentRoom->Master->Timeout;
  if (limit <= 0) step.Fail("the room has no time limit");
  // With a Timeout of 90 the timer jumps straight to 90, and the battle does the rest.
  Battle().RoomTimer = static_cast<float>(limit);
}

// As a missile does that makes the heroes change places, in every frame of the first change.
Task<> ForceTags(Step step) {
  co_await step.WaitFor(&HasFightBegun);
  // Taken before the swap, since afterwards the other hero is the partner.
  auto* partner = Battle().PlayerManager->SubHero();
  auto swap = Battle().SwapCharacterAsync(false);
  // While the animation plays, each check asks for one more swap. Those are forgotten, and only
  // the first is awaited below.
  co_await step.WaitFor([] {
    if (!Battle().IsPlayingTagSkillAnimation) return true;
    Battle().SwapCharacterAsync(false).Forget();
    return false;
  });
  co_await swap;
  // If a further swap had gone through, the first hero would be back in control.
  if (Battle().PlayerManager->ControlHero() != partner) step.Fail("the heroes didn't change places once");
  if (BattleTime::GetTimeScale(E_Team::Enemy) != 1) step.Fail("the enemies stay slow");
}

bool IsAtOpenDoor() {
  constexpr float near = 3;
  // HasFightBegun goes first, because the distance needs a battle with a hero in it.
  return HasFightBegun() && std::ranges::any_of(Object::FindAll<GoDoor>(), [](auto* door) {
           return door->IsOpen() && glm::distance(door->Host().Position(),
                                                  Battle().PlayerManager->ControlHero()->Position()) < near;
         });
}

// The partner goes through the door while he is still shielded.
Task<> TagAtDoor(Step step) {
  co_await BattlePlayer(step).PlayUntilAsync(&IsAtOpenDoor);
  Battle().SwapCharacterAsync(false).Forget();
}

Task<> TryBlindDoor(Step step) {
  co_await step.WaitFor(&HasFightBegun);
  // Acts as if the hero had gone out to the left, so it needs a room without a way there. The
  // result is read at once, with no frame between.
  Battle().Stage->OnEnterExit.Publish(E_Direction4::Left);
  if (Battle().IsInTransition) step.Fail("the door leads somewhere");
}

void MasterSoulSkills(const Step&) {
  constexpr int firstSoulGroup = 201, topLevel = 4;
  // Only the top level of a group is added: a row of group 205 with level 4 is taken, one with
  // level 3 isn't.
  for (auto& row : InvasionSkillMaster::GetList())
    if (row->Group >= firstSoulGroup && row->Lv == topLevel)
      Battle().PlayerManager->AddInvasionSkill(
          {row->Group, row->Lv, row->HeroSkillId, row, E_InvasionSkillType::LevelUp});
}

Task<> ReturnToTower(Step step) {
  co_await step.WaitFor(&HasFightBegun);
  Battle().SceneParam()->ReturnScene = E_Scene::ScTowerSelect;
}

GoCharacterEnemy* EnteringBoss() {
  auto battle = BattleManager::Instance();
  // Once the game has started the entrance is over, and the boss no longer counts as entering.
  if (!battle || !battle->EnemyManager || battle->IsGameStarted) return nullptr;
  for (auto& enemy : battle->EnemyManager->FieldEnemies())
    if (enemy && enemy->IsBoss()) return enemy.Get();
  return nullptr;
}

Task<> WatchEntrance(Step step) {
  co_await BattlePlayer(step).PlayUntilAsync([] { return EnteringBoss() != nullptr; });
  LifePtr<GoCharacterEnemy> boss = EnteringBoss();
  co_await step.WaitFor([] { return Battle().IsGameStarted; });
  // Any loss of health brings the rate below 1, and a boss who is already gone counts as struck
  // too.
  if (!boss || boss->Status()->GetHpInfo().Rate < 1) step.Fail("the boss was struck during his entrance");
}

// From before its boss has come.
bool IsInLastRoom() {
  auto battle = BattleManager::Instance();
  // A transition means leaving only while the game is started. During the way into a room
  // IsGameStarted is still false, so the last room counts already then.
  bool isLeaving = battle && battle->IsGameStarted && battle->IsInTransition;
  return battle && battle->WorldRoot && !isLeaving && battle->DataWorld->IsLastMap() &&
         battle->DataMap->CurrentRoom->IsEndRoom;
}

bool IsLast(const GoCharacterEnemy& enemy) {
  auto* invasion = dynamic_cast<DataStageRoomInvasion*>(Battle().DataMap->CurrentRoom.get());
  // In an invasion it is whoever dies in the last step and leaves the field empty. Elsewhere it is
  // the boss, even if others still stand.
  return invasion ? invasion->IsLastStep() && Battle().EnemyManager->FieldEnemyCount() == 0 : enemy.IsBoss();
}

void KillHeroInPlay() {
  auto& status = *Battle().PlayerManager->ControlHero()->StatusHero;
  // The full MaxHp is dealt, whatever health the hero has left.
  status.Damaged(status.MaxHp());
}

// Subscribes as soon as the last room is reached, before its last enemy can die. The deed runs
// inside the event, so it falls into the same moment as the death.
Task<> DoWithLastEnemy(Step step, void (*deed)()) {
  co_await BattlePlayer(step).PlayUntilAsync(&IsInLastRoom);
  auto hasFallen = std::make_shared<bool>(false);
  ScopedSubscription death =
      Battle().EnemyManager->OnEnemyDieBefore.Subscribe([=](const Ptr<GoCharacterEnemy>& enemy) {
        // The exchange lets the deed happen once, even if the event comes again for another enemy
        // that passes the test.
        if (IsLast(*enemy) && !std::exchange(*hasFallen, true)) deed();
      });
  co_await BattlePlayer(step).PlayUntilAsync([hasFallen] { return *hasFallen; });
}

Task<> FallWithLastEnemy(Step step) { return DoWithLastEnemy(step, &KillHeroInPlay); }
Task<> PauseWithLastEnemy(Step step) {
  return DoWithLastEnemy(step, [] { Battle().CloseSceneBackKey(); });
}

Task<> LevelUpWithLastEnemy(Step step) {
  return DoWithLastEnemy(step, [] { Battle().OnLevelUp.Publish(1); });
}

Task<> FallAfterClear(Step step) {
  co_await BattlePlayer(step).PlayUntilAsync(&IsInLastRoom);
  bool isCleared = false;
  ScopedSubscription clear = Battle().Stage->OnStageComplete().Subscribe([&](auto) { isCleared = true; });
  BattlePlayer player(step);
  // The fight runs alongside, so that the delay counts from the clear itself and not from when the
  // player stops. It is awaited at the end because it still refers to isCleared and player.
  auto fight = player.PlayUntilAsync([&] { return isCleared; });
  co_await step.WaitFor([&] { return isCleared; });
  co_await Delay(step.Number(1), Clock::Unscaled);
  KillHeroInPlay();
  co_await fight;
}

Task<> FallBesidePortal(Step step) {
  co_await BattlePlayer(step).PlayUntilAsync([] {
    auto battle = BattleManager::Instance();
    // The world has already gone on to another map while the battle still plays the old one. The
    // hero falls in this gap, before a transition begins.
    return battle && battle->WorldRoot && battle->IsGameStarted && !battle->IsInTransition &&
           battle->DataMap != battle->DataWorld->CurrentMap;
  });
  KillHeroInPlay();
}

[[maybe_unused]] const bool mishapSteps = AddSteps({
    {"run out of time", &RunOutOfTime, 30},
    {"force tags", &ForceTags, 30},
    {"tag at the door", &TagAtDoor, 300},
    {"try a blind door", &TryBlindDoor, 30},
    {"master soul skills", AtOnce(&MasterSoulSkills)},
    {"return to the tower", &ReturnToTower, 30},
    {"watch boss enter", &WatchEntrance, 300},
    {"fall with the last enemy", &FallWithLastEnemy, 900},
    {"pause with the last enemy", &PauseWithLastEnemy, 900},
    {"level up with the last enemy", &LevelUpWithLastEnemy, 900},
    {"fall NUMBER after the last enemy", &FallAfterClear, 900},
    {"fall beside a portal", &FallBesidePortal, 900},
});

}  // namespace
}  // namespace Korvane
