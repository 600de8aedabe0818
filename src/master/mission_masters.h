/*
 * Holds the records for missions, achievements, attendance and idle rewards. They are linked by
 * number: the mission kinds name their goal by MissionCompleteConditionId and their pay by
 * RewardGroupKey, which stands for a set of RewardMaster rows rather than a single one.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Daily or weekly mission.
struct MissionMaster : MasterBase<int, MissionMaster> {
  FIELDS((int, id), (NullableString, RepeatType), (bool, ProgessUse), (int, MissionCompleteConditionId),
         (NullableString, NameKey), (int, RewardGroupKey), (NullableString, MoveToTarget))
};

// The goal that missions, guide missions and achievements refer to. ConditionTypeValue is text, so
// a number in it has to be parsed.
struct MissionCompleteConditionMaster : MasterBase<int, MissionCompleteConditionMaster> {
  FIELDS((int, Id), (NullableString, ConditionGroupType), (NullableString, ConditionType),
         (NullableString, ConditionTypeValue))
};

// Milestone reward of a repeat kind.
struct MissionClearStackRewardMaster : MasterBase<int, MissionClearStackRewardMaster> {
  FIELDS((int, Id), (NullableString, Type), (int, ClearStackCount), (int, RewardGroupKey))
};

// Mission of the starter guide.
struct GuideMissionMaster : MasterBase<int, GuideMissionMaster> {
  FIELDS((int, id), (int, GroupNo), (int, UnlockMissionID), (int, Order), (bool, AlreadyClear),
         (int, MissionCompleteConditionId), (NullableString, NameKey), (int, RewardGroupKey),
         (NullableString, MoveToTarget))
};

// Its daily rewards are the AttendanceRewardMaster rows with the same AttendanceId; Id is only
// this table's own key.
struct AttendanceMaster : MasterBase<int, AttendanceMaster> {
  FIELDS((int, Id), (int, AttendanceId), (NullableString, type), (NullableString, ListType), (bool, isRepeat))
};

// The rewards of one day of an attendance.
struct AttendanceRewardMaster : MasterBase<int, AttendanceRewardMaster> {
  FIELDS((int, Id), (int, AttendanceId), (int, Index), (int, RewardGroupKey))
};

// Has the columns of a mission plus GroupNo, Order and IsTakeOver.
struct AchievementMaster : MasterBase<int, AchievementMaster> {
  FIELDS((int, id), (NullableString, RepeatType), (int, GroupNo), (int, Order), (bool, IsTakeOver),
         (bool, ProgessUse), (int, MissionCompleteConditionId), (NullableString, NameKey),
         (int, RewardGroupKey), (NullableString, MoveToTarget))
};

// Source of the idle reward.
struct AdventureMaster : MasterBase<int, AdventureMaster> {
  // RewardStackTime is in minutes, so 480 means eight hours.
  FIELDS((int, id), (int, RewardStackTime /*min*/), (int, RewardCoin), (int, RewardAccountExp),
         (int, RewardMoonstone), (int, ItemId), (int, ItemAmount), (int, WorldID))
};

}  // namespace Korvane
