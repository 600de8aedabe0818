/*
 * Plays battles with taps and a stick until a step's condition holds. PlayUntilAsync is the loop:
 * in a round it tests the condition and the time, notes the outcome, checks for progress and lets
 * ActAsync do one thing. ActAsync asks Errand where the hero should go and walks him there, or
 * else turns to lessons, popups, the auto battle button, tags and the battle's views. Outcome,
 * progress and waiting times live in the BattlePlayer, so one object should play a whole stretch;
 * its destructor puts auto battle back as it was.
 */
#include "app/journey/steps/battle_player.h"

#include "app/journey/screen_reader.h"
#include "app/journey/steps/eye_steps.h"
#include "app/journey/steps/home.h"
#include "app/journey/steps/lessons.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/characters/shield_hp.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/gimmicks/go_gimmick_pads.h"
#include "battle/gimmicks/go_goal.h"
#include "battle/gimmicks/go_pomeranian.h"
#include "battle/gimmicks/go_portal.h"
#include "battle/hud/battle_select_room_view.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/hud/start_banners.h"
#include "battle/party/player_manager.h"
#include "battle/popups/next_run.h"
#include "battle/popups/popup_battle_result.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_world.h"
#include "engine/core/loop.h"
#include "engine/navigation/navigation_grid.h"
#include "master/hero_masters.h"
#include "scenes/battle/battle_start_use_case.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

// Well above the 3 and 20 seconds after which NextStepInFight and WalkToAsync try something else,
// so that these get their chance before the step fails.
constexpr double stallSeconds = 90;
constexpr float strikingReach = 2.4f;

template <class T>
T* FirstShown() {
  auto all = Object::FindAll<T>();
  return all.empty() ? nullptr : all.front();
}

// A room that is no battle room yields null from the cast, and so has none of the goals.
bool IsGoal(std::initializer_list<E_BattleClearConditionType> goals) {
  auto* room = dynamic_cast<DataStageRoomBattle*>(BattleManager::Instance()->DataMap->CurrentRoom.get());
  return room && std::ranges::find(goals, room->ClearConditionType) != goals.end();
}

bool AsksForCharges() {
  using enum E_BattleClearConditionType;
  return IsGoal({ChargeAttackCount, ChargeAttackHitCount, ChargeAttackKillCount});
}

bool AsksForTags() {
  using enum E_BattleClearConditionType;
  return IsGoal({TagCount, TagAttackKillCount});
}

bool AsksForTagKills() { return IsGoal({E_BattleClearConditionType::TagAttackKillCount}); }

bool IsTagReady() {
  auto battle = BattleManager::Instance();
  auto* partner = battle->PlayerManager->SubHero();
  return partner && !partner->IsDie() && partner->StatusHero->IsTagSkillReady() &&
         battle->EnemyManager->IsExistEnemy();
}

std::optional<glm::vec3> NextFootprint() {
  for (auto* print : Object::FindAll<GoGimmickEventFootPrintItem>())
    if (!print->IsActiveByFootPrint) return print->Position();
  return std::nullopt;
}

std::optional<glm::vec3> OpenDoor() {
  for (auto* door : Object::FindAll<GoDoor>())
    if (door->IsOpen() && door->Exit == E_Direction4::Up) return door->Host().Position();
  return std::nullopt;
}

// Many a tag skill strikes only those around the hero. Until one is ready he keeps moving, and so kills nobody.
std::optional<glm::vec3> NextStepToTagKill() {
  constexpr float radius = 5, reach = 1.2f;
  auto battle = BattleManager::Instance();
  auto* hero = battle->PlayerManager->ControlHero();
  auto* enemy = hero ? battle->EnemyManager->GetClosestEnemy(hero->Position()) : nullptr;
  if (!enemy) return std::nullopt;
  // The circle runs on game time, one round in about 6.3 seconds: at 0 the goal lies 5 from the
  // enemy along z, and a quarter round later 5 along x.
  if (!IsTagReady())
    return enemy->Position() + radius * glm::vec3(std::sin(Time::Now()), 0, std::cos(Time::Now()));
  bool isNear = glm::distance(hero->Position(), enemy->Position()) < reach;
  // Once he is near there is no errand, and ActAsync goes on to the tag button.
  return isNear ? std::nullopt : std::optional(enemy->Position());
}

