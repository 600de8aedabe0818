/*
 * Keeps the next awaited reset in the preferences and reports once when the clock has reached it.
 */
#include "common/missions/mission_manager.h"

#include "engine/io/preferences.h"

namespace Korvane {

bool MissionManager::UpdateTimestamp(DateTime now) {
  const std::string key = "DailyMissionTimeStamp";
  DateTime awaitedReset;
  bool isStored = DateTime::Parse(Preferences::GetString(key), awaitedReset);
  if (isStored && now < awaitedReset) return false;
  Preferences::SetString(key, ServerTime::ResetAfter(now).Format());
  // Without a readable stored time, nothing was awaited, so no reset is reported.
  return isStored;
}

}  // namespace Korvane
