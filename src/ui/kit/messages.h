#pragma once

#include <string>

#include "engine/core/task.h"
#include "framework/data/util/text_format.h"
#include "framework/framework.h"
#include "framework/presentation/popup/popup_manager.h"

// A word with the player, by the key of its text. Who leaves the scene meanwhile ends what waits for his answer.
namespace Korvane::Ui {

// A line that goes by itself.
void Toast(std::string key, TextArguments arguments = {});
// The same for what has been used up until the next day. After the reset that day begins instead, in the lobby.
void ToastUsedUp(std::string key);
// A dialog with one button.
Task<> TellAsync(std::string_view key, const TextArguments& arguments = {});
Task<> TellAsync(PopupManager::Texts texts);
// True for yes.
Task<bool> AskAsync(std::string_view key, const TextArguments& arguments = {});
Task<bool> AskAsync(PopupManager::Texts texts);

}  // namespace Korvane::Ui
