/*
 * Plain records for what the account holds, such as currencies, heroes, gear, teams, tickets and
 * season progress. They have fields and no behaviour; FIELDS takes a type, a name and, where
 * given, the starting values. Some records refer to others by number, as a hero's Equips do, while
 * nested details hang on shared pointers. Nothing here keeps those numbers in step, so code that
 * changes one record must also see to the records that refer to it.
 */
#pragma once

#include <deque>

#include "data/enums/common_enums.h"
#include "data/enums/server_enums.h"
#include "data/equipment/data_membership.h"
#include "data/missions/data_event.h"
#include "data/packets/battle_packets.h"
#include "data/packets/hero_packets.h"
#include "data/packets/shop_packets.h"
#include "framework/data/util/date_time.h"

// The account's state as it is stored in memory, one record for each thing held. Moments are those of the
// server's clock.
namespace Korvane {

// The idle reward.
struct DataAdventure {
  // QuickStamina and QuickAd hold 0 to 255 and wrap: lowering 0 by one stores 255, so test for 0
  // first.
  FIELDS((uint8_t, QuickStamina), (uint8_t, QuickAd), (int64_t, LastAdventureCheckTime),
         (int64_t, ResetRemainTime))
};

// FreeGachaTimes has a name of its own because the comma in the map's type would split a macro
// argument; angle brackets don't protect it.
struct UserDataEntity {
  using FreeGachaTimes = std::map<InventoryType, DateTime>;

