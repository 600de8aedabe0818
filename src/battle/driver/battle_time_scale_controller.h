#pragma once

namespace Korvane {

// Slows and stops the time of a battle, for all or for one side.
class BattleTimeScaleController {
 public:
  // Everything is slow for so many real seconds, since the player was hurt.
  void PlayerDamage(float stopTime);
};

}  // namespace Korvane
