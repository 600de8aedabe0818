#pragma once

#include "api/common/reward_intake.h"
#include "api/mail/mail_endpoints.h"
#include "userdata/missions/mail_model.h"

// Results are nothing where the request's ErrorHandler took the error.
namespace Api::Mail {

namespace GetMail {
struct UseCase {
  static Task<std::optional<std::vector<MailModel>>> ConnectAsync();
};
}  // namespace GetMail

namespace RewardGet {
struct Result {
  RewardList Rewards;
  std::vector<int64_t> FailedIds;  // mails that still have something to collect
};
struct UseCase {
  // Collects what is attached to these mails.
  static Task<std::optional<Result>> ConnectAsync(std::vector<int64_t> mailIds);
};
}  // namespace RewardGet

namespace Delete {
struct UseCase {
  static Task<> ConnectAsync(std::vector<int64_t> mailIds);
};
}  // namespace Delete

}  // namespace Api::Mail
