#pragma once

#include <map>
#include <string>

struct FT_LibraryRec_;

namespace engine {

// The paths of the files in the application's and the system's font folders, by file name.
const std::map<std::string, std::string>& FontFiles();

// What opens them. Throws std::runtime_error where it can't be started.
FT_LibraryRec_* FontLibrary();

}  // namespace engine
