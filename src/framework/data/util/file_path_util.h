#pragma once

#include <string>

#include "engine/core/text.h"
#include "framework/framework.h"

namespace Tarsel {

// Paths as every system writes them, with slashes.
struct FilePathUtil {
  static std::string ReplaceSeparatorToSlash(const std::string& path) {
    return ReplaceAll(ReplaceAll(path, "¥¥", "/"), "\\", "/");
  }
  // Without the last part; empty where there is only one.
  static std::string GetDirectoryName(const std::string& path) {
    auto slashed = ReplaceSeparatorToSlash(path);
    auto end = slashed.rfind('/');
    return end == slashed.npos ? "" : slashed.substr(0, end);
  }
};

}  // namespace Tarsel
