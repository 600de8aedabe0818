#pragma once

#include "data/run/run_raw_data.h"
#include "framework/hook.h"

namespace Korvane {

class DataCharacterHero;

// A run as the analytics are told of it at its end.
struct BattleSummary {
  int WorldId = 0;
  Shared<DataCharacterHero> Main;  // the controlled hero
  Shared<DataCharacterHero> Sub;   // null in a party of one
  std::vector<DropInfo> PickItems;
  std::vector<std::string> SkillNames;  // chosen in the run, in their order
  std::string DefeatHint;  // what the player is told where his heroes died; empty for any other end
  int PlayTimeSec = 0;
  int NormalHitCount = 0;
  int ChargeStartCount = 0;
  int TagCount = 0;
  int RelicShopRefreshCount = 0;  // those used
  int SoulLevel = 0;
  int SoulTotal = 0;
};

// The running battle sets this.
inline Hook<BattleSummary()> DescribeBattle{"DescribeBattle", [] { return BattleSummary(); }};

// The world that is being played; None between battles.
struct BattleInfo {
  E_WorldType WorldType = E_WorldType::None;
  int WorldIndex = 0;  // its group
  int StageIndex = 0;

  static BattleInfo Current();
};

}  // namespace Korvane
