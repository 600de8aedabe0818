/*
 * Plays a battle in a chosen manner and prints one line of figures about how it went. The stop
 * condition given to BattlePlayer also notes the state of the run whenever it is asked, so the
 * last figures outlive the battle they come from.
 */
#include "app/journey/screen_reader.h"
#include "app/journey/steps/battle_player.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/scene_param.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "data/run/data_world.h"
#include "data/run/world_clear_mission.h"
#include "userdata/heroes/user_team_model.h"

// How hard a stage is: sandbox/measure-stages makes a table of what these print.
namespace Korvane {
namespace {

// How a run stands; what is left of it when it is over.
struct RunState {
  int rooms = 0, stars = 0;
  int seconds = 0;
  float hp = 0;  // of both heroes, from 0 to 1

  void Note() {
    auto progress = CurrentBattleProgress();
    // Returning early leaves the earlier values as they are, which is how the last state in play
    // survives until it is printed.
    if (!progress || progress->HpRates.empty() || !BattleManager::Instance()->IsGameStarted) return;
    rooms = progress->World->ClearRoomCount();
    seconds = progress->BattleTimeSec;
    hp = 0;
    // The average over the heroes: rates of 1 and 0.5 add 0.5 and 0.25, and 0.75 is printed as 75.
    for (float rate : progress->HpRates) hp += rate / static_cast<float>(progress->HpRates.size());
    if (auto& missions = BattleManager::Instance()->SceneParam()->DataWorldClearMission)
      stars = static_cast<int>(
          std::ranges::count_if(missions->Missions, [](auto& mission) { return mission.GainedStar(); }));
  }
};

Task<> MeasureRun(Step step) {
  static const std::map<std::string, Fighting> kinds = {
      {"standing", Fighting::Standing}, {"auto", Fighting::AutoWithTags}, {"careful", Fighting::Careful}};
  int power = UserTeamUseCase().GetModel(WorldType::Gloomrift)->GetTotalBattlePower();
  RunState run;
  BattlePlayer player(step, kinds.at(step.Word(1)));
  co_await player.PlayUntilAsync([&] {
    run.Note();
    // Leaving the battle isn't enough: the run is over when the next scene takes input.
    return !IsScene("ScBattle") && IsInputFree();
  });
  fmt::print("measured {} {} {} {} {:.0f} {} {} {}\n", player.WorldId(), step.Word(1), power,
             player.Outcome(), 100 * run.hp, run.seconds, run.rooms, run.stars);
}

[[maybe_unused]] const bool measureSteps = AddSteps({{"measure standing|auto|careful", &MeasureRun, 1800}});

}  // namespace
}  // namespace Korvane