  // Copies of the record share Adventure, Memberships and Events, so a change made through one
  // copy shows in the other. Adventure can be empty and must be tested before it is read.
  FIELDS((int64_t, PlayerId), (int, Level), (int, Exp), (std::string, Nickname), (int64_t, Gold),
         (int64_t, FreeGem), (int64_t, PayGem), (int64_t, Karma), (int64_t, MemoryShard),
         (int64_t, OblivionShard), (DateTime, NickNameRemainDateTime), (std::vector<int>, CharacterSkins),
         (int, FinishedTutorialId), (int64_t, AccountCreateTime),  // ticks of the last login, on the device
         (int, ShowwindowHeroGroupKey), (std::string, Email),
         (int, ReviveAdsCount),  // continues for an advert that are left today
         (std::shared_ptr<DataAdventure>, Adventure), (int, ProfileRevenantIndex), (int, ProfileFrameIndex),
         (int, EquipInventorySlotCount), (int, RevenantInventorySlotCount),
         (std::vector<std::shared_ptr<DataMembership>>, Memberships),
         (std::vector<Shared<DataEvent>>, Events), (DateTime, WorldChallangeInitRemainDateTime),
         (std::vector<WorldChallengeCountPacket>, WorldChallengeCounts), (int, LastCompleteMainStoryId),
         (int, LastCompleteEventStoryId), (FreeGachaTimes, FreeGachaRemainTime),
         (std::vector<RevenantStoryPacket>, RevenantCollection))
};

struct UserCharacterEntity {
  // Equips runs from Weapon at 0 to Pet at 6, so Equips[5] is the left ring. Invalid is -1 and
  // must not be used as an index.
  FIELDS((int64_t, Uid), (int, RevenantId), (int, GroupKey), (int, Level), (int, SkinId), (bool, IsLock),
         (bool, IsActive), (DateTime, SweepReturnDateTime), (DateTime, RegDateTime),
         (std::vector<int64_t>, Equips))  // by E_EquipSlot, 0 for an empty slot
};

struct UserEquipEntity {
  // The two forms of RegTime can't be compared with each other. The digits aren't a linear time
  // either: 20240501235959 and 20240502000000 are one second apart but differ by 764041.
  FIELDS((int64_t, Uid), (int, EquipId), (int64_t, RevenantIdx), (int, Level),
         (std::vector<EquipmentOption>, Options), (bool, IsLock),
         (int64_t, RegTime))  // ticks, or the digits yyyyMMddHHmmss
};

struct UserItemEntity {
  // Items have no Uid, so ItemId alone tells one stack from another.
  FIELDS((int, Count), (int, ItemId))
};

struct UserTeamEntity {
  // TeamType holds a WorldType. The length of Members isn't fixed by the type, so check it before
  // reading the partner at index 1.
  FIELDS((int64_t, Id), (WorldType, TeamType),
         (std::vector<int64_t>, Members))  // the main hero, then the partner
};

// Times are whole seconds since 0001-01-01.
struct UserRecoveryEntity {
  // A Unix time needs 62135596800 added before it can be compared with StampTime.
  FIELDS((AdmissionTicketType, RecoveryType), (int, CurrentPoint), (int, IncreaseMaxPoint),
         (int64_t, StampTime), (int, BuyRemainCountDayCur), (int, AdBuyRemainCountDayCur))
};

struct MissionEntity {
  // MissionType is written with its namespace because the field of the same name hides the type
  // inside the record.
  FIELDS((int64_t, MissionIdx), (int, MissionId), (Korvane::MissionType, MissionType), (int, Count),
         (MissionStateType, State))
};

struct UserWorldInfoEntity {
  // GainStars starts with three false entries. A deque holds real bools that can be referred to
  // one by one, which std::vector<bool> does not.
  FIELDS((int, WorldId), (bool, IsClear), (std::deque<bool>, GainStars, false, false, false),
         (uint8_t, GainRewardStep))
};

struct UserDailyTicketEntity {
  // RemainSec is the wait as of StampTime, not a running countdown: with 600 stored and 150
  // seconds gone since the stamp, 450 are left.
  FIELDS((int, TicketId), (int, MaxCount), (int, Current),
         (int, RemainSec),  // from `StampTime` until the ticket refills
         (int, RecoveryCurCount), (int, RecoveryMaxCount), (int64_t, StampTime))
};

struct KarmaEntity {
  FIELDS((int, ProductId), (int, BoughtCount), (int, MaxBuyCount))
};

struct ShopEntity {
  FIELDS((int, ShopId), (ShopMenuType, TabMenuType), (std::string, NameKey), (std::string, DescKey),
         (uint8_t, Sequence), (std::string, NoticeDescKey), (std::string, HeaderImage),
         (std::string, HeaderCharacter), (ShopTabTimeLimit, TimeLimit), (DateTime, TimeLimitRemainTime),
         (std::shared_ptr<ShopProductPacket>, Product), (bool, IsNew))
};

struct GachaEntity {
  FIELDS((int, ProductId), (Korvane::InventoryType, InventoryType), (Korvane::GachaType, GachaType),
         (std::string, NameKey), (std::string, DescKey), (uint8_t, Sequence), (std::string, BannerImage),
         (std::string, BannerNameKey), (std::string, ProductImage),
         (Korvane::GachaPickupType, GachaPickupType),
         (std::shared_ptr<GachaPickupTargetPacket>, PickupTargetInfo), (int, ItemID), (int, ItemPrice1),
         (int, ItemPrice10), (GoodsType, PriceType), (int, Price1), (int, Price10), (int64_t, SaleRemainTime),
         (int, RequiredItemID), (int, RequiredAmount1), (int, RequiredAmount10), (uint8_t, PlayGachaCount),
         (std::vector<GachaPickupInfoPacket>, PickupInfos))
};

struct UserSeasonPassInfoEntity {
  FIELDS((int, CurrentLevel), (int, SeasonPassNumber), (int, GainExp), (bool, IsOpenPaidPass),
         (DateTime, RemainTime))
};

struct UserSeasonPassEntity {
  // The free and the paid reward of a level have separate flags, so taking one must not mark the
  // other.
  FIELDS((int, Level), (bool, IsGainReward), (bool, IsGainRewardPaid), (int, RepeatRewardCount))
};

struct UserStoryEntity {
  FIELDS((int, HeroId), (int, StoryId), (bool, IsRewarded), (bool, IsAddRewarded), (bool, IsOpenedWorld))
};

struct UserDurirudeEntity {
  FIELDS((std::vector<ClearDurirudeWorldPacket>, AreaInfos),
         (std::vector<MyDurirudeRankingPacket>, RankMyInfos), (std::vector<int>, InSeasonWorldIds),
         (std::vector<MyPrevDurirudeRankingPacket>, PrevRankMyInfos))
};

struct UserSeasonEntity {
  FIELDS((SeasonType, Type), (int, Num), (int16_t, WeeklyNum), (bool, IsCalculating),
         (DateTime, CalculateEndRemainTime), (bool, IsFinalSeason), (DateTime, SeasonEndTime),
         (DateTime, FinalSeasonEndTime))
};

}  // namespace Korvane
