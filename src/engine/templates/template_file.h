#pragma once

#include "engine/reflect/value.h"
#include "engine/templates/template.h"

namespace engine {

// What a file describes, asleep. Mistakes in it are logged, and the rest stands.
Keep<Object> ReadTemplate(const Value& description, const std::string& path);

}  // namespace engine
