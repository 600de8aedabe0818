#pragma once

#include "data/rewards/reward_base.h"
#include "framework/data/util/date_time.h"

namespace Korvane {

struct MailModel {
  explicit MailModel(const MailPacket& mail);

  bool IsCollected() const { return RewardedTime > DateTime(); }
  bool HasExpired() const;
  bool HasUncollected() const { return !RewardItems.empty() && !IsCollected() && !HasExpired(); }

  int64_t MailId;
  std::string Title;  // a key, or a text
  std::string Content;
  MailType Type;
  DateTime ExpireTime;
  DateTime RewardedTime;  // when its attachments were collected
  std::vector<Reward> RewardItems;
};

}  // namespace Korvane
