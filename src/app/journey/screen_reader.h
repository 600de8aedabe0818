#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// What somebody who looks at the screen would say of it.

// The root of the present scene; null while there is none.
Object* SceneOnScreen();
// Those that are shown, the newest last.
std::vector<Object*> PopupsOnScreen();
// All readable texts without their tags, in the order in which they are drawn.
std::vector<std::string> TextsOnScreen();

// Where to touch an element: one that has this name or shows this text, in the newest popup or else anywhere.
// What has to be scrolled to is brought into view. Nothing where there is none, or where something covers it.
std::optional<glm::vec2> FindOnScreen(std::string_view nameOrText);

// Scene, popups and texts, for a message.
std::string DescribeScreen();

}  // namespace Korvane
