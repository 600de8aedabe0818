/*
 * Row layouts for events and their minigames: collection, bingo, marble board, spin and event
 * missions. The structs hold columns only; boards and their rewards are tied together by group
 * numbers, and matching them is up to the code that reads the rows.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Slot of the collection event.
struct EventCollectMaster : MasterBase<int, EventCollectMaster> {
  FIELDS((int, Id), (int, Group), (int, CollectSlotID), (int, CollectItemID), (int, RewardGroupKey),
         (int, ClearReward))
};

// Both reward groups are text here, while BingoRewardMaster holds RewardGroupID as a number, so
// the two can't be compared without conversion.
struct BingoMaster : MasterBase<int, BingoMaster> {
  FIELDS((int, Id), (NullableString, TileRewardGroupID), (NullableString, LineRewardGroupID), (int, ItemID),
         (int, MissionGroupID))
};

// Reward position of a bingo reward group.
struct BingoRewardMaster : MasterBase<int, BingoRewardMaster> {
  FIELDS((int, Id), (int, RewardGroupID), (int, Index), (int, RewardGroupKey))
};

// Marble board event.
struct MarbleMaster : MasterBase<int, MarbleMaster> {
  FIELDS((int, Id), (NullableString, TileRewardGroupID), (int, ItemID), (int, MissionGroupID))
};

// Cell of a marble board.
struct MarbleRewardMaster : MasterBase<int, MarbleRewardMaster> {
  FIELDS((int, Id), (int, RewardGroupID), (int, Index), (NullableString, TileType), (int, RewardGroupKey))
};

struct SpinMaster : MasterBase<int, SpinMaster> {
  FIELDS((int, Id), (int, FreeCount), (int, CoolTime), (int, ItemID), (NullableString, SpinIcon),
         (NullableString, IconNameKey))
};

// Outcome of a spin.
struct SpinResultMaster : MasterBase<int, SpinResultMaster> {
  // An outcome is the three slots together, and Rate belongs to that combination, not to a single
  // slot.
  FIELDS((int, Id), (NullableString, FirstSlot), (NullableString, SecondSlot), (NullableString, ThirdSlot),
         (int, Rate), (int, RewardGroupKey))
};

// Entry of the spin's reward list.
struct SpinRewardMaster : MasterBase<int, SpinRewardMaster> {
  FIELDS((int, Id), (int, Index), (NullableString, RewardDescKey), (int, RewardGroupKey))
};

struct EventMaster : MasterBase<int, EventMaster> {
  // StartDate and EndDate are text, so they have to be parsed before they can be compared with a
  // time.
  FIELDS((int, Id), (NullableString, EventType), (int, EventScene), (int, EventTargetID),
         (int, ProductTargetID), (int, Index), (NullableString, StartDate), (NullableString, EndDate),
         (NullableString, EventNameKey), (NullableString, EventDescKey), (NullableString, NoticeDescKey),
         (NullableString, BannerImage), (NullableString, BgImage), (int, Season))
};

struct EventMissionMaster : MasterBase<int, EventMissionMaster> {
  // The goal itself isn't in the row; MissionCompleteConditionId only refers to it by number.
  FIELDS((int, id), (NullableString, RepeatType), (int, MissionGroupID), (int, Index),
         (int, MissionCompleteConditionId), (NullableString, NameKey), (int, RewardGroupKey),
         (NullableString, MoveToTarget))
};

}  // namespace Korvane
