/*
 * Plain records of the account, its teams, seasons, season pass and missions, with fields declared
 * through FIELDS so that reflection can walk them; they hold state and have no logic.
 */
#pragma once

#include "data/enums/server_enums.h"
#include "engine/reflect/type.h"

namespace Korvane {

struct ProfileImagePacket {
  FIELDS((std::vector<int>, Frames), (std::vector<int>, Images), (int, SelectedImageId),
         (int, SeletedFrameId))
};

struct AccountPacket {
  FIELDS((int64_t, AccountIdx), (std::string, Nickname), (int64_t, NicknameChangeRemainTime),
         (StoreType, MarketId), (int16_t, Level), (int, Exp), (int, EquipmentCount),
         (int, EquipInventorySlotCount), (int, RevenantInventorySlotCount),
         (int64_t, RepresentativeIdx),  // group key of the hero shown in the lobby, 0 for none
         (bool, UnLockedDurirude), (int, CompletedMainStoryId), (int, CompletedEventStoryId),
         (ProfileImagePacket, ProfileImage), (int, TotalLoginDay))
};

// The team's kind is a WorldType; there is no separate enum for teams.
struct TeamInfoPacket {
  FIELDS((int64_t, TeamIdx), (WorldType, TeamType), (std::vector<int64_t>, Members))
};

struct SeasonPacket {
  FIELDS((SeasonType, Type), (int, Num), (int16_t, WeeklyNum), (bool, IsCalculating),
         (int64_t, CalculateEndRemainTime), (bool, IsFinalSeason), (int64_t, SeasonRemainTime),
         (int64_t, FinalSeasonRemainTime))
};

// The free and the paid rewards have a list each, so taking one at some level leaves the other
// untouched.
struct SeasonPassPacket {
  FIELDS((int, SeasonPassId), (int16_t, Level), (int16_t, Exp),
         (std::vector<uint8_t>, RewardFlag),  // one a level, 1 once taken
         (bool, OpenPaidPass), (std::vector<uint8_t>, PaidRewardFlag), (int, RepeatRewardCount),
         (int64_t, RegTime), (int64_t, ExpireTime), (int64_t, RamainTime))
};

// Id and type belong together: DataMission::Create needs both to find the name and the goal, which
// aren't in this record. The type is written Korvane::MissionType because the field of the same
// name hides it inside the struct.
struct MissionPacket {
  FIELDS((int64_t, MissionIdx), (int, MissionId), (Korvane::MissionType, MissionType), (int, Value),
         (MissionStateType, StateType))
};

}  // namespace Korvane
