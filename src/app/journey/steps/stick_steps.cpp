/*
 * Tries the stick for a dash and for steering during a tag skill, by moving it and watching the
 * hero in play.
 */
#include "app/journey/steps/battle_player.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"

// What the stick does beside walking.
namespace Korvane {
namespace {

GoCharacterHero& HeroInPlay() { return *BattleManager::Instance()->PlayerManager->ControlHero(); }

Task<> Flick(Step step) {
  co_await step.WaitFor([] { return HasFightBegun() && HeroInPlay().CanDash(); });
  // Not awaited yet: the dash has to be seen while the stick moves, as it may be over once the
  // flick is done.
  auto flick = Hands::SteerAsync({0, 250}, 0.1);
  co_await step.WaitFor([] { return !HeroInPlay().DashComplete(); });
  co_await flick;
}

Task<> SteerTagSkill(Step step) {
  co_await step.WaitFor(&HasFightBegun);
  // The swap runs on by itself, because the hero has to be steered while it is under way.
  BattleManager::Instance()->SwapCharacterAsync(false).Forget();
  co_await step.WaitFor([] { return HeroInPlay().IsPlayingTagSkill(); });
  float from = HeroInPlay().Position().x, reached = from;
  while (HeroInPlay().IsPlayingTagSkill()) {
    reached = std::max(reached, HeroInPlay().Position().x);
    co_await Hands::SteerAsync({140, 0}, 0.4);
  }
  // The farthest point counts, so a hero who is pushed back later still passes: from x = 3 he must
  // once have reached 4.
  if (reached < from + 1) step.Fail("the hero didn't follow the stick during the tag skill");
}

[[maybe_unused]] const bool stickSteps =
    AddSteps({{"flick", &Flick, 30}, {"steer a tag skill", &SteerTagSkill, 30}});

}  // namespace
}  // namespace Korvane
