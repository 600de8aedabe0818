#pragma once

#include "engine/object/object.h"

namespace Korvane {

class DataHeroSkill;

// Presents new skills, one after another.
class GetSkillInfoView : public Component {
  COMPONENT(GetSkillInfoView, Component)
 public:
  void Add(std::shared_ptr<DataHeroSkill> skill);
  // These instead of all that wait.
  void Refresh(std::vector<std::shared_ptr<DataHeroSkill>> skills);
  // Those that wait, and this one if there is one, until none is left.
  Task<> ShowAsync(std::shared_ptr<DataHeroSkill> skill = nullptr);
  void Show() { ShowAsync().Forget(); }
};

}  // namespace Korvane
