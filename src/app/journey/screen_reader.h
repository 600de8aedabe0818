#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/object/object.h"
#include "framework/presentation/popup/popup_base.h"
#include "framework/presentation/popup/waiting_popup.h"

namespace Korvane {

// What somebody who looks at the screen would say of it.

// The root of the present scene; null while there is none.
Object* SceneOnScreen();
bool IsScene(std::string_view name);
// The entry, the title or the download.
bool IsAtStart();
// The popups that are shown, the newest last.
std::vector<Object*> PopupsOnScreen();
bool IsPopupShown(std::string_view name);
// The root of what waits for the player: the newest popup, or else the scene; null while one makes way for another.
Object* ScreenInFront();

// All readable texts without their tags, in the order in which they are drawn.
std::vector<std::string> TextsOnScreen();
std::vector<std::string> TextsIn(const Object& element);
// The text holds the key of a text, or a placeholder that nobody has filled.
bool IsUnfinished(std::string_view text);

// Its name with those of all above it, from the root on.
std::string PathOf(const Object& element);

// Nothing keeps touches from the screen: no block, no cover.
bool IsInputFree();
// Moreover no scene loads, and nobody waits for the server.
bool IsAtRest();

// The shown elements that a path names (see journey.h), those of the newest popup first.
std::vector<Object*> ElementsOnScreen(std::string_view path);
// Where to touch it; nothing where something covers it.
std::optional<glm::vec2> TouchPlaceOf(const Object& element);
// The same for the first such element that can be touched. What has to be scrolled to is brought into view.
std::optional<glm::vec2> FindOnScreen(std::string_view path);
// What would answer a tap if nothing covered it, and what would now.
std::vector<Object*> ControlsInTree();
std::vector<Object*> ControlsOnScreen();

// Scene, popups, controls and texts, for a message.
std::string DescribeScreen();

}  // namespace Korvane
