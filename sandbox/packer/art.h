#pragma once

#include "source_table.h"

namespace Korvane {

// The game can show all pictures. Those that atlases and sprites name are there, and hold the rectangles that are cut
// out of them. The sheets of icons and of looks can be read.
void CheckArt(const std::string& content, Complaints& complaints);

// Warns of files that nothing reads: of another format, with capital letters in their extension, or in a folder that
// isn't packed.
void NameUnreadFiles(const std::string& content);

// Warns of heroes who lack a film of their tag skill or their summons.
void NameMissingFilms(const std::string& content, const SourceTable& heroes);

}  // namespace Korvane
