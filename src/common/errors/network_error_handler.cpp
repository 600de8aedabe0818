/*
 * Turns failed calls, lost replies and failed downloads into dialogs, and the player's answers
 * into a retry, a scene move or staying. InitializeErrorHandler assigns handlers to error codes,
 * and AnswerLostReply picks the dialog for a LostReply that nobody caught. The time in lossToldAt
 * and the texts of the open dialogs keep the same loss from being told twice.
 */
#include "common/errors/network_error_handler.h"

#include "common/localization/localize.h"
#include "common/navigation/scene_move.h"
#include "common/presenter/scopes.h"
#include "core/analytics/service_settings.h"
#include "core/app.h"
#include "data/enums/error_code.h"
#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/network/base_request.h"
#include "framework/data/network/lost_replies.h"
#include "framework/data/save/save_data.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/input/input_lift.h"
#include "framework/presentation/popup/popup_system.h"
#include "framework/upward.h"
#include "master/reward_masters.h"

namespace Korvane {
namespace {

enum class Way { Stay, Title, Lobby };

void Go(Way way) {
  if (way == Way::Stay) return;
  if (App::LoadingScreenFader) App::LoadingScreenFader->FadeOut().Forget();
  if (way == Way::Title) SceneMove::ToTitle();
  if (way == Way::Lobby) SceneMove::ToLobby();
}

// The code's own text, or the common one with the code in it.
std::string TextOf(uint32_t code) {
  auto key = fmt::format("SYSTEM_ERROR_NETWORK_CODE_{}", code);
  // A key without a text comes back unchanged, so a difference means that there is one. A code 7
  // without its own text gets the common text with 7 in it.
  auto known = Localize::Get(key) != key;
  // This text also serves screens, which name in it what is lacking.
  if (known && code == static_cast<uint32_t>(ErrorCode::ERROR_NOT_ENOUGHT_ONYX))
    return Localize::Get(key, {Localize::Get(ItemMaster::OfType("Onyx")->NameKey)});
  return Localize::Get(known ? key : "SYSTEM_ERROR_NETWORK_COMMON", {code});
}

// When the player last closed the notice of a lost reply.
double lossToldAt = -std::numeric_limits<double>::infinity();

std::string TextOfLoss() { return Localize::Get("SYSTEM_ERROR_NETWORK_CONNECT"); }
std::string TextOfNewLogin() { return Localize::Get("SYSTEM_ERROR_NETWORK_LOG_IN_ANEW"); }
std::string TextOfLossInBattle() { return Localize::Get("UI_BATTLE_CALL_FAILED"); }
std::string TextOfLostFile() { return Localize::Get("SYSTEM_ERROR_FILE_DOWNLOAD"); }

// Recognises a notice by the text that it shows, not by its code. The text of a further kind of
// loss notice has to be added to the comparison, or a second dialog may open over it.
bool IsLossShown() {
  return std::ranges::any_of(App::Popup->OpenPopups(), [](auto& popup) {
    auto* dialog = dynamic_cast<PopupSystem*>(popup.Get());
    if (!dialog || !dialog->_desc) return false;
    auto& text = dialog->_desc->text;
    return text == TextOfLoss() || text == TextOfNewLogin() || text == TextOfLossInBattle() ||
           text == TextOfLostFile();
  });
}

ErrorHandler Reaction(Way way) {
  return [way](const Error& error) {
    NetworkErrorHandler::ShowErrorPopupAsync(error, way == Way::Title, way == Way::Lobby).Forget();
  };
}

Task<> OfferNewLoginAsync() {
  constexpr uint32_t outOfDate = UINT32_MAX - 1;  // no code of the server's
  auto question = Localize::Get("SYSTEM_ERROR_NETWORK_OUT_OF_DATE");
  if (co_await PopupExtension::ShowErrorYesNoAsync(*App::Popup, question, outOfDate)) Go(Way::Title);
}

// After a lost reply a refusal may mean that the client's account is out of date. Nothing was paid by the lost call,
// and the refusal may come in a battle that a login would end, so the player may stay. A name that the server dislikes
// says nothing about the account.
Task<> TellOfRefusalAsync(Error error) {
  using enum ErrorCode;
  auto code = static_cast<ErrorCode>(error.Code);
  // The login is offered once this dialog is closed, so the two questions don't overlap.
  co_await NetworkErrorHandler::ShowErrorPopupAsync(error, false, false);
  bool isAboutName = code == ERROR_IGNORE_WORD || code == ERROR_ALREADY_EXIST_NICKNAME ||
                     code == ERROR_TEAM_NAME_VERIFY_WRONG;
  if (!isAboutName && LostReplies::Any()) co_await OfferNewLoginAsync();
}

// The question has taken the sign away. What waited for its answer may take long.
Task<> ShowLoadingWhileHeldAsync() {
  if (!InputBlockController::IsBlocking()) co_return;
  // Held by a local variable, so the sign lasts until the wait below is over.
  auto sign = HoldLoadingSign();
  co_await While(&InputBlockController::IsBlocking);
}

// The input blocks are lifted while the question is open, or the player could not answer. On a
// retry they are put back, because the interrupted work goes on; on the way to the title they stay
// lifted.
Task<bool> RetryOrGoToTitleAsync(std::string text, uint32_t code) {
  auto holdAgain = LiftInputBlocks();
  bool again = co_await PopupExtension::ShowRetryErrorAsync(*App::Popup, std::move(text), code);
  if (again)
    holdAgain();
  else
    Go(Way::Title);
  co_return again;
}

// Hears the failures that nobody has caught.
bool AnswerLostReply(const std::exception& error) {
  auto* lost = dynamic_cast<const LostReply*>(&error);
  if (!lost || !App::Popup) return false;
  LogWarning("A request got no usable reply: {}", error.what());
  // With IfLost::Nothing there is just the log entry, and the error still counts as answered.
  if (lost->Next == IfLost::LogInAnew)
    NetworkErrorHandler::LogInAnewAsync().Forget();
  else if (lost->Next != IfLost::Nothing)
    NetworkErrorHandler::ShowLostReplyAsync().Forget();
  return true;
}

void React(std::initializer_list<uint32_t> codes, const ErrorHandler& handler) {
  for (auto code : codes) BaseRequest::AddErrorHandler(code, handler);
}

}  // namespace

void NetworkErrorHandler::InitializeErrorHandler() {
  constexpr uint32_t notFound = 404;  // of HTTP
  React({1, 2, 3, 4, 5, 7, 11, 101, 103, 104, 110, 999, notFound}, Reaction(Way::Title));
  React({8, 9, 10}, [](const Error& error) { ShowErrorVersionPopupAsync(error).Forget(); });
  React({6016, 8016}, Reaction(Way::Lobby));
  // Unlike the handlers around it, this one gives back an answer: whether to send the call again.
  BaseRequest::AddErrorHandler(0, &ShowRetryErrorPopupAsync, -1);
  // Has to come last. It gives the default reaction to codes that have no handler yet, so a code
  // with a reaction of its own must be registered before this loop.
  for (auto code : EnumValues<ErrorCode>())
    if (!BaseRequest::CheckForErrorHandler(static_cast<uint32_t>(code)))
      React({static_cast<uint32_t>(code)}, [](const Error& error) { TellOfRefusalAsync(error).Forget(); });
  FileDownloader::RetryConfirm = &ShowRetryFileDownloadErrorPopupAsync;
  TellOfLostReplies();
}

void NetworkErrorHandler::TellOfLostReplies() {
  // The initialiser of a static runs once, so a repeated call doesn't add the listener again.
  [[maybe_unused]] static const bool isListening = (AddAnsweredError(&AnswerLostReply), true);
}

Task<> NetworkErrorHandler::ShowErrorPopupAsync(Error error, bool isGotoTitle, bool isGotoLobby) {
  // A block left over from the failed call would keep the player from closing the dialog.
  InputBlockController::ForceRelease();
  co_await PopupExtension::ShowErrorAsync(*App::Popup, TextOf(error.Code), error.Code);
  // The title wins if both flags are set; with neither the player stays.
  Go(isGotoTitle ? Way::Title : isGotoLobby ? Way::Lobby : Way::Stay);
}

Task<> NetworkErrorHandler::ShowLostReplyAsync() {
  // The made-up codes count down from here: the others in use are 1, 2 and 3 less. A new one needs
  // a value of its own.
  constexpr uint32_t noReply = UINT32_MAX;  // no code of the server's
  InputBlockController::ForceRelease();
  // If a notice is open already, this waits for its end instead of opening a second one. Either
  // way the caller goes on once the player has closed it.
  if (IsLossShown())
    co_await While(&IsLossShown);
  else
    co_await PopupExtension::ShowErrorAsync(*App::Popup, TextOfLoss(), noReply);
  // Taken when the notice closes, not when it opens, so a long look at it doesn't use up the
  // seconds in ShowLostConnectionAsync.
  lossToldAt = Time::Now(Clock::Unscaled);
}

Task<> NetworkErrorHandler::ShowLostConnectionAsync() {
  constexpr double noticingSeconds = 20;  // which the watch on the connection may need
  // A notice closed 5 seconds ago keeps this one away, one closed 25 seconds ago doesn't. Before
  // the first notice lossToldAt is minus infinity, so the difference is infinite and nothing is
  // held back.
  bool isKnown =
      !LostReplies::HasLineHeldSince() && Time::Now(Clock::Unscaled) - lossToldAt < noticingSeconds;
  if (isKnown || IsLossShown()) co_return;
  co_await App::Popup->ShowErrorAsync(Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT), TextOfLoss());
}

