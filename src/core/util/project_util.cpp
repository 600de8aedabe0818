#include "core/util/project_util.h"

#include "engine/core/text.h"

namespace Korvane {

std::string ProjectUtil::CheckString(std::string_view text) {
  return ReplaceAll(ReplaceAll(std::string(text), "//", "/"), "\\n", "\n");
}

}  // namespace Korvane
