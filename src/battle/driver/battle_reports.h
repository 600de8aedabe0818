#pragma once

#include "engine/core/subscription.h"
#include "framework/framework.h"

namespace Korvane {

class BattleManager;
class DataCharacterHero;

// What app analytics is told of a battle.
struct BattleReports {
  // From now on, for as long as the group keeps its subscriptions.
  static void WatchRoom(BattleManager& battle, Subscriptions& group);
  static void TellStatusSkills(const DataCharacterHero& hero);
};

}  // namespace Korvane
