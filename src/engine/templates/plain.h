#pragma once

#include "engine/templates/template.h"

namespace engine {

// The template at that path; where there is no file, a plain one made from the settings of the component
// class that the path ends with. Null for neither.
std::shared_ptr<Template> LoadTemplate(const std::string& path);

// Only the plain ones. An asset loader asks it last.
AssetSource& PlainTemplates();

}  // namespace engine
