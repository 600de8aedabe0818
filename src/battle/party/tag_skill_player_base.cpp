#include "battle/party/tag_skill_player_base.h"

namespace Korvane {

#define NOT_YET                              \
  {                                          \
    throw std::logic_error("not built yet"); \
  }

Task<std::shared_ptr<TagSkillPlayerBase>> TagSkillPlayerBase::GenerateAsync(
    Ptr<GoCharacterHero>) NOT_YET Task<> TagSkillPlayerBase::PlayAsync() NOT_YET
    std::vector<DataMissileScript::DataEntity> TagSkillPlayerBase::GetMissileScriptEntities() const NOT_YET
    void TagSkillPlayerBase::AddParamBonus(const std::string&, int) NOT_YET
    void TagSkillPlayerBase::RemoveParamBonus(const std::string&, int) NOT_YET
    void TagSkillPlayerBase::CleanUp() NOT_YET

}  // namespace Korvane
