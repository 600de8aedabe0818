#pragma once

#include "data/run/invasion_skill_data.h"
#include "data/skills/data_hero_skill.h"

namespace Korvane {

using Relics = std::vector<Shared<DataHeroSkill>>;

// Draws the relics and skills that the player is offered. An offer is shorter than asked for where there is
// not enough to choose from.
class DataRelicProbMain {
 public:
  // Draws relics of one skill group. The same seed gives the same offers.
  DataRelicProbMain(int key, int seed);

  // New relics, or more of those held that can still rise. With weapon types, only such as one of them can
  // use.
  Relics Pick(const Relics& selectSkills, int count, const std::vector<std::string>& weaponTypes = {}) const;

  // New soul skills, or the next level of those held; of the latter only, once five are held.
  static std::vector<InvasionSkillData> PickSoulSkill(
      const std::vector<InvasionSkillData>& selectInvasionSkills, int count, int skillGroupId);
  // One from each family of the group when so many are asked for; otherwise all from the first family.
  static std::vector<InvasionSkillData> PickWeaponSkill(
      const std::vector<InvasionSkillData>& selectInvasionSkills, int count, int skillGroupId,
      const std::vector<std::string>& weaponTypes);

  // Whether the party holds the relic that `targetSkill` builds on; true where it builds on none.
  static bool IsRequiredSkillAvailable(std::string_view targetSkill, std::string_view requiredSkill,
                                       const Relics& selectSkills);

 private:
  int _key;
  int _randomSeed;
};

}  // namespace Korvane