bool IsStickWithoutDiagonals() {
  return std::ranges::any_of(BattleManager::Instance()->DataWorld->StagePenalties(), [](auto& penalty) {
    return penalty->PenaltyType == E_StagePenaltyType::ControlDirection4Only;
  });
}

// A door stands in the wall, where no path leads: then to the place before it.
std::vector<glm::vec3> PathTo(glm::vec3 goal, glm::vec3 from, std::string_view graph) {
  constexpr float farthest = 4;
  std::vector<glm::vec3> path;
  auto* grid = NavigationGrid::Find(graph);
  // Up to eight tries, half a unit lower along z from one to the next: for a goal at z 20 they run
  // from 20 down to 16.5. An unknown graph gives an empty path.
  for (float back = 0; grid && path.empty() && back < farthest; back += 0.5f)
    path = grid->FindPath(from, goal - glm::vec3(0, 0, back));
  return path;
}

int SceneId() { return SceneOnScreen() ? SceneOnScreen()->Id() : 0; }

Task<> Enter(Step step) {
  co_await LogInAsync(step);
  // An unknown world fails here with the line's number, before EnterBattleAsync looks it up.
  if (!WorldMaster::GetOrDefault(step.Integer(1))) step.Fail("there is no such world");
  auto entering = EnterBattleAsync(step.Integer(1), step.words.size() > 2);
  co_await step.WaitFor([&] { return entering.Done(); });
  entering.Get();
}

Task<> Finish(Step step) {
  // A copy, so that the short limit for the arrival leaves the step's own for the battle.
  auto waiting = step;
  waiting.within = 30;
  co_await waiting.WaitFor([] { return IsScene("ScBattle") && BattleManager::IsExist(); });
  // Read now, as the manager may be gone once the battle is left.
  bool hasResult = !BattleManager::Instance()->IsTutorial();
  BattlePlayer player(step);
  co_await player.PlayUntilAsync([] { return !IsScene("ScBattle") && IsInputFree(); });
  if (hasResult && player.Outcome().empty()) step.Fail("the battle was left without a result");
  // Only a tutorial gets here without an outcome, and it counts as cleared.
  auto outcome = player.Outcome().empty() ? "cleared" : player.Outcome();
  fmt::print("battle {} {}\n", player.WorldId(), outcome);
  if (step.words.size() > 2 && step.Word(2) != outcome) step.Fail("it was " + outcome);
}

Task<> FightUntil(Step step) {
  // In "fight until no popup X" the kind is word 3, otherwise it is word 2; what to look for is
  // the last word in both.
  bool isWanted = step.Word(2) != "no";
  BattlePlayer player(step);
  co_await player.PlayUntilAsync([&] {
    if (IsThere(step.Word(isWanted ? 2 : 3), step.words.back()) == isWanted) return true;
    // WorldId stays 0 until the player has seen a battle, so the step may begin before the battle
    // does.
    if (player.WorldId() != 0 && !IsScene("ScBattle")) step.Fail("the battle is over");
    return false;
  });
}

Task<> FightIntoNextRoom(Step step) {
  // The room remembered must be one whose fight is on, or a change still under way would pass for
  // the next room.
  co_await step.WaitFor(&HasFightBegun);
  auto room = BattleManager::Instance()->DataMap->CurrentRoom;
  BattlePlayer player(step);
  co_await player.PlayUntilAsync([&] {
    if (!IsScene("ScBattle") || !player.Outcome().empty()) step.Fail("the battle is over");
    return HasFightBegun() && BattleManager::Instance()->DataMap->CurrentRoom != room;
  });
}

