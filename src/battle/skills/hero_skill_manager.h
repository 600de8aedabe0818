#pragma once

#include <optional>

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
  using HeroSkills = std::vector<Shared<DataHeroSkill>>;
  using Handler = Shared<HeroSkillApplyHandler>;

  explicit HeroSkillManager(GoCharacterHero& hero);
  ~HeroSkillManager();

  // For a room, with what the run has brought so far.
  void Initialize(const HeroSkills& selectSkills);
  void Reset();
  // Null where it can't be applied.
  Handler ApplySkill(Shared<DataHeroSkill> data, bool isFirstApply);
  void AddSkillByRelic(Shared<DataHeroSkill> data, bool isFirstApply = true);
  void RemoveSkillByRelic(Shared<DataHeroSkill> data);
  // Whatever depends on the number of relics or on other skills.
  void Recount();
  // Takes one copy away from the list, not what it does.
  void RemoveSkill(const Shared<DataHeroSkill>& data);
  // The first of that type, or null.
  Handler GetHeroSkillApplyHandlerByType(E_HeroSkillType type) const;
  void SetEnhanceByType(E_HeroSkillType type, bool isEnhanced);  // also those that come later

  // Copies; the same skill twice is one of a higher level.
  static HeroSkills MergeSkills(const HeroSkills& skills);
  static void TryAddList(HeroSkills& list, const DataHeroSkill& target);

  const HeroSkills& Skills() const { return _skills; }
  const std::vector<Handler>& Handlers() const { return _applyHandlerList; }
  const std::vector<Shared<DataMissileSkill>>& GetMissileSkills();
  void UpdateMissileSkills();
  float MissileScaleModifier = 1;  // of the hero's range

 private:
  // Makes room for the new one; false where the rival is as good.
  bool Replace(const Handler& rival, const HeroSkillApplyHandler& handler);
  // What that one brings along, for this hero.
  void AddExtraSkillOf(const HeroSkillApplyHandler& handler, bool isFirstApply);
  void JoinLevels();

  Ptr<GoCharacterHero> _targetHero;
  HeroSkills _skills;
  std::vector<Handler> _applyHandlerList;  // in the order of their application
  std::set<E_HeroSkillType> _enhancedTypes;
  std::optional<std::vector<Shared<DataMissileSkill>>> _cachedMissileSkills;
};

}  // namespace Korvane
