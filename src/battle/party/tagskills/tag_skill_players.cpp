/*
 * Makes the player for a tag skill by searching the families' tables in turn; the first entry of
 * that type wins.
 */
#include "battle/party/tagskills/tag_skill_players.h"

namespace Korvane {

TagSkillPlayer MakeTagSkillPlayer(E_HeroTagSkillType type) {
  for (auto family : {SupportTagSkills(), StrikeTagSkills(), FlagTagSkills(), DashTagSkills(),
                      SteeredTagSkills(), SummonTagSkills()})
    for (auto& kind : family)
      if (kind.Type == type) return kind.Make();
  // A named type without an entry gets the common player; a number the enum doesn't name gets
  // null.
  bool isKnown = !EnumInfoOf<E_HeroTagSkillType>().NameOf(static_cast<int>(type)).empty();
  return isKnown ? std::make_shared<TagSkillPlayerBase>() : nullptr;
}

}  // namespace Korvane
