#pragma once

#include <span>

#include "battle/party/tag_skill_player_base.h"
#include "data/enums/game_enums.h"

namespace Korvane {

using TagSkillPlayer = std::shared_ptr<TagSkillPlayerBase>;

// Null for an unknown kind. The player still has to meet its hero.
TagSkillPlayer MakeTagSkillPlayer(E_HeroTagSkillType type);

struct TagSkillKind {
  E_HeroTagSkillType Type;
  TagSkillPlayer (*Make)();
};
using TagSkillKinds = std::span<const TagSkillKind>;
template <class T>
TagSkillPlayer MakeTagSkill() {
  return std::make_shared<T>();
}

// Those that do more than the common one, by their files.
TagSkillKinds SupportTagSkills();
TagSkillKinds StrikeTagSkills();
TagSkillKinds FlagTagSkills();
TagSkillKinds DashTagSkills();
TagSkillKinds SteeredTagSkills();
TagSkillKinds SummonTagSkills();

}  // namespace Korvane
