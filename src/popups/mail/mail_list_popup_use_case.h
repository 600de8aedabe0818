#pragma once

#include "ui/kit/popup_kit.h"
#include "userdata/missions/mail_model.h"

namespace Korvane {

// The mailbox. Results are nothing where the request's ErrorHandler took the error.
struct MailListPopupUseCase {
  using MailIds = std::vector<int64_t>;

  static Task<> ShowMailListPopupAsync();
  // Those that were never collected come first.
  static Task<std::optional<std::vector<MailModel>>> GetMailListAsync();
  // Asks with that text first. True when they are deleted.
  static Task<bool> DeleteAsync(MailIds mailIds, std::string descKey);
  // Collects what is attached and shows it. Gives the mails that the server didn't deliver.
  static Task<std::optional<MailIds>> ShowGetRewardPopupAsync(MailIds mailIds);
};

// A time of collection that the server's clock hasn't reached doesn't count yet.
inline bool IsShownAsReceived(const MailModel& mail) {
  return mail.IsCollected() && mail.RewardedTime <= ServerTime::NowDateTime();
}

}  // namespace Korvane
