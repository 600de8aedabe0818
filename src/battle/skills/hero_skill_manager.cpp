#include "battle/skills/hero_skill_manager.h"

namespace Korvane {

#define NOT_YET                              \
  {                                          \
    throw std::logic_error("not built yet"); \
  }

HeroSkillManager::HeroSkillManager(GoCharacterHero&) NOT_YET HeroSkillManager::~HeroSkillManager() = default;
void HeroSkillManager::Initialize(const HeroSkills&) NOT_YET void HeroSkillManager::Reset() NOT_YET
    std::shared_ptr<HeroSkillApplyHandler> HeroSkillManager::ApplySkill(std::shared_ptr<DataHeroSkill>,
                                                                        bool) NOT_YET
    void HeroSkillManager::AddSkillByRelic(std::shared_ptr<DataHeroSkill>) NOT_YET
    void HeroSkillManager::RemoveSkillByRelic(std::shared_ptr<DataHeroSkill>) NOT_YET
    void HeroSkillManager::RemoveSkill(const std::shared_ptr<DataHeroSkill>&) NOT_YET
    std::shared_ptr<HeroSkillApplyHandler> HeroSkillManager::GetHeroSkillApplyHandlerByType(
        E_HeroSkillType) const NOT_YET void HeroSkillManager::SetEnhanceByType(E_HeroSkillType, bool)
        NOT_YET std::vector<std::shared_ptr<DataMissileSkill>> HeroSkillManager::GetMissileSkills() NOT_YET
    void HeroSkillManager::UpdateMissileSkills() NOT_YET

    HeroSkillManager::HeroSkills HeroSkillManager::MergeSkills(const HeroSkills&) NOT_YET

}  // namespace Korvane
