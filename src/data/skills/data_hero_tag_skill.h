#pragma once

#include "data/enums/game_enums.h"
#include "master/skill_masters.h"

namespace Korvane {

// The move a hero plays when it is tagged in.
struct DataHeroTagSkill {
  explicit DataHeroTagSkill(Row<HeroTagSkillMaster> master) : Master(std::move(master)) {
    ReadEnum(Master->SkillType, SkillType);
  }
  explicit DataHeroTagSkill(std::string_view key) : DataHeroTagSkill(HeroTagSkillMaster::Get(key)) {}

  Row<HeroTagSkillMaster> Master;
  E_HeroTagSkillType SkillType{};
};

}  // namespace Korvane
