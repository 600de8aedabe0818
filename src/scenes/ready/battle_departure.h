#pragma once

#include "scenes/scene_kit.h"
#include "ui/animation/ui_animation_event_bridge.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

// The way from a ready screen into the battle, in every mode. The world's mode says where the battle leads
// back to.
//
//   BattleDeparture{.World = level, .Team = _team, .Animation = _goChallenge}.StartAsync()
struct BattleDeparture {
  Row<WorldMaster> World;
  Shared<UserTeamModel> Team;             // null before there is one
  Ptr<UIAnimationEventBridge> Animation;  // covers the screen up to its event "EndFrame"
  std::function<Task<>()> BeforeLeaving;  // once the team is agreed on, such as to save it

  // A floor that was cleared can be practised. Then the heroes must be there; with empty hands or a full bag
  // the player may still go. Stamina is offered where it lacks. What keeps him here is said.
  Task<> StartAsync() const;
};

// A departure's last step, for a battle that asks no questions. Where it can't begin, the screen and its
// place on the way back are as they were.
Task<> LeaveForBattleAsync(Ptr<UIAnimationEventBridge> animation, std::vector<E_Scene> passedOver,
                           std::function<Task<>()> begin);

}  // namespace Korvane
