#pragma once

#include "battle/battle_enums.h"
#include "engine/object/object.h"

namespace Korvane {

class GoCharacterBase;

// Something to pick up. It is thrown each time it is shown, and waits where it lands.
class GoDropItem : public Component {
  COMPONENT(GoDropItem, Component)
  SETTINGS((float, _distanceCheck), (bool, _randomDropPosition, true))
 public:
  Subject<Ptr<GoCharacterBase>> OnGet;  // who took it

  // Units a second.
  Task<> MoveToPlayerAsync(float moveSpeed, bool ignoreLiftUp, bool ignoreRotation);
  // From so far away it flies to the player by itself.
  void SetDistanceCheck(float distance) { _distanceCheck = distance; }
  // Stays visible in fog.
  void EnableLightFog();

  E_FieldDropType FieldDropType = E_FieldDropType::All;
  int CustomValue() const { return _customValue; }
  void SetCustomValue(int value) { _customValue = value; }

 private:
  int _customValue = 0;
};

}  // namespace Korvane
