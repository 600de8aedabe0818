#pragma once

#include "api/common/endpoint.h"
#include "data/packets/account_packets.h"
#include "data/packets/reward_packets.h"
#include "data/packets/shop_packets.h"

// Missions, stories and the tutorial.
namespace Api::Mission {

// The steps tell how many of the rewards for several missions have been taken.
ENDPOINT(Info, "Mission/GetMissions", REQUEST(),
         RESPONSE((std::vector<MissionPacket>, DailyMissions), (uint8_t, GotDailyCumulativeMissionStep),
                  (std::vector<MissionPacket>, WeeklyMissions), (uint8_t, GotWeeklyCumulativeMissionStep)));

ENDPOINT(Reward, "Mission/ClaimCompleteMissionReward", PAYING_REQUEST((std::vector<int>, MissionIds)),
         RESPONSE((std::vector<RewardPacket>, RewardData),
                  (std::vector<ShopProductPacket>, NewPopupProducts)));

// `RepeatType` carries the client's own E_MissionRepeatType, whose later members have other numbers.
ENDPOINT(StackReward, "Mission/ClaimCumulativeClearMissionReward",
         PAYING_REQUEST((MissionRepeatType, RepeatType), (uint8_t, Step)),
         RESPONSE((std::vector<RewardPacket>, RewardData)));

// Whoever has read a story over the daily reset needn't read it again.
ENDPOINT_ACROSS_DAYS(ClaimStoryReward, "Mission/ClaimMainStoryReward", PAYING_REQUEST((int, StoryId)),
                     RESPONSE((std::vector<RewardPacket>, RewardData)));

ENDPOINT_ACROSS_DAYS(ClaimEventStoryReward, "Mission/ClaimEventStoryReward", PAYING_REQUEST((int, StoryId)),
                     RESPONSE((std::vector<RewardPacket>, RewardData)));

ENDPOINT(GetClearTutorials, "Mission/GetClearTutorials", REQUEST(),
         RESPONSE((std::vector<int>, TutorialIds)));

ENDPOINT_ACROSS_DAYS(UpdateTutorialStatus, "Mission/UpdateTutorialStatus",
                     REQUEST((std::vector<int>, TutorialIds)), RESPONSE());

}  // namespace Api::Mission

namespace Api::MissionType {

ENDPOINT(Info, "Mission/GetMissionsByType", REQUEST((Korvane::MissionType, Type)),
         RESPONSE((std::vector<MissionPacket>, Data), (uint8_t, GotMissionTypeCumulativeMissionStep)));

}  // namespace Api::MissionType
