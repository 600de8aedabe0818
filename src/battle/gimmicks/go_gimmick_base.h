#pragma once

#include "battle/rules/battle_field_object.h"

namespace Korvane {

// Something in the room that does something: a trap, a box, a fan.
class GoGimmickBase : public BattleFieldObject {
  COMPONENT(GoGimmickBase, BattleFieldObject)
 public:
  E_Team MyTeam() const override { return E_Team::Neutral; }
  // The player's side may aim at it.
  bool CanBeTargeted() const { return _canBeTargeted; }
  void SetCanBeTargeted(bool can) { _canBeTargeted = can; }

 private:
  bool _canBeTargeted = false;
};

}  // namespace Korvane
