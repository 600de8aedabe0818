#pragma once

#include <string>

#include "app/journey/step.h"

namespace Korvane {

// The kind is "scene", "popup", "text", "element" or "event".
bool IsThere(std::string_view kind, const std::string& what);
// Into the journey's folder. A raw text key or an unfilled placeholder in it is a fault.
Task<> TakePictureAsync(Step step, std::string file);

}  // namespace Korvane
