#pragma once

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

bool IsLessonRunning();
// Does what the lesson asks for now: reads on, or presses what lies in the light. False for nothing.
Task<bool> FollowLessonAsync();
// Reads on in a story, and takes its first option.
Task<> ReadStoryAsync();
// Skips a story or the first battle, and gives a new player a name. False where none of these is on screen.
Task<bool> HurryThroughFirstHourAsync();

}  // namespace Korvane
