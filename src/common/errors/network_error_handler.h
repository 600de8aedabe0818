#pragma once

#include "framework/data/network/error.h"
#include "framework/presentation/popup/popup_manager.h"

namespace Korvane {

// What the player sees when a call of the game server or a download fails, and where he goes then.
struct NetworkErrorHandler {
  // Once, at start-up.
  static void InitializeErrorHandler();
  // A part of that: from now on a LostReply that nobody catches brings up a dialog.
  static void TellOfLostReplies();

  static Task<> ShowErrorPopupAsync(Error error, bool isGotoTitle, bool isGotoLobby);
  // The server has not answered. The player stays where he is.
  static Task<> ShowLostReplyAsync();
  // The device has lost its connection: until it is back, or the player closes the notice. One whom a lost reply
  // has just told the same isn't told again.
  static Task<> ShowLostConnectionAsync();
  // After a lost reply to a call that may be sent again: whether to do so. The other way out leads to the title.
  static Task<bool> AskToRepeatAsync();
  // After a lost reply to something that the player pays for, or gets: there is no way on with an account that may
  // be wrong, only to the title.
  static Task<> LogInAnewAsync();
  // The application is too old: to the title, and to the store if the player wants.
  static Task<> ShowErrorVersionPopupAsync(Error error);
  // The account is gone: forgets everything and begins anew.
  static Task<> ShowNotFoundUser(Error error);
  // Whether to try again. The other way out leads to the title.
  static Task<bool> ShowRetryErrorPopupAsync(Error error);
  static Task<bool> ShowRetryFileDownloadErrorPopupAsync(Error error);
};

// Dialogs with the usual titles and buttons.
struct PopupExtension {
  static Task<bool> ShowWarningYesNo(PopupManager& popups, std::string desc);
  static Task<> ShowErrorAsync(PopupManager& popups, std::string desc, uint32_t errorCode);
  static Task<bool> ShowErrorYesNoAsync(PopupManager& popups, std::string desc, uint32_t errorCode);
  // "Retry" or "To the title"; true for the first.
  static Task<bool> ShowRetryErrorAsync(PopupManager& popups, std::string desc, uint32_t errorCode);
  // For who has to go on only once the player has heard all about a failed call.
  static Task<> DialogsClosedAsync();
};

}  // namespace Korvane
