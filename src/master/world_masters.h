/*
 * Declares the rows for worlds, their rooms, art and star missions, and for sweeps and entry
 * tickets. A world is the centre: stages and sweep conditions carry a world's number, while
 * missions and invasion events are tied to groups. Some text columns of a world pack a list into
 * one string, which the reader has to split.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

struct WorldMaster : MasterBase<int, WorldMaster> {
  // WarningDebuffIcon, WarningDebuffKey and WarningDebuffDescKey are lists parted by semicolons
  // that belong together by position, so an entry added to one must be added to all three or
  // PopupDebuffInfo drops the surplus. FloorNameOf shows identifier as the floor number; World is
  // the id that other tables compare with.
  FIELDS((int, World), (int, GroupId), (int, Index), (int, SubGroupId), (NullableString, WorldType),
         (NullableString, DayOfWeek), (int, OpenWorldId), (int, ContinueCount),
         (NullableString, BackgroundKey), (NullableString, BgmGroupKey), (NullableString, Name),
         (NullableString, NameKey), (NullableString, SubName), (NullableString, SubNameKey),
         (NullableString, DescKey), (NullableString, SubDescKey), (NullableString, NeedTicket),
         (int, NeedTicketCount), (bool, RefundTicket), (int, StartSoul), (int, FirstClearReward),
         (NullableString, DisplayClearReward), (int, DisplayItemIds), (NullableString, DisplayTotalReward),
         (NullableString, DisplayEquipIds), (NullableString, AddRelic1), (NullableString, AddRelic2),
         (NullableString, AddRelic3), (NullableString, AddRelic4), (NullableString, DisplayMonster),
         (NullableString, DisplayMonsterDescKey), (NullableString, DisplayBoss),
         (NullableString, DisplayBossDescKey), (NullableString, WarningDebuffIcon),
         (NullableString, WarningDebuffKey), (NullableString, WarningDebuffDescKey), (int, WorldBattlePower),
         (int, ClearMissionGroup), (int, RewardGroupId), (int, Difficulty), (int, identifier))
};

// Room position of a stage map, or one alternative for it.
struct StageMaster : MasterBase<int, StageMaster> {
  // FogIntensity counts in thousandths, so 500 is one half. Alternatives for a room position are
  // rows of their own, so a stage can have more rows than rooms to play.
  FIELDS((int, Id), (int, StageId), (int, WorldId), (NullableString, WorldType), (int, RoomId),
         (int, Sequence), (NullableString, RoomType), (int, FogIntensity /*‰*/), (int, FogRadius),
         (int, Level), (NullableString, GimmickDamageTable))
};

// The art of a world's rooms.
struct StageBattleBackgroundMaster : MasterBase<std::string, StageBattleBackgroundMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, AssetName), (NullableString, WaterEffect))
};

// The star missions of a world.
struct WorldClearMissionMaster : MasterBase<int, WorldClearMissionMaster> {
  // Mission and text belong together by number: MissionListText2 describes MissionList2. The group
  // number stands apart from the row's Id.
  FIELDS((int, Id), (int, MissionGroup), (NullableString, MissionList1), (NullableString, MissionList2),
         (NullableString, MissionList3), (NullableString, MissionListText1),
         (NullableString, MissionListText2), (NullableString, MissionListText3))
};

// The sweep conditions of one world.
struct SweepMaster : MasterBase<int, SweepMaster> {
  // Holds two sets of demands, each of rarity, grade, element and level; the suffix tells which
  // set a column belongs to.
  FIELDS((int, WorldID), (NullableString, SWEEP_CONDITION_TXT_KEY), (int, SWEEP_COOL_TIME),
         (NullableString, REQUIRE_RARITY_1), (int, REQUIRE_GRADE_1), (NullableString, REQUIRE_ELEMENT_1),
         (int, REQUIRE_LV_1), (NullableString, REQUIRE_RARITY_2), (int, REQUIRE_GRADE_2),
         (NullableString, REQUIRE_ELEMENT_2), (int, REQUIRE_LV_2))
};

// Kind of entry ticket (stamina-like points).
struct AdmissionTicketMaster : MasterBase<int, AdmissionTicketMaster> {
  // ChargingTime is in seconds, so 360 is six minutes. Buying and watching an ad have separate
  // daily limits and separate amounts, while Price belongs to buying.
  FIELDS((int, Id), (NullableString, TicketType), (int, MaxCount), (int, ChargingTime /*s*/),
         (int, ChargeValue), (int, DailyBuyLimitCount), (int, BuyChargeValue), (int, Price),
         (int, DailyBuyLimitCountAD), (int, BuyChargeValueAD))
};

// The link between an invasion event's worlds and its missions.
struct EventBattleContentsMaster : MasterBase<int, EventBattleContentsMaster> {
  // Both sides are group numbers, so one row can tie several worlds to several missions.
  FIELDS((int, Id), (int, WorldGroupId), (int, MissionGroupID), (NullableString, MoveToTarget))
};

}  // namespace Korvane
