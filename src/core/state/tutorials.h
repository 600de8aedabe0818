#pragma once

#include <string>

#include "engine/core/task.h"
#include "master/story_masters.h"

namespace Korvane {

// Which lesson a scene shows next, and which are over.
struct Tutorials {
  // Null where the scene has none for now.
  static Row<TutorialMaster> GetTutorialMaster(const std::string& sceneName);
  // Empty where there is no lesson, or it is none that talks.
  static std::string GetCurrentTutorialScriptName(const std::string& sceneName);
  static int GetCurrentTutorialId(const std::string& sceneName);
  static bool IsTutorial(const std::string& sceneName) {
    return !GetCurrentTutorialScriptName(sceneName).empty();
  }
  // The scene has a tutorial that the player's level has reached, whatever worlds are cleared.
  static bool IsLevelTutorial(const std::string& sceneName);
  static bool IsMandatoryTutorialComplete();

  // Also clears the lessons before a mandatory one, and tells the server. What it didn't hear of is sent with
  // the next one.
  static Task<> SetClearedTutorialIdAsync(int tutorialId);

 private:
  static Task<bool> SendClearedAsync();
};

}  // namespace Korvane
