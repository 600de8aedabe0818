#pragma once

#include "data/characters/stats.h"

namespace Korvane {

// What the hero or equipment of that type, rarity and grade is worth at a level, before anything else counts.
float GetBaseBattlePower(std::string_view type, std::string_view rarity, int grade, int level, int maxLevel);

// What stats are worth. The evasion added first differs for heroes and equipment, and with it the last digit.
float GetStatBattlePower(const Stats& stats, bool isMissileEvasionFirst);

}  // namespace Korvane
