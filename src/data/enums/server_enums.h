/*
 * Names the numbers exchanged with the server, for what is rewarded, why something changed, and
 * which event, shop menu, mission or room is meant. A name without a number follows the one before
 * it by one, and a list without a first number begins at 0, so the order is part of the protocol.
 * The names matter as well: reward text is parsed by them, and some serve as item type names to
 * find a row. Renaming, reordering or inserting can break other code without a compile error.
 */
#pragma once

#include "engine/reflect/enums.h"
#include "framework/framework.h"

// Numbered as on the server: these travel in requests and replies. The game has enums of its own with
// similar names and other numbers (E_WorldType, E_RoomType, E_ItemType …): convert by name, never by cast.
namespace Korvane {

// DataItem parses these names out of reward text; it makes items of Item, Exp, Goods and
// AdmissionTicket and stays empty for the rest.
ENUM(RewardType, None, Exp, Goods, Revenant, Equipment, Item, AdmissionTicket, Cosmetic, InventorySlot);
// Counts on from 1, so EnterWorld is 11 and WorldClear 12. A cause put in the middle would shift
// each one after it.
ENUM(CauseType, CreateAccount = 1, ChangeNickname, AccountLevelup, Attendance, ActiveRevenant, Adventure,
     RevenantLevelup, RevenantGradeup, RevenantFusion, RevenantLevelReset, EnterWorld, WorldClear, Revaval,
     FieldDrop, DurirudeRankReward, DurirudePercentReward, EquipmentLevelup, InitEquipmentLevel,
     EquipmentFusion, ChangeEquipmentOption, IncEquipmentSlot, SellEquipment, UseConsumeItem,
     UseSelectConsumeItem, ChargeStamina, IncreaseStamina, Mission, CompleteStory, CumulativeClearMission,
     SeasonPass, KarmaShop, PlayGacha, PurchaseProduct, Membership, ExchangeOnyx, Event, Mail, IncCountForAd,
     IncCountForGem, GMSMail, WorldFirstClear, MiniGame, UseCoupon, WorldSweep, GainStarReward,
     RemoveDuplicatedRevenants);
// The name of the currency doubles as the item type by which DataItem finds the row to show, as do
// those of ExpType, AdmissionTicketType and InventoryType.
ENUM(GoodsType, None, Coin, Moonstone, Onyx, Karma, MemoryShard, OblivionShard, IAP);
ENUM(ExpType, AccountExp = 1, SeasonPassExp);
ENUM(ItemType, Material = 1, MemoryPiece, RandomMemoryPiece, ConsumableItem, RevenantSummonSpecial,
     RevenantSummon, EquipmentSummonSpecial, EquipmentSummon, EquipOptionTicket, SpinTicket, LuckyPendant,
     MarbleDice, RevenantEventCoin, EventCollectItem);
ENUM(AdmissionTicketType, Elixir = 1, Invasion);
ENUM(CosmeticType, ProfileImage, ProfileFrame);
ENUM(InventoryType, None, Revenant, Equipment);
ENUM(ConsumeItemApplyType, NormalReward = 1, SelectReward, RandomReward, ActiveRevenant, RandomRevenant);
ENUM(StoreType, Dev, Apple, Google, All);
ENUM(SpecificActionType, Moonstone = 1, Ad, Elixir);

ENUM(EquipSlotType, None, Weapon, Armor, Hat, Necklace, RingRight, RingLeft, Pet);
ENUM(GachaType, Standard, Pickup, Event, ETC);
ENUM(GachaPickupType, None, Single, Select, Random);
ENUM(MailType, System = 1, GMS, IAP);
ENUM(MissionType, Mission = 1, Achievement, Event, Guide);
ENUM(MissionStateType, Progress, Complete, ReceivedReward);
ENUM(MissionRepeatType, None, Daily, Weekly, Linked);
ENUM(AttendanceType, Default = 1, Event, ProductBeginner, CelebrationPackage);
ENUM(EventType, SeasonPass = 1, RankPass, GloomriftPass, EventPass, LimitedSummon, DefaultAttendance,
     EventAttendance, Bingo, Spin, Marble, EventStory, EventRevenantGacha, EventRevenantCombine,
     EventBattleContents, RevenantRegular, EventCollect);
ENUM(DurirudeRankingType, PointStack = 1, Record);
ENUM(SeasonType, None, DefaultSeasonPass, Durirude);
ENUM(SeasonPassRewardType, Free = 1, Paid);
// End closes the list: with All at 0 it is 17, the count of the names before it.
ENUM(ShopMenuType, All, PopUpStandard, PopUpEvent, Beginner, CelebrationPackage, PopUpRevenantLevelup,
     Recommend, Standard, Support, Mileage, TopUp, SeasonPass, Bingo, Marble, EventBattleContents,
     RevenantRegular, EventCollect, End);
ENUM(ShopTabTimeLimit, None, Daily, Weekly, Monthly);
ENUM(PurchaseLimitType, None, OnlyCount, Daily, Weekly, Monthly, Step, Membership, SeasonPass, SaleTime,
     PreOrder, AttendanceProduct, AccountLevel, WorldClearSuccess, WorldClearFailed, WorldPlay, GetRevenant,
     GetEquipment, RevenantLevel, ClearMission);

ENUM(WorldType, Tutorial, Gloomrift, Storehouse, Durirude, Zedizev, Invasion, BattleExperience, End);
// Starts at 1, so End is 6 although there are five kinds of room.
ENUM(RoomType, Battle = 1, Boss, Relic, Special, Invasion, End);
ENUM(RoomClearType, Defeat, RoomClear, WorldClear, WorldFirstClear);
ENUM(BattleSkillGetCauseType, EnterRelicRoom = 1, EnterSpecialRoom, SoulLevelUp, ClearBattleRoom,
     ClearBossRoom, DeathCall);
ENUM(MainStoryOpenType, None, WorldClear, AccountLevel);

}  // namespace Korvane
