/*
 * Turns a side's time scale into tick lengths and waits.
 */
#include "battle/room/battle_time.h"

namespace Korvane {

float BattleTime::GetFixedTickTime(E_Team team) {
  float scale = GetTimeScale(team);
  return scale == 0 ? 0 : Time::StepLength() / scale;
}

Task<> BattleTime::Delay(E_Team team, float seconds) {
  // Read anew each frame; at scale 0 the wait stands still.
  for (float passed = 0; passed < seconds; passed += GetDeltaTime(team)) co_await NextFrame();
}

}  // namespace Korvane
