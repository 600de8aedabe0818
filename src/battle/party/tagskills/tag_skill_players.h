#pragma once

#include "battle/party/tag_skill_player_base.h"
#include "data/enums/game_enums.h"

namespace Korvane {

using TagSkillPlayer = std::shared_ptr<TagSkillPlayerBase>;

// Null for an unknown kind. The player still has to meet its hero.
TagSkillPlayer MakeTagSkillPlayer(E_HeroTagSkillType type);

}  // namespace Korvane
