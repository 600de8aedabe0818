#pragma once

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "master/skill_masters.h"

namespace Korvane {

class DataCharacterHero;

// A hero skill as a suspended battle stores it.
struct DataHeroSkillRawData {
  FIELDS((std::string, Key), (int, Level), (int, Price), (int, MergeCount), (int, CustomCount),
         (int, CustomCount2))
};

// One hero skill, which the player knows as a relic.
class DataHeroSkill {
 public:
  explicit DataHeroSkill(Row<HeroSkillMaster> master);
  // These throw MissingObject for an unknown skill.
  explicit DataHeroSkill(std::string_view skillId) : DataHeroSkill(HeroSkillMaster::Get(skillId)) {}
  explicit DataHeroSkill(const DataHeroSkillRawData& raw);

  // At the same level, but with nothing merged into it.
  Shared<DataHeroSkill> Copy() const;
  DataHeroSkillRawData GetRawData() const;

  // Adds a copy's level, up to the highest, or takes it back.
  void Merge(const DataHeroSkill& target);
  void DeMerge(const DataHeroSkill& target);

  // Count up to the maximum, or without end where that is 0. False without a maximum.
  bool IncreaseCustomCount(int maxCount) { return Increase(CustomCount, maxCount); }
  bool IncreaseCustomCount2(int maxCount) { return Increase(CustomCount2, maxCount); }
  void ResetCustomCount2() { CustomCount2 = 0; }

  bool IsMaxLevel() const { return Level >= Master->MaxLevel; }
  bool CheckWeaponLimit(const DataCharacterHero& hero) const;

  std::string Name() const;
  std::string Desc() const;
  std::string Desc2() const;
  std::string FlavorText() const;
  std::string RelicGradeFrame() const { return Master->Grade > 1 ? "Frm_Relic_02" : "Frm_Relic_01"; }

  Row<HeroSkillMaster> Master;
  E_HeroSkillType SkillType{};
  int Level = 1;
  int Price = 0;
  int MergeCount = 0;
  // For skills that count events; the second can start again.
  int CustomCount = 0;
  int CustomCount2 = 0;
  bool IsEnhanced = false;

 private:
  static bool Increase(int& count, int maxCount);
};

}  // namespace Korvane