Task<> NetworkErrorHandler::LogInAnewAsync() {
  constexpr uint32_t unknownDeed = UINT32_MAX - 2;  // no code of the server's
  InputBlockController::ForceRelease();
  // Leaves no choice: however the dialog is closed, the move to the title follows.
  co_await App::Popup->ShowErrorAsync(
      {.desc = TextOfNewLogin(), .yes = Localize::Get(E_Localize::SYSTEM_POPUP_GO_TO_TITLE)}, unknownDeed);
  lossToldAt = Time::Now(Clock::Unscaled);
  Go(Way::Title);
}

Task<bool> NetworkErrorHandler::AskToRepeatAsync() {
  constexpr uint32_t unknownSetting = UINT32_MAX - 3;  // no code of the server's
  bool again = co_await RetryOrGoToTitleAsync(TextOfLoss(), unknownSetting);
  lossToldAt = Time::Now(Clock::Unscaled);
  // On false the move to the title has already begun, so the caller just has to give up its call.
  co_return again;
}

Task<> NetworkErrorHandler::ShowErrorVersionPopupAsync(Error error) {
  InputBlockController::ForceRelease();
  bool yes = co_await PopupExtension::ShowErrorYesNoAsync(*App::Popup, TextOf(error.Code), error.Code);
  // Both answers lead to the title; a yes opens the store page as well.
  Go(Way::Title);
  if (yes) Device::OpenAddress(ServiceSettings::Instance().StorePage);
}

