/*
 * Writes down the facts of a run and later checks that they have survived. FactsOfRun reads them
 * from the battle, RememberRun puts them into a file, and ExpectRunAsRemembered reads that file
 * and compares it with the facts of the moment. Most facts may grow, since play can go on between
 * the two steps. What belongs to a single room or an unfinished fight is compared under
 * conditions.
 */
#include <fmt/ranges.h>

#include "app/journey/journey.h"
#include "app/journey/steps/battle_player.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/scene_param.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "data/run/data_stage_room_event.h"
#include "data/run/data_world.h"
#include "data/skills/data_hero_skill.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"

// What a run must not lose when the game is closed.
namespace Korvane {
namespace {

using Levels = OrderedMap<std::string, int>;

// Differs from 0, which is what a room without a guest has.
constexpr int unknownGuest = -1;

struct RunFacts {
  FIELDS((int, World), (int, Room), (int, Guest), (int, Soul), (int, Points), (int, Drops),
         (int, ContinuesLeft), (Levels, Relics), (std::vector<std::string>, Penalties),
         (int, RevivesLeft),  // by relics
         (int, Health),       // of both heroes
         (bool, IsFighting),  // which may begin anew, with what it has counted
         (int, FightSeconds), (int, Hits), (Levels, RelicCounts),
         (int, Kills))  // but for those of a fight that may begin anew
};

// Nothing before the room has begun, or without a battle.
std::optional<RunFacts> FactsOfRun() {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->IsGameStarted || battle->HasLeft()) return std::nullopt;
  auto& world = *battle->DataWorld;
  auto& counts = *battle->EventCollector;
  auto& place = *battle->DataMap->CurrentRoom->StageMaster;
  // Counts as 1 during a transition: stage 2, sequence 5 is room 205, but 204 until the hero is
  // let through. Such numbers keep the order of rooms as long as a sequence stays below 100.
  int door = battle->IsInTransition;  // the next room is his once the server has let him through
  RunFacts facts{.World = world.WorldId,
                 .Room = place.StageId * 100 + place.Sequence - door,
                 .Soul = battle->Soul(),
                 .Points = battle->Point(),
                 .Drops = static_cast<int>(battle->SceneParam()->PickItems.size()),
                 .ContinuesLeft = battle->SceneParam()->ContinueCount,
                 .RevivesLeft = battle->PlayerManager->ControlHero()->DataHero->ReviveCount,
                 .IsFighting = !battle->IsRoomClear || battle->SceneParam()->IsClearUnpaid,
                 .FightSeconds = counts.BattleTimeSec,
                 .Hits = counts.PlayerDamageCount,
                 .Kills = counts.EnemyKillCount + counts.BossKillCount};
  for (auto& hero : battle->PlayerManager->Heroes()) facts.Health += hero->CurrentHp();
  // With 12 kills, 3 of them in this room, 9 remain, the number to which a fight begun anew falls
  // back.
  if (facts.IsFighting) facts.Kills -= counts.CurrentRoomEnemyKillCount + counts.CurrentRoomBossKillCount;
  // The cast gives null in a room of another kind, and Guest stays 0.
  auto* special = dynamic_cast<DataStageRoomEvent*>(world.CurrentMap->CurrentRoom.get());
  if (door)
    facts.Guest = unknownGuest;  // the one of the room that he leaves is gone
  else if (special && special->EventMaster)
    facts.Guest = special->EventMaster->Id;
  for (auto& relic : battle->PlayerManager->SelectSkills()) {
    auto key = std::string(relic->Master->HeroSkillId);
    facts.Relics[key] += relic->Level;
    facts.RelicCounts[key] = relic->CustomCount;
  }
  for (auto& penalty : world.StagePenalties()) facts.Penalties.emplace_back(penalty->Master->Key);
  return facts;
}

// A file, because nothing in memory outlasts the closing of the game.
std::string FileOfRun(const Step& step) { return step.journey->PictureFolder() + "/run.json"; }

// Without a run the old file goes, or a later step would compare with a run from before.
void RememberRun(const Step& step) {
  if (auto facts = FactsOfRun())
    Files::Write(FileOfRun(step), ToJson(*facts, true));
  else
    Files::Delete(FileOfRun(step));
}

// The fight of a room may have to be fought again, and a relic that was being taken may have come.
Task<> ExpectRunAsRemembered(Step step) {
  auto text = Files::Read(FileOfRun(step));
  // Waits even if nothing was remembered, so the step passes only once a run is on.
  co_await step.WaitFor([] { return FactsOfRun().has_value(); });
  if (!text) co_return;
  auto before = FromJson<RunFacts>(*text);
  auto now = *FactsOfRun();
  // Guest and hit points belong to one room, so they are compared only if the hero is still in it
  // and wasn't already leaving when the facts were taken.
  bool isStillThere = now.Room == before.Room && before.Guest != unknownGuest;
  std::vector<std::string> lost;
  auto keeps = [&](std::string_view what, bool isKept) {
    if (!isKept) lost.emplace_back(what);
  };
  keeps("the world", now.World == before.World);
  keeps("rooms", now.Room >= before.Room);
  keeps("the guest", !isStillThere || now.Guest == before.Guest);
  keeps("soul", now.Soul >= before.Soul);
  keeps("points", now.Points >= before.Points);
  keeps("drops", now.Drops >= before.Drops);
  keeps("continues", now.ContinuesLeft == before.ContinuesLeft);
  // More revivals than before would mean that a spent one has come back.
  keeps("revivals", now.RevivesLeft <= before.RevivesLeft);
  // With 9 remembered and 3 enemies in the room, it must be exactly 9 while the fight is on, as
  // its own kills are taken off, and may be 12 once the room is clear.
  keeps("kills", now.IsFighting ? now.Kills == before.Kills : now.Kills >= before.Kills);
  // A relic that is gone reads as level 0 here and so falls short.
  for (auto& [relic, level] : before.Relics) keeps(relic, now.Relics[relic] >= level);
  // The same penalty can be there more than once, so its copies are counted: two remembered need
  // two now.
  for (auto& penalty : before.Penalties)
    keeps(penalty,
          std::ranges::count(now.Penalties, penalty) >= std::ranges::count(before.Penalties, penalty));
  // A fight that begins anew also starts again with these, so they have to hold only if none was
  // on when the run was remembered.
  if (!before.IsFighting) {
    keeps("hit points", !isStillThere || now.Health >= before.Health);
    keeps("its time", now.FightSeconds >= before.FightSeconds);
    keeps("hits", now.Hits >= before.Hits);
    for (auto& [relic, count] : before.RelicCounts)
      keeps("what " + relic + " counts", now.RelicCounts[relic] >= count);
  }
  // All losses are gathered first, so one failure names every one of them.
  if (!lost.empty())
    step.Fail(
        fmt::format("{} isn't kept: it was {}\nand is {}", fmt::join(lost, ", "), *text, ToJson(now, true)));
}

// The name is the relic's HeroSkillId, the key under which FactsOfRun files it.
Task<> ExpectRelic(Step step) {
  co_await step.WaitFor([&] {
    auto facts = FactsOfRun();
    return facts && facts->Relics.contains(step.Word(2));
  });
}

[[maybe_unused]] const bool runSteps = AddSteps({
    {"expect relic NAME", &ExpectRelic, 30},
    {"remember the run", AtOnce(&RememberRun)},
    {"expect the run as remembered", &ExpectRunAsRemembered, 60},
});

}  // namespace
}  // namespace Korvane
