/*
 * Builds a mail from its packet, with dates and attachments already converted, and tells whether
 * it has run out.
 */
#include "userdata/missions/mail_model.h"

#include "data/rewards/reward_extension.h"
#include "framework/data/config/server_time.h"

namespace Korvane {

MailModel::MailModel(const MailPacket& mail)
    : MailId(mail.MailIdx),
      Title(mail.Title),
      Content(mail.Message),
      Type(mail.MailType),
      ExpireTime(ToDateTime(mail.ExpireTime)),
      RewardedTime(ToDateTime(mail.ReadTime)),
      RewardItems(MainRewardExtension::ToRewardBase(mail)) {}

bool MailModel::HasExpired() const {
  // A mail whose expiry is the default date never expires.
  return ExpireTime > DateTime() && ExpireTime <= ServerTime::NowDateTime();
}

}  // namespace Korvane
