#pragma once

#include <string>

namespace Korvane {

class GoCharacterHero;

// Finds out why a hero has died.
struct BattleGameOverAnalyzer {
  // The text of the most important cause among those of its last damage.
  static std::string Analyze(const GoCharacterHero& hero);
};

}  // namespace Korvane
