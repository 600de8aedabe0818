#pragma once

#include "engine/core/task.h"
#include "master/world_masters.h"
#include "ui/utility/interface_parts.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

class UserDataModel;

// What the screens before a battle ask, and the way from them into it.
struct BattleDeparture {
  enum class Choice { Stay, Run, Practice };

  // A world that was cleared can be practised. Then the heroes must be there; with empty hands or a full bag
  // the player may still go. What is missing is said.
  static Task<Choice> AskAsync(Row<WorldMaster> world, UserTeamModel::Member main, UserTeamModel::Member sub,
                               std::shared_ptr<UserDataModel> user);

  // Offers stamina where it lacks, and stays without it. Then the animation plays up to its event "EndFrame",
  // and the battle begins. The way back from it passes over these presenters.
  static Task<> GoAsync(Row<WorldMaster> world, Choice choice, Ptr<UIAnimationEventBridge> animation,
                        std::vector<std::string> passedOver);
};

}  // namespace Korvane