Task<> FightUntilTime(Step step, double end) {
  BattlePlayer player(step);
  co_await player.PlayUntilAsync(
      [end] { return Time::Now(Clock::Unscaled) >= end || (!IsScene("ScBattle") && IsInputFree()); });
}

// It ends to the frame, whatever the player is just doing.
Task<> FightFor(Step step) {
  double end = Time::Now(Clock::Unscaled) + step.Number(2);
  auto fight = FightUntilTime(step, end);
  // PlayUntilAsync looks at its condition only between two actions, and an action may take longer
  // than the time that is left.
  co_await Until([&] { return fight.Done() || Time::Now(Clock::Unscaled) >= end; });
  // A failure of the fight shows only through Get; a fight that isn't done is dropped.
  if (fight.Done()) fight.Get();
}

Task<> Linger(Step step) {
  BattlePlayer player(step);
  auto isCleared = [&] {
    if (!IsScene("ScBattle") || !player.Outcome().empty()) step.Fail("the battle is over");
    return HasFightBegun() && BattleManager::Instance()->IsAnyGateOpened() && !WaitingPopup();
  };
  // Auto battle would go on through the door, and may have done so already.
  while (!isCleared() || OptionSaveData::Instance().IsAutoBattle) {
    // Returns at once if the room is cleared already. Auto battle may still be on at this point,
    // hence the tap below and another look 0.1 seconds later.
    co_await player.PlayUntilAsync(isCleared);
    if (OptionSaveData::Instance().IsAutoBattle)
      co_await Hands::TryTapAsync(BattleManager::Instance()->UI->BtnAuto().Get());
    co_await Delay(0.1);
  }
  // Nobody plays during this wait, and the player's destructor puts auto battle back only after
  // it.
  co_await Delay(step.Number(1));
}

void ExpectHeroesOnField(const Step& step) {
  auto count = std::ssize(Object::FindAll<GoCharacterHero>());
  if (count != step.Integer(1)) step.Fail(fmt::format("there are {}", count));
}

constexpr double longestBattle = 1800;  // seconds
[[maybe_unused]] const bool battleSteps = AddSteps({
    {"battle NUMBER", &Enter, 60},
    {"battle NUMBER practice", &Enter, 60},
    {"expect NUMBER heroes on the field", AtOnce(&ExpectHeroesOnField)},
    {"finish battle", &Finish, longestBattle},
    {"finish battle cleared|lost", &Finish, longestBattle},
    {"fight into the next room", &FightIntoNextRoom, longestBattle},
    {"fight for NUMBER", &FightFor, longestBattle},
    {"linger NUMBER", &Linger, longestBattle},
    {"fight until scene|popup|text|element|event WHAT", &FightUntil, longestBattle},
    {"fight until no scene|popup|text|element WHAT", &FightUntil, longestBattle},
});

}  // namespace

bool HasFightBegun() {
  auto battle = BattleManager::Instance();
  return battle && battle->IsGameStarted && !battle->IsInTransition && IsInputFree();
}

Task<> EnterBattleAsync(int worldId, bool isPractice) {
  auto world = WorldMaster::Get(worldId);
  int before = SceneId();
  // A world that a row of this table names starts as a trial; others take the usual start of their
  // type.
  auto trial = RevenantRegularEventMaster::First<&RevenantRegularEventMaster::WorldID>(worldId);
  auto start =
      trial ? BattleStartUseCase::BattleExperienceBattleStartAsync(trial)
            : StartBattleAsync(E_Scene::ScLobby, world->World, NextRun::TypeOf(*world), nullptr, isPractice);
  // The start may itself wait for the player.
  co_await Until([&] { return start.Done() || (SceneId() != before && IsAtRest()) || WaitingPopup(); });
  // Get throws what went wrong in the start. A start that still waits, behind a popup for
  // instance, isn't asked, and the caller has to play on from there.
  if (start.Done()) start.Get();
}

