#pragma once

#include "data/enums/game_enums.h"
#include "master/mode_masters.h"

namespace Korvane {

// A skill of the invasion event at one level.
struct InvasionSkillData {
  int Group = 0;
  int Level = 0;
  std::string HeroSkillId;
  Row<InvasionSkillMaster> Master;
  E_InvasionSkillType Type{};

  friend bool operator==(const InvasionSkillData& a, const InvasionSkillData& b) {
    return std::tie(a.Group, a.Level, a.HeroSkillId, a.Master, a.Type) ==
           std::tie(b.Group, b.Level, b.HeroSkillId, b.Master, b.Type);
  }
};

}  // namespace Korvane
