/*
 * Declares the three calls behind the idle reward: one reads its times, one claims what has
 * gathered, and one claims a quick reward for elixir or an advert.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/reward_packets.h"

// The reward that gathers while the player is away.
namespace Api::Adventure {

ENDPOINT(GetAdventureInfo, "Lobby/GetAdventureInfo", REQUEST(),
         RESPONSE((int64_t, LastAdventureCheckTime), (int64_t, ResetRemainTime)));

ENDPOINT(GetAdventureReward, "Lobby/GetAdventureReward", PAYING_REQUEST(),
         RESPONSE((std::vector<RewardPacket>, RewardData)));

// Both remaining counts come back whichever way was used, so one reply refreshes both.
ENDPOINT(GetAdventureQuicklyReward, "Lobby/GetAdventureQuicklyReward",
         PAYING_REQUEST((SpecificActionType, ActionType)),  // Elixir or Ad
         RESPONSE((uint8_t, RemainCountByAd), (uint8_t, RemainCountByStamina),
                  (std::shared_ptr<AdmissionTicketPacket>, Stamina),
                  (std::vector<RewardPacket>, RewardData)));

}  // namespace Api::Adventure
