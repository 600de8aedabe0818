/*
 * Records of what the lobby shows: events, attendance, banners, notices and mini-games. They are
 * field lists for reflection to walk; only attendance adds logic, which works out from the current
 * step whether a day can be claimed and whether the calendar has ended.
 */
#pragma once

#include "data/enums/server_enums.h"
#include "engine/reflect/type.h"

namespace Korvane {

// For an invasion, EventTargetId is matched with the Id of a battle contents row, see
// InvasionMissionGroup.
struct EventPacket {
  FIELDS((int, id), (Korvane::EventType, EventType), (int, EventScene), (int, EventTargetId),
         (std::string, EventNameKey), (std::string, EventDescKey), (int, ProductTargetID), (int, Index),
         (int64_t, StartDate), (int64_t, EndDate), (std::string, NoticeDescKey), (std::string, BannerImage),
         (std::string, BgImage), (int, Season))
};

struct AttendanceRewardPacket {
  FIELDS((int, Day), (int, RewardGroupKey))
};

// With 7 rewards, step 3 already received is neither claimable nor over, as later days follow.
// Step 7 can be claimed until it is received, and then the calendar is over. Step 8 is over
// whatever IsReceived says.
struct AttendancePacket {
  FIELDS((AttendanceType, Type), (int, Id), (std::vector<AttendanceRewardPacket>, RewardInfo),
         (int, NowStep),  // the current day, counted from 1
         (bool, IsReceived))

  bool HasDayToClaim() const { return !IsReceived && NowStep <= std::ssize(RewardInfo); }
  // Nothing more comes.
  bool IsOver() const { return !HasDayToClaim() && NowStep >= std::ssize(RewardInfo); }
};

// `URL` names a place in the game, and is followed only when `UseLink` is 0.
struct BannerPacket {
  FIELDS((int64_t, Idx), (int64_t, StartTime), (int64_t, EndTime), (std::string, BannerImage), (int, UseLink),
         (std::string, URL))
};

struct NoticePacket {
  FIELDS((int64_t, Idx), (int64_t, StartTime), (int64_t, EndTime), (std::string, Contents))
};

// The texts of the mini-games are lists separated by ';'.
struct BingoGamePacket {
  FIELDS((int, BingoId), (std::string, TileRewards), (std::string, TileOpened), (int, LinesBingo),
         (std::string, LineRewards), (std::string, LineRewardsReceived), (int64_t, EndTime))
};

struct MarbleGamePacket {
  FIELDS((int, MarbleId), (int, RewardGroupId), (std::string, TilesOpened), (std::string, TilesReward),
         (int, MarkerIdx), (int64_t, EndTime))
};

struct SpinGamePacket {
  FIELDS((int, SpinId), (uint8_t, FreeCount), (int64_t, PlayRemainTime), (int64_t, InitRemainTime))
};

struct CollectGameDataPacket {
  FIELDS((int, CollectionId), (std::string, SlotsCollected), (int, ClearRewardId), (int64_t, EndTime))
};

}  // namespace Korvane
