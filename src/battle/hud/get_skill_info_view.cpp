#include "battle/hud/get_skill_info_view.h"

namespace Korvane {

REGISTER_COMPONENT(GetSkillInfoView);

void GetSkillInfoView::Add(std::shared_ptr<DataHeroSkill>) { throw std::logic_error("not built yet"); }
void GetSkillInfoView::Refresh(std::vector<std::shared_ptr<DataHeroSkill>>) {
  throw std::logic_error("not built yet");
}
Task<> GetSkillInfoView::ShowAsync(std::shared_ptr<DataHeroSkill>) {
  throw std::logic_error("not built yet");
}

}  // namespace Korvane
