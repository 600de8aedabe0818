#pragma once

#include "battle/room/battle_enums.h"
#include "engine/core/loop.h"

namespace Korvane {

// Time as each side of a battle has it: the game's own, slowed or stopped for that side alone.
struct BattleTime {
  // The game's, in a physics step the step.
  static float DeltaTime() { return Time::Delta(); }
  static float GetDeltaTime(E_Team team) {
    return team == _actingTeam ? _actingDelta : Time::Delta() * GetTimeScale(team);
  }
  static float GetTimeScale(E_Team team) { return _scales[static_cast<size_t>(team)]; }
  // Seconds from one thought of a slowed side to the next; 0 while it stands still.
  static float GetFixedTickTime(E_Team team);

  // Who thinks less often than each frame does so for all the time since he last did: while this lives, that is
  // the delta of his side.
  class Acting {
   public:
    Acting(E_Team team, float sinceLast) {
      _actingTeam = team;
      _actingDelta = sinceLast;
    }
    ~Acting() { _actingTeam = std::nullopt; }
    Acting(const Acting&) = delete;
    Acting& operator=(const Acting&) = delete;
  };

  // Waits so many seconds of that side's time.
  static Task<> Delay(E_Team team, float seconds);

  static void ClearTimeScale() { _scales = {1, 1, 1}; }

 private:
  friend class BattleTimeScaleController;
  friend class BattleTest;

  static void SetTimeScale(E_Team team, float scale) { _scales[static_cast<size_t>(team)] = scale; }

  inline static std::array<float, 3> _scales{1, 1, 1};
  inline static std::optional<E_Team> _actingTeam;
  inline static float _actingDelta = 0;
};

}  // namespace Korvane
