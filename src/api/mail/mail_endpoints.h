/*
 * Declares the calls that list mails, collect what is attached and delete them. Collecting can
 * succeed in part: FailedIdxes names the mails that were left out.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/reward_packets.h"

namespace Api::Mail {

ENDPOINT(GetMail, "Lobby/GetMails", REQUEST(), RESPONSE((std::vector<MailPacket>, Mails)));

ENDPOINT(RewardGet, "Lobby/GetAttatchItem", PAYING_REQUEST((std::vector<int64_t>, MailIdxes)),
         RESPONSE((std::vector<RewardPacket>, Rewards), (std::vector<int64_t>, FailedIdxes),
                  (int64_t, LastMailIdx)));

ENDPOINT(Delete, "Lobby/DeleteMail", SETTING_REQUEST((std::vector<int64_t>, MailIdxes)),
         RESPONSE((int64_t, LastMailIdx)));

}  // namespace Api::Mail
