#pragma once

#include "scenes/dialogue/dialogue_tree.h"

namespace Korvane {

// Reads a script, which docs/scripts.md explains. Throws FormatError, which names the line.
DialogueTree ReadDialogueScript(std::string name, std::string_view text);

// Throws where there is none.
Task<DialogueTree> LoadDialogueScriptAsync(std::string path);

}  // namespace Korvane
