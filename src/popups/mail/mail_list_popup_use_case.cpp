/*
 * Wraps the mail requests together with the dialogs around them, so that the list and the detail
 * popup share one way to fetch, collect and delete. It keeps no state; callers refresh their own
 * lists.
 */
#include "popups/mail/mail_list_popup_use_case.h"

#include "api/mail/mail_use_cases.h"
#include "popups/lobby/account_level_up.h"
#include "popups/mail/popup_mail_list.h"

namespace Korvane {

Task<> MailListPopupUseCase::ShowMailListPopupAsync() {
  if (auto mails = co_await GetMailListAsync()) co_await OpenPopupAsync<PopupMailList>(*mails);
}

Task<std::optional<std::vector<MailModel>>> MailListPopupUseCase::GetMailListAsync() {
  auto mails = co_await Api::Mail::GetMail::UseCase::ConnectAsync();
  // Stable, so each group keeps the order it was received in: collected A, then new B and C,
  // become B, C, A.
  if (mails) std::ranges::stable_partition(*mails, [](auto& mail) { return !mail.IsCollected(); });
  co_return mails;
}

Task<bool> MailListPopupUseCase::DeleteAsync(MailIds mailIds, std::string descKey) {
  if (!co_await Ui::AskAsync(descKey)) co_return false;
  co_await Api::Mail::Delete::UseCase::ConnectAsync(mailIds);
  co_return true;
}

Task<std::optional<MailListPopupUseCase::MailIds>> MailListPopupUseCase::ShowGetRewardPopupAsync(
    MailIds mailIds) {
  auto user = GetHeaderUserModel();
  // Read before the request, because the rewards may raise the level.
  int levelBefore = user->Level;
  auto delivery = co_await Api::Mail::RewardGet::UseCase::ConnectAsync(mailIds);
  if (!delivery) co_return std::nullopt;
  co_await CelebrateLevelUpAsync(levelBefore, user->Level, delivery->Rewards);
  co_await Ui::ShowRewardsAsync(RewardExtension::SummedUp(delivery->Rewards));
  if (!delivery->FailedIds.empty()) co_await Ui::TellAsync("MAIL_NOT_RECEIVE_TXT");
  // Empty when everything was delivered, which differs from the nullopt of a failed request.
  co_return delivery->FailedIds;
}

}  // namespace Korvane
