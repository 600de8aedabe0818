#include "battle/party/tagskills/tag_skill_players.h"

namespace Korvane {

TagSkillPlayer MakeTagSkillPlayer(E_HeroTagSkillType type) {
  if (EnumInfoOf<E_HeroTagSkillType>().NameOf(static_cast<int>(type)).empty()) return nullptr;
  return std::make_shared<TagSkillPlayerBase>();
}

}  // namespace Korvane
