#pragma once

#include "data/enums/game_enums.h"
#include "engine/core/living.h"
#include "framework/framework.h"

namespace Korvane {

class DataHeroSkill;
class DataMissileSkill;
class GoCharacterHero;
class HeroSkillApplyHandler;

// The skills of one hero in a battle, its own and those picked during the run.
class HeroSkillManager {
 public:
  using HeroSkills = std::vector<std::shared_ptr<DataHeroSkill>>;

  explicit HeroSkillManager(GoCharacterHero& hero);
  ~HeroSkillManager();

  // Copies of one skill become one of a higher level.
  static HeroSkills MergeSkills(const HeroSkills& skills);

  void Initialize(const HeroSkills& selectSkills);
  void Reset();
  // Null where it can't be applied.
  std::shared_ptr<HeroSkillApplyHandler> ApplySkill(std::shared_ptr<DataHeroSkill> data, bool isFirstApply);
  void AddSkillByRelic(std::shared_ptr<DataHeroSkill> data);
  void RemoveSkillByRelic(std::shared_ptr<DataHeroSkill> data);
  void RemoveSkill(const std::shared_ptr<DataHeroSkill>& data);
  // The first of that type, or null.
  std::shared_ptr<HeroSkillApplyHandler> GetHeroSkillApplyHandlerByType(E_HeroSkillType type) const;
  void SetEnhanceByType(E_HeroSkillType type, bool isEnhanced);

  const HeroSkills& Skills() const { return _skills; }
  std::vector<std::shared_ptr<DataMissileSkill>> GetMissileSkills();
  void UpdateMissileSkills();
  float MissileScaleModifier = 1;

 private:
  Ptr<GoCharacterHero> _targetHero;
  HeroSkills _skills;
};

}  // namespace Korvane
