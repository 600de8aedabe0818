#pragma once

#include "master/world_masters.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

// The two heroes of a mode's team while the player arranges them. Only this copy changes.
class ScBattleReadyModel {
 public:
  using Member = UserTeamModel::Member;

  // Of the world's mode. Without one it is a new, empty team.
  explicit ScBattleReadyModel(const WorldMaster& world);

  const UserTeamModel& CurrentTeam() const { return _team; }
  Member Main() const { return _team.Main(); }
  Member Sub() const { return _team.Sub(); }
  bool IsComplete() const { return Main() && Sub(); }

  void SwapCharacter() { Set(Sub(), Main()); }
  // A hero who was in the other place leaves it.
  void ChangeCharacter(const Member& target, bool isMain);

 private:
  void Set(Member main, Member sub) { _team.Members = {std::move(main), std::move(sub)}; }
  UserTeamModel _team;
};

}  // namespace Korvane
