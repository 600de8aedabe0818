/*
 * Lists, collects from and deletes mails, and keeps the mail badge in step. GetMail counts the
 * mails with something left to collect, and RewardGet lowers that count; both then store the last
 * mail's index as seen, or 0 while something is left. Delete falls back on GetMail when its
 * request fails.
 */
#include "api/mail/mail_use_cases.h"

#include "api/upward.h"
#include "data/enums/error_code.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"

namespace Api::Mail {
namespace {

// The badge goes out once nothing is left to collect, until a newer mail arrives.
void StoreSeenMails(int64_t index) {
  auto& device = UserGameSaveData::Instance();
  device.LastMailIdx = index;
  device.Save();
  UpdateMailBadge(GameDataManager::Instance().LastMailIdx);
}

}  // namespace

Task<std::optional<std::vector<MailModel>>> GetMail::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return std::nullopt;
  std::vector<MailModel> mails(response->Mails.begin(), response->Mails.end());
  auto& state = GameDataManager::Instance();
  state.MailRewardCount = static_cast<int>(std::ranges::count_if(mails, &MailModel::HasUncollected));
  StoreSeenMails(state.MailRewardCount == 0 ? state.LastMailIdx : 0);
  co_return mails;
}

Task<std::optional<RewardGet::Result>> RewardGet::UseCase::ConnectAsync(std::vector<int64_t> mailIds) {
  auto response = co_await Request{.MailIdxes = mailIds}.ConnectAsync();
  if (!response) co_return std::nullopt;
  auto& state = GameDataManager::Instance();
  // With 5 mails waiting, 3 sent and 1 failed, 2 were collected and 3 remain, so 0 is stored as
  // seen. The floor at 0 covers a count that was lower than what was collected.
  auto collected = std::ssize(mailIds) - std::ssize(response->FailedIdxes);
  state.MailRewardCount = std::max(state.MailRewardCount - static_cast<int>(collected), 0);
  state.LastMailIdx = response->LastMailIdx;
  StoreSeenMails(state.MailRewardCount < 1 ? state.LastMailIdx : 0);
  co_return Result{Common::UseCase::ProcessIncomingItems(response->Rewards), response->FailedIdxes};
}

Task<> Delete::UseCase::ConnectAsync(std::vector<int64_t> mailIds) {
  Request request{.MailIdxes = mailIds};
  // One is gone already: it has expired, or the reply to its deletion was lost.
  request.ErrorHandler = [](uint32_t code) {
    return static_cast<ErrorCode>(code) == ErrorCode::ERROR_NOT_FOUND_MAIL;
  };
  if (co_await request.ConnectAsync() || mailIds.size() == 1) co_return;
  // The others may still be there.
  auto held = co_await GetMail::UseCase::ConnectAsync();
  auto isGone = [&](int64_t id) { return !held || std::ranges::count(*held, id, &MailModel::MailId) == 0; };
  // Tries again only if the list got shorter, so the recursion ends: of 7, 8 and 9 with 8 gone, 7
  // and 9 are sent. If the list couldn't be read, all count as gone and nothing is sent.
  if (std::erase_if(mailIds, isGone) > 0 && !mailIds.empty()) co_await ConnectAsync(std::move(mailIds));
}

}  // namespace Api::Mail