Task<bool> AnswerBattleViewsAsync() {
  auto* room = FirstShown<BattleSelectRoomViewItem>();
  if (room && co_await Hands::TryTapAsync(room->_button.Get())) co_return true;
  auto* trial = FirstShown<BattleExperienceStartView>();
  co_return trial&& co_await Hands::TryTapAsync(trial->_startBattleButton.Get());
}

BattlePlayer::BattlePlayer(Step step, Fighting fighting)
    : _step(std::move(step)), _fighting(fighting), _wasAutoBattle(OptionSaveData::Instance().IsAutoBattle) {}

BattlePlayer::~BattlePlayer() {
  auto& options = OptionSaveData::Instance();
  if (options.IsAutoBattle == _wasAutoBattle) return;
  // In a battle its manager switches, so that the running fight follows; elsewhere the setting is
  // written and saved directly.
  if (auto battle = BattleManager::Instance(); battle && battle->AutoBattleMgr) {
    battle->AutoBattleMgr->Toggle();
  } else {
    options.IsAutoBattle = _wasAutoBattle;
    options.Save();
  }
}

Task<> BattlePlayer::PlayUntilAsync(std::function<bool()> isDone) {
  const double glance = _fighting == Fighting::Careful ? 0.1 : 0.2;  // seconds
  double end = Time::Now(Clock::Unscaled) + _step.within;
  while (!isDone()) {
    if (Time::Now(Clock::Unscaled) > end) _step.Fail(fmt::format("fought for {} seconds", _step.within));
    // Comes before ActAsync, whose tap may close the result page that tells the outcome.
    NoteOutcome();
    CheckProgress();
    co_await _runCheck.LookAsync(_step);
    co_await ActAsync();
    co_await Delay(glance, Clock::Unscaled);
  }
}

Task<> BattlePlayer::ActAsync() {
  auto battle = BattleManager::Instance();
  // The taps on the battle's UI further down rest on this: mustSwitch and wantsTag are true only
  // if isPlaying is, so battle and its UI weren't null when the round began.
  bool isPlaying = battle && battle->UI && battle->IsGameStarted && !battle->IsInTransition;
  bool isFree = isPlaying && IsInputFree() && !WaitingPopup() && !IsLessonRunning();
  auto errand = isFree ? Errand() : std::nullopt;
  // Auto battle would pull the hero away from his errand.
  bool isByHand = errand || !FightsByAuto() ||
                  (isPlaying && (AsksForCharges() || AsksForTagKills()) && !battle->Stage->IsComplete());
  // True where setting and need disagree: auto battle is on though the hero is to be led by hand,
  // or off though he isn't. In a tutorial it stays false.
  bool mustSwitch = isPlaying && !battle->IsTutorial() && OptionSaveData::Instance().IsAutoBattle == isByHand;
  bool wantsTag =
      isFree && (AsksForTags() ||
                 ((_fighting == Fighting::AutoWithTags || _fighting == Fighting::Careful) && IsTagReady()));
  // With a switch due, the button comes first and the walk begins in a later round.
  if (errand && !mustSwitch) co_return co_await WalkToAsync(*errand);
  _stick.Release();
  if (!IsInputFree() || !IsScene("ScBattle") || co_await FollowLessonAsync()) co_return;
  if (auto* popup = WaitingPopup()) co_return co_await _answers.AnswerAsync(popup);
  if (mustSwitch && co_await Hands::TryTapAsync(battle->UI->BtnAuto().Get())) co_return;
  if (wantsTag && co_await Hands::TryTapAsync(battle->UI->TagButtonView()->CurrentButton().Get())) co_return;
  co_await AnswerBattleViewsAsync();
}

