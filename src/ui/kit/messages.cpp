/*
 * Turns text keys into toasts and dialogs on the app's popup manager. The dialogs go through one
 * helper, which ties the wait for an answer to the scene they were opened in.
 */
#include "ui/kit/messages.h"

#include "common/localization/localize.h"
#include "core/app.h"
#include "core/session/session.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {
namespace {

std::string MessageOf(std::string_view key, const TextArguments& arguments) {
  return arguments.empty() ? Localize::Get(key) : Localize::Get(key, arguments);
}

// Ends as an opened popup does: not at all for who has left.
template <class Answer>
Task<Answer> ShowHereAsync(Task<Answer> (PopupManager::*show)(PopupManager::Texts),
                           PopupManager::Texts texts) {
  // Taken before the dialog opens, so that leaving the scene while it is open counts.
  auto stay = SceneManager::Stay();
  stay.Check();
  co_return co_await stay.WaitOut(std::invoke(show, *App::Popup, std::move(texts)));
}

}  // namespace

void Ui::Toast(std::string key, TextArguments arguments) {
  App::Popup->ShowToastMessage(std::move(key), std::move(arguments));
}

void Ui::ToastUsedUp(std::string key) {
  Session::EndWithTheDay();
  Toast(std::move(key));
}

Task<> Ui::TellAsync(std::string_view key, const TextArguments& arguments) {
  // The text is looked up before any waiting starts, so the key and the arguments needn't outlive
  // this call.
  return TellAsync({.desc = MessageOf(key, arguments)});
}

Task<> Ui::TellAsync(PopupManager::Texts texts) {
  return ShowHereAsync(&PopupManager::ShowOkAsync, std::move(texts));
}

Task<bool> Ui::AskAsync(std::string_view key, const TextArguments& arguments) {
  return AskAsync({.desc = MessageOf(key, arguments)});
}

Task<bool> Ui::AskAsync(PopupManager::Texts texts) {
  // The popup method passed here also sets the type of the answer, bool in this case.
  return ShowHereAsync(&PopupManager::ShowYesNoAsync, std::move(texts));
}

}  // namespace Korvane
