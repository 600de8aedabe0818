#pragma once

#include "data/packets/account_packets.h"
#include "data/packets/battle_packets.h"
#include "data/packets/hero_packets.h"
#include "data/packets/lobby_packets.h"
#include "data/packets/reward_packets.h"
#include "data/packets/shop_packets.h"
#include "engine/core/ordered_map.h"

namespace Sandbox {
using namespace Korvane;

// Something that happened so many times: a purchase, a summon, an event that missions count.
using Counts = OrderedMap<int, int>;
// The end of something, by its id.
using Ends = OrderedMap<int, int64_t>;

using Choices = OrderedMap<int, std::vector<int>>;

// A battle from its entry to its end.
struct Run {
  FIELDS((int, WorldId), (bool, IsPractice), (std::vector<RoomLayoutPacket>, Rooms),
         (std::vector<int>, RoomIds),          // in the same order
         (std::vector<std::string>, Weapons),  // of the heroes
         (int, Room),                          // the current one, from 0
         (bool, IsStarted), (bool, IsFought),  // of that room
         (int, RoomSoul), (int, RoomDrops), (int, Soul), (int, Points), (int, Drops), (int, ContinuesLeft),
         (int, RerollsLeft), (int, LastBoardKey), (std::vector<SelectSkillBoardPacket>, Boards),
         (Counts, BoardGroups),  // the skill groups that they draw from
         (std::vector<BattleSkillPacket>, Skills),
         (Counts, StartSkills),             // the levels of the relics that the heroes begin with
         (int, FoundSoul),                  // on entering rooms, since the last fight
         (int64_t, PlayTime), (int, Luck))  // seeds the dice for each room
};

// A call that a run takes only once, and its answer.
struct RunAct {
  FIELDS((std::string, Request), (std::string, Response))
};

// What the lobby is told once: again until its next call shows that the client has heard it.
struct LobbyNews {
  FIELDS((bool, IsFirstLoginOfDay), (std::vector<RewardPacket>, Gifts), (std::vector<int>, Offers))
};

// All that the server knows of a player, as it stands in its file. Times are the server's ticks; fields of
// packets that tell a remaining time hold its end here.
struct Account {
  FIELDS((std::string, MemberId),   // of the sign-in service
         (std::string, MemberKey),  // the first that he signed in with; none in the files of older servers
         (AccountPacket, Info), (GoodsBagPacket, Goods), (std::vector<AdmissionTicketPacket>, Tickets),
         (std::vector<RevenantPacket>, Heroes), (std::vector<RevenantStoryPacket>, HeroBook),
         (std::vector<EquipmentPacket>, Equipment), (std::vector<ItemPacket>, Items),
         (std::vector<TeamInfoPacket>, Teams), (int64_t, LastId),

         (int64_t, LastVisit), (int64_t, NextDay),  // when today's counts end
         (int64_t, NextWeek), (int64_t, NextMonth), (bool, IsFirstLoginOfDay), (LobbyNews, UnheardNews),
         (DailyUseLimitPacket, LeftToday), (std::vector<WorldChallengeCountPacket>, Challenges),

         (std::vector<int>, ClearedWorlds), (std::vector<int>, Trials),  // of hero events, that have paid
         (std::vector<GloomriftWorldGainStarDataPacket>, Stars),
         (std::vector<ClearDurirudeWorldPacket>, Tower),  // this week's
         (std::vector<MyPrevDurirudeRankingPacket>, LastTower), (bool, IsLastTowerPaid),
         (int, TowerSettling),     // seconds that its ranks will still be counted, where a journey says so
         (int64_t, TowerSettled),  // when they are
         (std::shared_ptr<Sandbox::Run>, Run), (RunAct, LastRunAct),  // since a room last began

         (std::vector<int>, Tutorials), (std::vector<MissionPacket>, Missions),
         (Counts, MissionSteps),  // rewards for several missions taken, by kind of repetition
         (SeasonPassPacket, SeasonPass), (std::vector<AttendancePacket>, Attendances),
         (std::vector<MailPacket>, Mails), (int64_t, AdventureTime), (std::vector<std::string>, Notices),
         (std::string, BannerLink),  // of the lobby, where a journey has set them

         (Counts, Purchases), (std::vector<MembershipPacket>, Memberships),
         (std::vector<int>, DueRewards),  // of memberships: sets that the next visit to the lobby pays
         (int, MoreTickets),              // by which they raise the maximum since the last visit there
         (std::vector<std::string>, DeliveredOrders),  // of the store, by their numbers
         (Ends, Offers),                               // of the pop-up shop
         (std::vector<int>, NewOffers),                // for the lobby's next reply
         (std::vector<int>, ToldOffers),               // by other replies, since the last visit there
         (Counts, Summons), (std::vector<FreeGachaTimePacket>, FreeSummons),
         (Choices, FeaturedHeroes),  // that the player chose, by banner
         (std::vector<KarmaShopProductPacket>, KarmaShop), (int, KarmaRefreshes),

         (std::shared_ptr<BingoGamePacket>, Bingo), (std::shared_ptr<MarbleGamePacket>, Marble),
         (std::shared_ptr<SpinGamePacket>, Spin), (std::shared_ptr<CollectGameDataPacket>, Collection),
         (std::string,
          LoadedDice),  // the next faces, bonus tiles or symbols of these games: "3;6", even wrong
         (std::string, LoadedRelic))  // the HeroSkillId of one that the next relic room or dog offers
};

}  // namespace Sandbox