// The first case that applies wins, so the order is a ranking: the tutorial, a portal, the way out
// of a cleared room, the room's goal, things to fetch, the dog, and the plain fight last. ActAsync
// calls it only while isFree holds, so BattleManager exists here.
std::optional<glm::vec3> BattlePlayer::Errand() {
  if (BattleManager::Instance()->IsTutorial()) return NextStepByHand();
  if (auto* portal = FirstShown<GoPortal>(); portal && !FightsByAuto()) return portal->Host().Position();
  if (BattleManager::Instance()->Stage->IsComplete()) {
    if (FightsByAuto()) return std::nullopt;  // it goes over footprints and through doors by itself
    auto print = NextFootprint();
    return print ? print : OpenDoor();
  }
  if (AsksForCharges()) return NextStepByHand();
  if (AsksForTagKills()) return NextStepToTagKill();
  if (auto* goal = FirstShown<GoGoal>()) return goal->Host().Position();
  auto battle = BattleManager::Instance();
  if (auto* hero = battle->PlayerManager->ControlHero())
    if (auto* thing = battle->FieldDrop->GetClosestFieldDrop(hero->Position(), E_FieldDropType::Objective))
      return thing->Host().Position();
  auto* dog = FirstShown<GoPomeranian>();
  if (!dog || FightsByAuto()) return NextStepInFight();
  // The dog is too quick to be chased, but runs in rounds: the hero waits where it has been.
  constexpr double patience = 9;  // seconds
  // The place stored at second 100 stays the goal until 109, when it is read anew.
  if (double now = Time::Now(Clock::Unscaled); now >= _ambushEnd) {
    _ambush = dog->_targetObject->Position();
    _ambushEnd = now + patience;
  }
  return _ambush;
}

// The first battle has no auto battle. The hero walks round an enemy, which charges him, and stands to
// strike.
std::optional<glm::vec3> BattlePlayer::NextStepByHand() {
  constexpr double strikeSeconds = 2;
  constexpr float radius = 4;
  if (auto door = OpenDoor()) return door;
  auto battle = BattleManager::Instance();
  auto* hero = battle->PlayerManager->ControlHero();
  auto* enemy = hero ? battle->EnemyManager->GetClosestCharacter(hero->Position()) : nullptr;
  double now = Time::Now();
  // Without a hero enemy is null too, so the lines below may use both. During the strike there is
  // no errand, and ActAsync lets the stick go.
  if (!enemy || now < _strikeEnd) return std::nullopt;
  // Until the charge is ready he circles the enemy at a distance of 4, once in about 6.3 seconds
  // of game time; where charging is disabled he goes straight up to strike.
  if (!battle->PlayerManager->DisableCharge && !hero->StatusHero->IsChargeSkillReady())
    return enemy->Position() + radius * glm::vec3(std::sin(now), 0, std::cos(now));
  if (glm::distance(hero->Position(), enemy->Position()) > strikingReach) return enemy->Position();
  // In reach at second 50, he stands until 52, and then the choice between circling and striking
  // is made anew.
  _strikeEnd = now + strikeSeconds;
  return std::nullopt;
}

std::optional<glm::vec3> BattlePlayer::NextStepInFight() {
  constexpr double patience = 3;  // seconds
  auto battle = BattleManager::Instance();
  auto* hero = battle->PlayerManager->ControlHero();
  if (FightsByAuto() || !hero) return std::nullopt;
  // CheckProgress sets _progressAt. While the fight moves on, only a careful hero gets steps of
  // his own; after 3 seconds without progress he walks up to the nearest enemy until it is less
  // than 2.4 away.
  if (Time::Now(Clock::Unscaled) - _progressAt < patience)
    return _fighting == Fighting::Careful ? _carefulHero.NextStep() : std::nullopt;
  auto* enemy = battle->EnemyManager->GetClosestCharacter(hero->Position());
  bool isNear = !enemy || glm::distance(hero->Position(), enemy->Position()) < strikingReach;
  return isNear ? std::nullopt : std::optional(enemy->Position());
}

