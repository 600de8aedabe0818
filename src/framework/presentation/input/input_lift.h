#pragma once

#include <functional>

namespace Tarsel {

// Frees the input for a question on which those who hold it depend. Once the player has answered, the result gives it
// back to all who still do, unless a forced release has come meanwhile:
//
//   auto holdAgain = LiftInputBlocks();
//   if (co_await popups.AskErrorAsync(texts, code)) holdAgain();
[[nodiscard]] std::function<void()> LiftInputBlocks();

}  // namespace Tarsel
