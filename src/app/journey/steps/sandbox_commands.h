#pragma once

#include "app/journey/step.h"

namespace Korvane {

// Has the sandbox's server carry out a command (see its GameServer::Obey), and gives the reply. The step
// fails where the server can't.
Task<std::string> CommandServerAsync(Step step, std::vector<std::string> words);
// The same, but nothing where another server is played on, which takes no commands.
Task<std::optional<std::string>> TryCommandAsync(Step step, std::vector<std::string> words);
// Ends all trouble.
Task<> HealServerAsync(Step step);

}  // namespace Korvane