Task<> NetworkErrorHandler::ShowNotFoundUser(Error error) {
  InputBlockController::ForceRelease();
  co_await PopupExtension::ShowErrorAsync(*App::Popup, Localize::Get("SYSTEM_ERROR_NETWORK_NOT_FOUND_USER"),
                                          error.Code);
  // Erased before the move, so that the title doesn't start with the old account's data.
  SaveDataManager::DeleteAll();
  Go(Way::Title);
}

Task<bool> NetworkErrorHandler::ShowRetryErrorPopupAsync(Error error) {
  return RetryOrGoToTitleAsync(TextOf(error.Code), error.Code);
}

Task<bool> NetworkErrorHandler::ShowRetryFileDownloadErrorPopupAsync(Error error) {
  bool again = co_await RetryOrGoToTitleAsync(TextOfLostFile(), error.Code);
  // The blocks are back by now, which the called function tests first. It isn't awaited, as the
  // download can't start again before this returns.
  if (again) ShowLoadingWhileHeldAsync().Forget();
  co_return again;
}

Task<bool> PopupExtension::ShowWarningYesNo(PopupManager& popups, std::string desc) {
  return popups.ShowYesNoAsync(
      {.title = Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_WARNING), .desc = std::move(desc)});
}

Task<> PopupExtension::ShowErrorAsync(PopupManager& popups, std::string desc, uint32_t errorCode) {
  return popups.ShowErrorAsync({.desc = std::move(desc)}, errorCode);
}

Task<bool> PopupExtension::ShowErrorYesNoAsync(PopupManager& popups, std::string desc, uint32_t errorCode) {
  return popups.AskErrorAsync({.desc = std::move(desc)}, errorCode);
}

Task<bool> PopupExtension::ShowRetryErrorAsync(PopupManager& popups, std::string desc, uint32_t errorCode) {
  return popups.AskErrorAsync({.desc = std::move(desc),
                               .yes = Localize::Get(E_Localize::SYSTEM_POPUP_RETRY),
                               .no = Localize::Get(E_Localize::SYSTEM_POPUP_GO_TO_TITLE)},
                              errorCode);
}

Task<> PopupExtension::DialogsClosedAsync() {
  auto isDialog = [](auto& popup) { return dynamic_cast<PopupSystem*>(popup.Get()) != nullptr; };
  do {
    // Waits before the first look too, so that a dialog which opens a moment after the failure is
    // noticed. One that follows another within 0.1 seconds prolongs the wait. Unscaled time keeps
    // this going while the game's time stands still.
    co_await Delay(0.1, Clock::Unscaled);
  } while (std::ranges::any_of(App::Popup->OpenPopups(), isDialog));
}

}  // namespace Korvane