Task<> BattlePlayer::WalkToAsync(glm::vec3 goal) {
  constexpr float push = 140;  // pixels; more would be a dash
  auto* hero = BattleManager::Instance()->PlayerManager->ControlHero();
  if (!hero) co_return;
  auto from = hero->Host().Position();
  // Where the stick knows no diagonals, one would push him against the corner that he is to go round.
  bool isStraight = IsStickWithoutDiagonals();
  const size_t outlook = isStraight ? 1 : 2;  // cells of the way
  std::vector<glm::vec3> path;
  // Round the traps, unless he stands among them or they fill the way.
  auto* safe = _fighting == Fighting::Careful && !isStraight ? NavigationGrid::Find("PlayerAuto") : nullptr;
  // If his own cell isn't walkable on this graph, or the graph gives no path, the next line takes
  // the usual one.
  if (auto* cell = safe ? safe->CellAt(from) : nullptr; cell && cell->walkable)
    path = PathTo(goal, from, "PlayerAuto");
  if (path.empty()) path = PathTo(goal, from, isStraight ? "Four" : "Default");
  // A path too short for the outlook, or none at all, leaves the goal itself to aim at.
  if (path.size() > outlook) goal = path[outlook];
  glm::vec2 way(goal.x - from.x, goal.z - from.z);
  // A fan may hold the hero where he is: after a long while he steps aside for one second in five.
  constexpr double patience = 20;  // seconds
  double waited = Time::Now(Clock::Unscaled) - _progressAt;
  // After 20.5 seconds without progress the remainder is 0.5, and the way is turned by a quarter,
  // (0, 1) into (1, 0). At 22 he heads for the goal again, and at 24.9 the remainder 4.9 lets the
  // stick go.
  if (waited > patience && std::fmod(waited, 5) < 1) way = {way.y, -way.x};
  // Or his finger came down while something covered the screen.
  if (waited > patience && std::fmod(waited, 5) > 4.8) co_return _stick.Release();
  if (glm::length(way) > 0.01f) co_await _stick.PushAsync(glm::normalize(way) * push);
}

void BattlePlayer::NoteOutcome() {
  if (auto battle = BattleManager::Instance(); battle && battle->DataWorld)
    _worldId = battle->DataWorld->WorldId;
  for (auto* popup : PopupsOnScreen())
    if (auto* page = popup->Get<PopupBattleResult>()) _outcome = page->IsClearGame() ? "cleared" : "lost";
}

// The run has moved on when there is another room or popup, or when an enemy has lost or gained health or shield.
void BattlePlayer::CheckProgress() {
  auto* popup = WaitingPopup();
  // The state is written out as one text and compared with that of the last round, so a further
  // sign of progress need only be appended. The hero's own moves aren't in it: a long walk counts
  // as standing still.
  auto progress = fmt::format("{} {}", SceneId(), popup ? popup->Host().Name() : "");
  if (auto battle = BattleManager::Instance(); battle && battle->EnemyManager) {
    progress += fmt::format(" {}", battle->EnemyManager->KillCount());
    for (auto& enemy : battle->EnemyManager->FieldEnemies())
      if (enemy)
        progress += fmt::format(" {} {}", enemy->Status()->GetHpInfo().Rate, enemy->ShieldHp->Current());
    auto& shared = *battle->HpLinkManager;
    for (auto& key : shared.GetLinkedKeys()) progress += fmt::format(" {}", shared.GetHpInfo(key).Hp);
  }
  double now = Time::Now(Clock::Unscaled);
  if (std::exchange(_progress, progress) != progress) _progressAt = now;
  if (now - _progressAt > stallSeconds)
    _step.Fail(fmt::format("battle {} has stalled for {} seconds", _worldId, stallSeconds));
}

}  // namespace Korvane
