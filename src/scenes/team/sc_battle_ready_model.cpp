/*
 * Copies a mode's stored team for editing and keeps one hero from holding both places.
 */
#include "scenes/team/sc_battle_ready_model.h"

namespace Korvane {

ScBattleReadyModel::ScBattleReadyModel(const WorldMaster& world) {
  UserTeamUseCase teams;
  auto mode = ParseEnum<WorldType>(world.WorldType);
  if (auto stored = teams.GetModel(mode)) {
    _team = *stored;
    return;
  }
  _team.TeamType = mode;
  // A new team's id is one above the highest: 3 and 7 give 8.
  for (auto& team : teams.GetAll()) _team.Id = std::max(_team.Id, team->Id);
  ++_team.Id;
}

void ScBattleReadyModel::ChangeCharacter(const Member& target, bool isMain) {
  auto other = isMain ? Sub() : Main();
  // With A as main and B as sub, putting A in as sub leaves main empty.
  if (other && other->Uid == target->Uid) other = nullptr;
  isMain ? Set(target, other) : Set(other, target);
}

}  // namespace Korvane
