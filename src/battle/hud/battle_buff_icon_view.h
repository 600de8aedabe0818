#pragma once

#include "engine/ui/image.h"
#include "framework/framework.h"

namespace Korvane {

class DataTimeEffect;
class FlickerImage;

// The buffs and debuffs that act on a side or on an enemy, each as an icon while it lasts. Buffs stand first.
class BattleBuffIconView : public Component {
  COMPONENT(BattleBuffIconView, Component)
  SETTINGS((Ptr<Image>, _iconBase),  // of heroes, who see each effect's own icon
           (Ptr<Image>, _iconBuffBase), (Ptr<Image>, _iconDebuffBase),  // of enemies
           (Ptr<Object>, _plus))                                        // shown while icons wait for a place
 public:
  Task<> InitializeAsync();
  // The task ends when the icon is there. The same effect once more begins its icon's time anew.
  Task<> SetIconAsync(Shared<DataTimeEffect> effect, bool isHero);
  Task<> SetIconAsync(std::string iconName, std::string iconType, std::string effectType, float duration,
                      bool isHero);
  // Its effect has ended before its time.
  void EndIcon(const std::string& effectType);
  // Removes all icons, before the bar serves another enemy.
  void Clear();

 private:
  Image* MakeIcon(const std::string& kind, bool isHero);
  void ShowWaitingIcon();
  void ShowPlus();
  int _limit = 0;
  std::map<std::string, Ptr<FlickerImage>> _iconDict;  // by effect
};

}  // namespace Korvane
