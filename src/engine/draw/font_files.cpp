/*
 * Lists the font files and starts FreeType, each on first use, and keeps the results for later
 * calls.
 */
#include "engine/draw/font_files.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <cstdlib>

#include "engine/io/files.h"

namespace engine {

// The first file of a name wins, since emplace leaves an existing entry alone: shipped fonts hide
// the user's, and those hide the system's. Files added later aren't noticed.
const std::map<std::string, std::string>& FontFiles() {
  static const auto files = [] {
    std::map<std::string, std::string> found;
    const char* home = std::getenv("HOME");
    for (auto& folder :
         {Files::ShippedFolder() + "/Fonts", std::string(home ? home : "") + "/.local/share/fonts",
          std::string("/usr/local/share/fonts"), std::string("/usr/share/fonts"),
          std::string("/system/fonts")})
      for (auto& file : Files::List(folder, true))
        found.emplace(file.substr(file.rfind('/') + 1), folder + "/" + file);
    return found;
  }();
  return files;
}

FT_Library FontLibrary() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) != 0) throw std::runtime_error("fonts can't be used");
    return made;
  }();
  return library;
}

}  // namespace engine
