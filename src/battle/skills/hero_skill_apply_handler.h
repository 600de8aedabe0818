#pragma once

namespace Korvane {

// What one skill does for its hero, for as long as the hero has it.
class HeroSkillApplyHandler {
 public:
  virtual ~HeroSkillApplyHandler() = default;
};

}  // namespace Korvane
