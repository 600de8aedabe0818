#pragma once

#include <map>
#include <string>

#include "framework/framework.h"

namespace Korvane {

class BattleManager;
class GoCharacterBase;
class GoCharacterEnemy;
class PopupBattleContinue;

// While something keeps the player from a fight, be it a popup, a lesson, a call of the server or a block of his
// input, no hero is hurt, no clock runs and no enemy comes nearer; and what a room offers comes only to heroes who
// stand. "Continue?" counts down all the same, for it is what he has to answer, but not while he can't. A pause and a
// tag need no exception: time stands still in the one, and the other protects the heroes by itself.
class InterruptionLaw {
 public:
  // Every frame of a fight. Names a breach; empty for none.
  std::string Find(const BattleManager& battle);
  // A hero loses hit points. The same.
  std::string FindInHit(const GoCharacterBase& victim) const;

 private:
  // As the interruption began.
  struct Moment {
    std::string Holder;  // what keeps the player; empty for nothing
    float RoomTimer = 0;
    std::map<const GoCharacterEnemy*, float> Distances;
  };
  static Moment Now(const BattleManager& battle);
  std::string FindInOffer(const BattleManager& battle) const;
  std::string FindInCountdown();

  Moment _since;
  std::string _lastHolder;
  std::string _countdown;
};

}  // namespace Korvane
