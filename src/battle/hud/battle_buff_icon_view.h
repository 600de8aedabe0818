#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class DataTimeEffect;

// The buffs and debuffs that act on a side or on an enemy, each as an icon while it lasts.
class BattleBuffIconView : public Component {
  COMPONENT(BattleBuffIconView, Component)
 public:
  Task<> InitializeAsync();
  Task<> SetIconAsync(std::shared_ptr<DataTimeEffect> effect, bool isHero);
  Task<> SetIconAsync(std::string iconName, std::string iconType, std::string effectType, float duration,
                      bool isHero);
};

}  // namespace Korvane
