#include "ui/kit/messages.h"

#include "common/localization/localize.h"
#include "core/app.h"
#include "core/session/session.h"

namespace Korvane {
namespace {

std::string MessageOf(std::string_view key, const TextArguments& arguments) {
  return arguments.empty() ? Localize::Get(key) : Localize::Get(key, arguments);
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
  return App::Popup->ShowOkAsync(MessageOf(key, arguments));
}

Task<bool> Ui::AskAsync(std::string_view key, const TextArguments& arguments) {
  return App::Popup->ShowYesNoAsync(MessageOf(key, arguments));
}

}  // namespace Korvane
