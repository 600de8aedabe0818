/*
 * Declares the calls for sweeping worlds, seasons, cleared worlds, challenge counts and star
 * rewards, whose replies the use cases write into the local stores.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/account_packets.h"
#include "data/packets/battle_packets.h"
#include "data/packets/hero_packets.h"

// The worlds outside a run.
namespace Api::World {

// Clears a world at once. Heroes sent there are away for a while; two zeros send none.
ENDPOINT(WorldSweep, "World/WorldSweep",
         PAYING_REQUEST((int, WorldID), (std::vector<int64_t>, RequireMembers)),
         RESPONSE((std::vector<AdmissionTicketPacket>, AdmissionTieckets),
                  (std::vector<RevenantPacket>, RequireRevenants), (std::vector<RewardPacket>, RewardData),
                  (std::shared_ptr<GoodsBagPacket>, GoodsBag), (std::shared_ptr<ItemPacket>, UseItem)));

// A season's number may exceed those in the tables; the use case maps it back into their range
// before storing it.
ENDPOINT(GetSeasons, "World/GetSeasons", REQUEST(), RESPONSE((std::vector<SeasonPacket>, SeasonData)));

// Cleared worlds come as plain ids, but stars come by group, with the claimed step for the whole
// group and the stars for each stage.
ENDPOINT(GetClearWorldInfo, "World/GetClearWorldInfo", REQUEST(),
         RESPONSE((std::vector<int>, ClearWorldIds),
                  (std::vector<GloomriftWorldGainStarDataPacket>, GloomriftWorldGainStar)));

// InitRemainTime is a duration, which the use case converts through ServerTime before keeping it.
ENDPOINT(GetChallengeCount, "World/GetChallengeCount", REQUEST(),
         RESPONSE((std::vector<WorldChallengeCountPacket>, Data), (int64_t, InitRemainTime)));

// The reply holds only the rewards, so the caller records the step it sent.
ENDPOINT(ClaimGloomriftGainStarReward, "World/ClaimGloomriftGainStarReward",
         PAYING_REQUEST((int, WorldGroupId), (uint8_t, Step)),
         RESPONSE((std::vector<RewardPacket>, RewardData)));

ENDPOINT(ChargeChallengeCount, "World/ChargeChallengeCount",
         PAYING_REQUEST((SpecificActionType, ActionType), (int, WorldGroupId)),
         RESPONSE((uint8_t, CurrentCount)));

}  // namespace Api::World
