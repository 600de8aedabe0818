/*
 * Declares the calls that hand out season pass and attendance rewards or open a pass level; the
 * use cases await each Request and store its reply.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/account_packets.h"
#include "data/packets/reward_packets.h"

namespace Api::Model {

struct UserCash {
  FIELDS((int, type), (int, Count))
};

}  // namespace Api::Model

// The season pass and the attendance books.
namespace Api::Event {

ENDPOINT(SeasonPassReward, "Lobby/TakeSeasonPassReward",
         PAYING_REQUEST((int, SeasonPassId), (int, Level), (bool, IsPaid)),
         RESPONSE((std::vector<RewardPacket>, Rewards)));

ENDPOINT(SeasonPassRepeatReward, "Lobby/TakeSeasonPassRepeatReward", PAYING_REQUEST((int, SeasonPassId)),
         RESPONSE((std::vector<RewardPacket>, Rewards)));

// SeasonPass may be null, and the caller then leaves the held pass as it is.
ENDPOINT(SeasonPassLevelPaidOpen, "Lobby/UnlockSeasonPassLevel", PAYING_REQUEST((int, SeasonPassId)),
         RESPONSE((std::vector<Model::UserCash>, UserCash), (std::shared_ptr<SeasonPassPacket>, SeasonPass),
                  (std::shared_ptr<GoodsBagPacket>, GoodsBag)));

// The reply names the book and the step itself, and those are the ones stored.
ENDPOINT(GetAttendanceReward, "Lobby/GetAttendanceReward",
         PAYING_REQUEST((int, AttendanceID), (int16_t, Step)),
         RESPONSE((int, AttendanceID), (int16_t, Step), (std::vector<RewardPacket>, Rewards)));

}  // namespace Api::Event
