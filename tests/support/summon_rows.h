#pragma once

#include "master/summon_masters.h"
#include "support/master_rows.h"

namespace Korvane {

// Banner 1, of heroes: a summon takes one of item 2, ten take nine, and each gives that hero from group 6.
inline void AddSummonBanner(MasterRows& rows, const std::string& type, int hero) {
  rows.Add<GachaMasterRev>({.GachaID = 1,
                            .Type = type,
                            .Category = "Revenant",
                            .RequiredItemID = 2,
                            .RequiredAmount1 = 1,
                            .RequiredAmount10 = 9,
                            .ControlGroup1 = 4,
                            .Enable = true});
  rows.Add<GachaControlMasterRev>(
      {.ControlID = 1, .ControlGroupID = 4, .GachaControlType = "Revenant", .RewardGroup = 6});
  rows.Add<GachaRewardMasterRev>({.GachaRewardID = 1, .GachaRewardGroup = 6, .RewardID = hero, .Rate = "1"});
}

}  // namespace Korvane
