/*
 * Turns master table rows and the clock into changes to one player's account: what the passing of
 * time renews, what things cost, what rewards bring and how far missions have come. PassTime
 * compares stored moments with now and starts a new month, week or day where one is due. Payments
 * check the balance before they take anything. Every reward method ends in Give, which changes the
 * account and records the result as JSON; experience can raise levels there, whose own rewards
 * come back through GiveSet. Note carries what happened to the missions, so missions have to be
 * renewed before the event that should count for them is noted.
 */
#include "player.h"

#include <set>

#include "data/config/global_config.h"
#include "data/enums/common_enums.h"
#include "data/missions/invasion_missions.h"
#include "dice.h"
#include "engine/core/text.h"
#include "master/config_masters.h"
#include "master/equip_masters.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "master/shop_masters.h"
#include "shop.h"
#include "worlds.h"

namespace Sandbox {
namespace {

constexpr ErrorCode NoMasterRow = ErrorCode::SYSTEM_NOT_FOUND_MASTER_DATA;
constexpr int MailDays = 30;
// Both the condition name that Note compares with the mission tables and the switch for its
// special handling, so the text has to match the tables exactly.
constexpr std::string_view AccountLevel = "AccountLevel";

// Covers the same kinds of goods as Player::Balance; a kind added to one needs a case in the
// other, or a short balance is reported as an invalid purchase type.
ErrorCode LackOf(GoodsType goods) {
  switch (goods) {
    case GoodsType::Coin:
      return ErrorCode::ERROR_NOT_ENOUGHT_GOLD;
    case GoodsType::Moonstone:
      return ErrorCode::ERROR_NOT_ENOUGHT_MOON_STONE;
    case GoodsType::Onyx:
      return ErrorCode::ERROR_NOT_ENOUGHT_ONYX;
    case GoodsType::Karma:
      return ErrorCode::ERROR_NOT_ENOUGHT_KARMA;
    case GoodsType::MemoryShard:
      return ErrorCode::ERROR_NOT_ENOUGHT_MEMORY_SHARD;
    case GoodsType::OblivionShard:
      return ErrorCode::ERROR_NOT_ENOUGHT_OBLIVIONSHARD;
    default:
      return ErrorCode::ERROR_INVALID_PURCHASE_TYPE;
  }
}

// The caller's enum decides how the item's type text is read: GiftOf reads the same column as
// ExpType or GoodsType, Player::Item as ItemType.
template <DescribedEnum E>
E ItemTypeOf(int itemId) {
  return ParseEnum<E>(Existing(ItemMaster::Get(itemId), ErrorCode::ERROR_NOT_FOUND_ITEM_PROTOTYPE).ItemType);
}

// The next daily reset on a day that begins something.
template <class Begins>
int64_t NextReset(DateTime now, Begins begins) {
  int hour = 0, minute = 0, second = 0;
  auto time = GlobalConfigMaster::GetString(E_GlobalConfig::WorldResetTime, "");
  std::sscanf(time.c_str(), "%d:%d:%d", &hour, &minute, &second);
  // Seconds from midnight to the reset: 04:30:00 gives (4 * 60 + 30) * 60 + 0 = 16200. Parts that
  // the text doesn't fill stay 0.
  auto reset = now.Date().AddSeconds((hour * 60 + minute) * 60 + second);
  while (reset <= now || !begins(reset)) reset = reset.AddDays(1);
  // Strictly after now: at 04:29 with a reset at 04:30 it is today's, at 04:30 sharp already
  // tomorrow's. A caller that stores it while handling a reset therefore can't trigger the same
  // reset again.
  return reset.Ticks;
}
int64_t NextDay(DateTime now) {
  return NextReset(now, [](DateTime) { return true; });
}
int64_t NextWeek(DateTime now) {
  // The remainder folds 7 to 0, so a table that counts the week from 1 to 7 still gives a valid
  // day.
  auto firstDay = static_cast<DayOfWeek>(GlobalConfigMaster::GetInt("WorldResetDay", 1) % 7);
  return NextReset(now, [firstDay](DateTime day) { return day.DayOfWeek() == firstDay; });
}
int64_t NextMonth(DateTime now) {
  return NextReset(now, [](DateTime day) { return day.Day() == 1; });
}

// Clamps before the cast, so a table value of 300 becomes 255 instead of wrapping round to 44, and
// -1 becomes 0.
uint8_t Byte(int value) { return static_cast<uint8_t>(std::clamp(value, 0, 255)); }

// Zero on either side means no restriction. A condition that wants world 5 refuses target 7, but
// accepts 5 and also 0, which Note passes when the event has no target.
bool MeansTarget(const std::string& conditionValue, int target) {
  for (auto name : {"TargetWorldID", "TargetRevenantID"})
    if (int wanted = FromJsonToInt(conditionValue, name); wanted && target && wanted != target) return false;
  return true;
}

// Each kind of mission has its own table, but all of them point into the same condition table.
// Null when either row is missing; Note then passes over the mission.
Row<MissionCompleteConditionMaster> ConditionOf(const MissionPacket& mission) {
  // The argument only carries the type: an empty master object picks the table, and its value is
  // never read.
  auto conditionIn = [&]<class Master>(const Master&) {
    auto row = Master::GetOrDefault(mission.MissionId);
    return row ? MissionCompleteConditionMaster::GetOrDefault(row->MissionCompleteConditionId) : nullptr;
  };
  switch (mission.MissionType) {
    case MissionType::Mission:
      return conditionIn(MissionMaster());
    case MissionType::Achievement:
      return conditionIn(AchievementMaster());
    case MissionType::Event:
      return conditionIn(EventMissionMaster());
    case MissionType::Guide:
      return conditionIn(GuideMissionMaster());
  }
  return nullptr;
}

// Of its missions; 0 for an event without any.
int MissionGroupOf(const EventMaster& event) {
  auto groupIn = [&]<class Game>(const Game&) {
    auto game = Game::GetOrDefault(event.EventTargetID);
    return game ? game->MissionGroupID : 0;
  };
  switch (ParseEnum<EventType>(event.EventType)) {
    case EventType::EventRevenantGacha:
    case EventType::EventRevenantCombine:
      // For these two kinds the target is itself the mission group, while the kinds below look the
      // group up in the row that the target names.
      return event.EventTargetID;
    case EventType::EventBattleContents:
      return InvasionMissionGroup({.EventTargetId = event.EventTargetID});
    case EventType::RevenantRegular:
      return groupIn(RevenantRegularEventMaster());
    case EventType::Bingo:
      return groupIn(BingoMaster());
    case EventType::Marble:
      return groupIn(MarbleMaster());
    default:
      return 0;
  }
}

// What is done before an event, or after it, counts for none of its missions.
bool IsCounted(const Player& player, const MissionPacket& mission) {
  if (mission.MissionType != MissionType::Event) return true;
  // Missions know only their group, not their event, so the link is found the other way round: one
  // running event with the same group is enough.
  int group = Existing(EventMissionMaster::Get(mission.MissionId)).MissionGroupID;
  return std::ranges::any_of(EventMaster::GetList(), [&](auto& event) {
    return player.Runs(*event) && MissionGroupOf(*event) == group;
  });
}

// Makes the account's missions those of the table, and those of the repeated kind new.
template <class Master>
void Renew(Account& account, MissionType type, std::string_view repeatType) {
  // Old is a mission whose row has left the table or whose row repeats with this period. Missions
  // of other types are never touched, as each call of Renew handles one table.
  auto isOld = [&](const MissionPacket& mission) {
    if (mission.MissionType != type) return false;
    auto row = Master::GetOrDefault(mission.MissionId);
    // Lets tables without a RepeatType column use the same template; their missions go only when
    // their row is gone.
    if constexpr (requires { row->RepeatType; })
      if (row && row->RepeatType == repeatType) return true;
    return !row;
  };
  std::erase_if(account.Missions, isOld);
  // Whatever survived keeps its progress and its MissionIdx. Every other row of the table gets a
  // fresh mission with a new id, which covers both the repeated ones just removed and rows that
  // are new in the table.
  std::set<int> kept;
  for (auto& mission : account.Missions)
    if (mission.MissionType == type) kept.insert(mission.MissionId);
  for (auto& row : Master::GetList())
    if (!kept.contains(row->id))
      account.Missions.push_back({.MissionIdx = ++account.LastId, .MissionId = row->id, .MissionType = type});
}

// Gifts that are things of their own and can't be added up. For equipment Param2 is the level of
// the piece, so summing two gifts would give one piece of a higher level instead of two pieces.
bool IsSingle(const Gift& gift) {
  return gift.RewardType == RewardType::Revenant || gift.RewardType == RewardType::Equipment ||
         gift.RewardType == RewardType::Cosmetic;
}

}  // namespace

// Rolls the amount once, between the row's minimum and maximum, so two calls for the same row can
// differ.
Gift GiftOf(const RewardMaster& reward) {
  Gift gift{.RewardType = ParseEnum<RewardType>(reward.RewardType),
            .Param1 = reward.AssetId,
            .Param2 = Dice::Range(reward.Min(), reward.Max() + 1),
            .Param4 = reward.Bonus()};
  // Give casts Param1 straight back to an enum for these types, so the asset id or the target name
  // has to become the enum's number here. The types not listed keep the asset id.
  if (gift.RewardType == RewardType::Exp) gift.Param1 = static_cast<int>(ItemTypeOf<ExpType>(reward.AssetId));
  if (gift.RewardType == RewardType::Goods)
    gift.Param1 = static_cast<int>(ItemTypeOf<GoodsType>(reward.AssetId));
  if (gift.RewardType == RewardType::AdmissionTicket)
    gift.Param1 = static_cast<int>(ParseEnum<AdmissionTicketType>(reward.TargetType()));
  return gift;
}

// Merges by type and target: 30 and 20 of the same item become one gift of 50. Single gifts never
// match and are appended each time.
void Stack(std::vector<Gift>& gifts, const Gift& gift) {
  auto same = std::ranges::find_if(gifts, [&](const Gift& other) {
    return !IsSingle(gift) && other.RewardType == gift.RewardType && other.Param1 == gift.Param1;
  });
  if (same == gifts.end()) return gifts.push_back(gift);
  Raise(same->Param2, gift.Param2);
  Raise(same->Param4, gift.Param4);
}

// Rolls the options that aren't locked and returns them all as JSON; the caller has to store the
// result in the piece. No skill appears twice on a piece.
std::string RollOptions(const EquipmentPacket& piece) {
  auto& master =
      Existing(EquipMaster::Get(piece.EquipmentId), ErrorCode::ERROR_NOT_FOUND_EQUIPMENT_PROTOTYPE);
  // 0 stands for no skill. The main skills of all equipment are ruled out too, so they can't turn
  // up as options.
  std::set<int> taken = {0};
  for (auto& row : EquipMaster::GetList())
    taken.insert({row->EquipSkillMain1, row->EquipSkillMain2, row->EquipSkillMain3});
  auto options = piece.ToEquipOptions();
  auto counts = GlobalConfigMaster::GetDataAtJson<std::vector<EquipSubSkillCount>>();
  // The rarity decides the number of slots. This comes before the locks are read, so a slot cut
  // off here no longer blocks its skill.
  for (auto& count : counts.value_or(std::vector<EquipSubSkillCount>()))
    if (count.Rarity == master.Rarity) options.resize(static_cast<size_t>(count.SkillCount));
  // Every lock is gathered before the first roll; otherwise an unlocked slot could take the skill
  // of a locked one that stands behind it.
  for (auto& option : options)
    if (option.IsLock) taken.insert(option.OptionID);
  for (auto& option : options) {
    if (option.IsLock) continue;
    std::vector<Row<EquipSkillMaster>> free;
    // The slot's own skill is left out so that a roll brings a change. With skills 11, 12 and 13
    // to choose from, 11 locked and 12 in this slot, only 13 is free.
    for (auto& skill : EquipSkillMaster::GetList())
      if (!taken.contains(skill->id) && skill->id != option.OptionID) free.push_back(skill);
    // All free skills weigh the same. With none free the slot keeps its skill, unless another slot
    // has taken it meanwhile; then it becomes 0 and is removed below.
    if (auto skill = Dice::Pick(free, [](auto&) { return 1; }))
      option.OptionID = skill->id;
    else if (taken.contains(option.OptionID))
      option.OptionID = 0;
    taken.insert(option.OptionID);
  }
  std::erase_if(options, [](auto& option) { return option.OptionID == 0; });
  return ToJson(options);
}

// ── Time ──

void Player::Begin() {
  account.Info.Level = 1;
  auto inventories = GlobalConfigMaster::GetDataAtJson<std::vector<InventoryConfig>>();
  for (auto& inventory : inventories.value_or(std::vector<InventoryConfig>())) {
    // Any inventory type other than Revenant sets the equipment slots.
    bool isHeroes = ParseEnum<InventoryType>(inventory.InventoryType) == InventoryType::Revenant;
    (isHeroes ? account.Info.RevenantInventorySlotCount : account.Info.EquipInventorySlotCount) =
        inventory.DefaultSlotCount;
  }
  for (auto& row : AdmissionTicketMaster::GetList())
    account.Tickets.push_back(
        {.Type = ParseEnum<AdmissionTicketType>(row->TicketType), .Amount = row->MaxCount});
  account.AdventureTime = now.Ticks;
  for (auto type : {InventoryType::Revenant, InventoryType::Equipment}) account.FreeSummons.push_back({type});

  Rewards rewards;
  for (auto& row : AccountInitialRewardMaster::GetList()) {
    // This table has text parameters whose meaning depends on the type: names for goods and
    // tickets, numbers for the rest.
    Gift gift{.RewardType = ParseEnum<RewardType>(row->RewardType), .Param2 = std::atoi(row->param2.c_str())};
    if (gift.RewardType == RewardType::Goods)
      gift.Param1 = static_cast<int>(ParseEnum<GoodsType>(row->param1));
    else if (gift.RewardType == RewardType::AdmissionTicket)
      gift.Param1 = static_cast<int>(ParseEnum<AdmissionTicketType>(row->param1));
    else
      gift.Param1 = std::atoi(row->param1.c_str());
    Give(rewards, CauseType::CreateAccount, gift);
  }
  // Has to follow the rewards, since the first team is made of the first two heroes they brought;
  // with fewer heroes it is smaller.
  TeamInfoPacket team{.TeamIdx = ++account.LastId, .TeamType = WorldType::Gloomrift};
  for (auto& hero : account.Heroes)
    if (team.Members.size() < 2) team.Members.push_back(hero.RevenantIdx);
  account.Teams.push_back(team);
}

// A clock that was put back since the last visit makes nothing take longer. Letters, offers and the season
// pass go by the calendar.
void Player::FollowClock() {
  // The files of older servers tell only its day.
  if (account.LastVisit == 0) account.LastVisit = account.NextDay - TimeSpan::FromDays(1).Ticks;
  // How far the clock went back, positive only then. The visit is stored in either case, so the
  // same step back is never made up for twice.
  auto back = std::exchange(account.LastVisit, now.Ticks) - now.Ticks;
  if (back <= 0) return;
  std::vector<int64_t*> moments = {&account.AdventureTime, &account.TowerSettled,
                                   &account.Info.NicknameChangeRemainTime};
  for (auto& ticket : account.Tickets) moments.push_back(&ticket.NextChargeTime);
  for (auto& summon : account.FreeSummons) moments.push_back(&summon.NextFreeGachaRemainTime);
  for (auto& hero : account.Heroes) moments.push_back(&hero.SweepReturnRemainTime);
  if (account.Spin) moments.push_back(&account.Spin->PlayRemainTime);
  // The wait stays the same: last visit 10:00, now 08:00, a ticket due at 10:30 moves to 08:30.
  // The lower bound keeps 0, which means no moment is set, from becoming negative.
  for (auto* moment : moments) *moment = std::max<int64_t>(*moment - back, 0);
  // The resets depend on the time of day, so they aren't shifted but brought no further away than
  // the next one seen from now.
  account.NextDay = std::min(account.NextDay, NextDay(now));
  account.NextWeek = std::min(account.NextWeek, NextWeek(now));
  account.NextMonth = std::min(account.NextMonth, NextMonth(now));
}

// FollowClock has to come first, because everything after it compares stored moments with now.
void Player::PassTime() {
  FollowClock();
  // The setting is used up by the exchange, so the delay counts once from this moment and not
  // again on later calls.
  if (int seconds = std::exchange(account.TowerSettling, 0))
    account.TowerSettled = now.AddSeconds(seconds).Ticks;
  RefillTickets();
  RenewSeasonPass();
  // The day comes last because StartDay notes the login. If the week began after it, RenewMissions
  // would throw away the login just counted for the weekly missions.
  if (now.Ticks >= account.NextMonth) StartMonth();
  if (now.Ticks >= account.NextWeek) StartWeek();
  if (now.Ticks >= account.NextDay) StartDay();
  // Mail with an expiry of 0 stays for good.
  std::erase_if(account.Mails,
                [this](auto& mail) { return mail.ExpireTime != 0 && mail.ExpireTime <= now.Ticks; });
}

// Runs once however long the player was away, since the next reset is worked out from now: after
// five days' absence TotalLoginDay grows by one, and attendance and memberships move by one step.
void Player::StartDay() {
  account.NextDay = NextDay(now);
  account.IsFirstLoginOfDay = true;
  ++account.Info.TotalLoginDay;

  // A missing ticket row leaves both of its daily purchase limits at 0.
  auto elixir = AdmissionTicketMaster::GetOrDefault(1);
  auto adventure = GlobalConfigMaster::GetDataAtJson<AdventureConfig>().value_or(AdventureConfig());
  account.LeftToday = {.ElixirChargeByGem = Byte(elixir ? elixir->DailyBuyLimitCount : 0),
                       .ElixirChargeByAd = Byte(elixir ? elixir->DailyBuyLimitCountAD : 0),
                       .AdventureCountByAd = Byte(adventure.QuicklyPickup.LimitCountForAd),
                       .AdventureCountByElixir = Byte(adventure.QuicklyPickup.LimitCountForStamina),
                       .GloomriftContinueCountByAd = Byte(GlobalConfigMaster::GetInt("ContinueCountAD", 1))};

  account.Challenges.clear();
  auto entries = GlobalConfigMaster::GetDataAtJson<DailyBattleResetCount>().value_or(DailyBattleResetCount());
  for (auto& world : WorldMaster::GetList()) {
    auto type = ParseEnum<E_WorldType>(world->WorldType);
    bool isLimited =
        type == E_WorldType::Storehouse || type == E_WorldType::Zedizev || type == E_WorldType::Invasion;
    auto isSame = [&](auto& challenge) { return challenge.WorldGroupId == world->GroupId; };
    // Several worlds can share a group, but the entries are counted per group, so only the first
    // world of each adds a challenge.
    if (isLimited && std::ranges::none_of(account.Challenges, isSame))
      account.Challenges.push_back(
          {.WorldGroupId = world->GroupId, .EnterableCount = Byte(entries.InitCount)});
  }
  for (auto& attendance : account.Attendances) {
    // The step moves on only if its reward was taken. A player who didn't take it finds the same
    // step again.
    if (!std::exchange(attendance.IsReceived, false)) continue;
    ++attendance.NowStep;
  }
  account.KarmaShop.clear();
  account.KarmaRefreshes = 0;
  RenewPurchases(*this, PurchaseLimitType::Daily);
  RenewMissions("Daily");
  PayMembers();
  AnnounceOffers(PurchaseLimitType::SaleTime, 0);
  // After RenewMissions, so that the new daily missions count this login.
  Note("Login");
  // Renewed missions start without progress; this puts the present level into those that ask for
  // one, even if no level is gained today.
  Note(AccountLevel);
}

// The pass of the running season, or else the first one. Without a date it ends with the month.
void Player::RenewSeasonPass() {
  auto& pass = account.SeasonPass;
  int season = 0;
  auto end = NextMonth(now);
  // If several season pass events run at once, the last one decides the season, and the last one
  // with a date decides the end.
  for (auto& event : EventMaster::Where<&EventMaster::EventType>(EnumName(EventType::SeasonPass))) {
    if (!Runs(*event)) continue;
    season = event->Season;
    if (!event->EndDate.empty()) end = ToDateTime(event->EndDate).Ticks;
  }
  if (auto levels = SeasonPassMaster::GetList(); season == 0 && !levels.empty())
    season = levels.front()->Season;
  // The same season starts over once its time is up, so a pass that ends with the month begins
  // again at level 1 each month.
  if (season == pass.SeasonPassId && now.Ticks < pass.ExpireTime) return;
  size_t count = 0;
  // One flag for each paid level, and just as many for the free rewards. GiveExp derives the
  // highest level from this size.
  for (auto& level : SeasonPassMaster::Where<&SeasonPassMaster::Season>(season))
    count += level->SeasonPassRewardType == EnumName(SeasonPassRewardType::Paid);
  pass = {.SeasonPassId = season,
          .Level = 1,
          .RewardFlag = std::vector<uint8_t>(count),
          .PaidRewardFlag = std::vector<uint8_t>(count),
          .RegTime = now.Ticks,
          .ExpireTime = end};
}

void Player::StartWeek() {
  EndTowerSeason(*this);
  account.NextWeek = NextWeek(now);
  RenewPurchases(*this, PurchaseLimitType::Weekly);
  RenewMissions("Weekly");
}

void Player::StartMonth() {
  account.NextMonth = NextMonth(now);
  RenewPurchases(*this, PurchaseLimitType::Monthly);
}

// The first day's share came with the purchase.
void Player::PayMembers() {
  std::erase_if(account.Memberships, [](auto& membership) { return membership.RemainStep == 0; });
  for (auto& membership : account.Memberships) {
    // A negative count never runs down, and such a membership gets no daily share here.
    if (membership.RemainStep < 0) continue;
    ++membership.NowStep;
    --membership.RemainStep;
    account.DueRewards.push_back(membership.RewardGroupId);
  }
}

void Player::AnnounceOffers(PurchaseLimitType condition, int target) {
  for (auto& offer : Offer(condition, target)) account.NewOffers.push_back(offer.ProductId);
}

// Goes through all four tables in each period, so rows added to or taken from a table take effect
// even if they don't repeat.
void Player::RenewMissions(std::string_view repeatType) {
  Renew<MissionMaster>(account, MissionType::Mission, repeatType);
  Renew<EventMissionMaster>(account, MissionType::Event, repeatType);
  Renew<AchievementMaster>(account, MissionType::Achievement, repeatType);
  Renew<GuideMissionMaster>(account, MissionType::Guide, repeatType);
  // The steps of this period count afresh along with its missions.
  account.MissionSteps[static_cast<int>(ParseEnum<MissionRepeatType>(repeatType))] = 0;
}

// Adds up from zero, so it can be called after any change of memberships and an ended one no
// longer counts. The refill then starts or stops the timers for the new maximum.
void Player::RenewTicketMaximum() {
  account.MoreTickets = 0;
  for (auto& buff : ShopProductBuffMaster::GetList())
    if (buff->Enable && HasMembership(buff->ProductID)) account.MoreTickets += buff->ElixirMaxCount;
  RefillTickets();
}

// Works from stored moments alone, so it can be called at any time and as often as needed.
// NextChargeTime is 0 while nothing is being charged.
void Player::RefillTickets() {
  for (auto& row : AdmissionTicketMaster::GetList()) {
    auto& ticket = Ticket(ParseEnum<AdmissionTicketType>(row->TicketType));
    int64_t interval = row->ChargingTime * TicksPerSecond;
    int most = row->MaxCount + account.MoreTickets;
    // An amount above the maximum, as rewards can bring, is kept; it only stops the timer.
    if (ticket.Amount >= most || interval <= 0) {
      ticket.NextChargeTime = 0;
      continue;
    }
    if (ticket.NextChargeTime == 0) {
      ticket.NextChargeTime = now.Ticks + interval;
      if (ticket.Type != AdmissionTicketType::Elixir)  // comes with the new day at the latest
        ticket.NextChargeTime = std::min(ticket.NextChargeTime, NextDay(now));
    }
    // Makes up for the whole absence and keeps the part of an interval already waited: with 10
    // minutes each, a charge due at 12:00 and now 12:15, one ticket is added and the next is due
    // at 12:20.
    while (ticket.NextChargeTime <= now.Ticks && ticket.Amount < most) {
      ++ticket.Amount;
      ticket.NextChargeTime += interval;
    }
    if (ticket.Amount >= most) ticket.NextChargeTime = 0;
  }
}

// ── What there is ──

RevenantPacket& Player::Hero(int64_t id) {
  auto hero = std::ranges::find(account.Heroes, id, &RevenantPacket::RevenantIdx);
  Demand(hero != account.Heroes.end(), ErrorCode::ERROR_NOT_FOUND_REVENANT);
  return *hero;
}

EquipmentPacket& Player::Piece(int64_t id) {
  auto piece = std::ranges::find(account.Equipment, id, &EquipmentPacket::EquipmentIdx);
  Demand(piece != account.Equipment.end(), ErrorCode::ERROR_NOT_FOUND_EQUIPMENT_DATA);
  return *piece;
}

// A copy for reporting, not the stored entry. For an item the player never had it builds an entry
// without adding it to the account.
ItemPacket Player::Item(int itemId) const {
  auto item = std::ranges::find(account.Items, itemId, &ItemPacket::ItemId);
  if (item != account.Items.end()) return *item;
  return {.ItemId = itemId, .ItemType = ItemTypeOf<ItemType>(itemId)};
}

// Refers to the live amount, through which Pay and Give change it. Goods without a balance are
// refused by an exception, so callers need no check of their own.
int64_t& Player::Balance(GoodsType goods) {
  auto& bag = account.Goods;
  switch (goods) {
    case GoodsType::Coin:
      return bag.Coin;
    case GoodsType::Moonstone:
      return bag.MoonStone;
    case GoodsType::Onyx:
      return bag.Onyx;
    case GoodsType::Karma:
      return bag.Karma;
    case GoodsType::MemoryShard:
      return bag.MemoryShard;
    case GoodsType::OblivionShard:
      return bag.OblivionShard;
    default:
      throw Refusal(ErrorCode::ERROR_INVALID_PURCHASE_TYPE);
  }
}

// Adds an entry for a type the account doesn't have yet, so it never fails. It can thereby grow
// the list while another ticket is being referred to.
AdmissionTicketPacket& Player::Ticket(AdmissionTicketType type) {
  auto ticket = std::ranges::find(account.Tickets, type, &AdmissionTicketPacket::Type);
  return ticket != account.Tickets.end() ? *ticket
                                         : account.Tickets.emplace_back(AdmissionTicketPacket{type});
}

// The world id itself is the measure. Worlds of other types and ids without a row are passed over;
// 0 means none is cleared.
int Player::HighestCleared() const {
  int highest = 0;
  for (int worldId : account.ClearedWorlds) {
    auto world = WorldMaster::GetOrDefault(worldId);
    if (world && world->WorldType == EnumName(E_WorldType::Gloomrift)) highest = std::max(highest, worldId);
  }
  return highest;
}

bool Player::HasMembership(int productId) const {
  return std::ranges::count(account.Memberships, productId, &MembershipPacket::ProductId) > 0;
}

// Changes only the copy: the account keeps the moment of the next free summon, the result holds
// the time that remains.
std::vector<FreeGachaTimePacket> Player::FreeSummons() const {
  auto summons = account.FreeSummons;
  for (auto& summon : summons) summon.NextFreeGachaRemainTime = Remaining(summon.NextFreeGachaRemainTime);
  return summons;
}

// ── Paying ──

void Player::Pay(GoodsType goods, int64_t amount) {
  // A negative price would otherwise add to the balance.
  Demand(amount >= 0, ErrorCode::ERROR_INVALID_COUNT);
  // Before the lookup, so a price of 0 passes even for goods that have no balance.
  if (amount == 0) return;
  auto& balance = Balance(goods);
  Demand(balance >= amount, LackOf(goods));
  balance -= amount;
}

ItemPacket Player::PayItem(int itemId, int amount) {
  Demand(amount >= 0, ErrorCode::ERROR_INVALID_COUNT);
  auto item = std::ranges::find(account.Items, itemId, &ItemPacket::ItemId);
  Demand(amount == 0 || (item != account.Items.end() && item->Amount >= amount),
         ErrorCode::ERROR_NOT_ENOUGHT_ITEM_AMOUNT);
  // Only an amount above 0 proves that the entry exists; for 0 the check above also passes without
  // one. An entry that is used up stays in the list with amount 0.
  if (amount > 0) item->Amount -= amount;
  return Item(itemId);
}

AdmissionTicketPacket Player::PayTicket(AdmissionTicketType type, int amount) {
  auto& ticket = Ticket(type);
  Demand(ticket.Amount >= amount, ErrorCode::ERROR_NOT_ENOUGHT_STAMINA);
  ticket.Amount -= amount;
  if (type == AdmissionTicketType::Elixir) Note("Stamina", amount);
  // Falling below the maximum has to start the timer.
  RefillTickets();
  // Looked up afresh because the refill may have added tickets to the list, after which the
  // earlier reference might not hold.
  return Ticket(type);
}

// Takes goods by name and items by number. The result tells only the items, each once and in its
// last state: paying 3 and then 2 of an item with 10 in stock reports it once, with 5.
std::vector<ItemPacket> Player::Pay(const std::vector<Cost>& costs) {
  std::vector<ItemPacket> items;
  for (auto& cost : costs) {
    if (cost.kind == EnumName(RewardType::Goods)) {
      Pay(ParseEnum<GoodsType>(cost.what), cost.amount);
      continue;
    }
    int itemId = std::atoi(cost.what.c_str());
    // Text that isn't a number also reads as 0 and costs nothing.
    if (itemId == 0) continue;
    auto state = PayItem(itemId, cost.amount);
    std::erase_if(items, [&](auto& item) { return item.ItemId == itemId; });
    items.push_back(state);
  }
  return items;
}

// ── Getting ──

void Player::Give(Rewards& rewards, CauseType cause, const Gift& gift) {
  int target = gift.Param1, amount = gift.Param2;
  std::vector<int> levels;
  std::string data;
  switch (gift.RewardType) {
    case RewardType::Exp: {
      ExpPacket exp{.ExpType = static_cast<ExpType>(target), .Value = amount};
      // Fills in the level reached and what is left over, so the JSON has to be made after it.
      levels = GiveExp(exp);
      data = ToJson(exp);
      break;
    }
    case RewardType::Goods: {
      auto type = static_cast<GoodsType>(target);
      Raise(amount, gift.Param4);
      auto& balance = Balance(type);
      Raise(balance, amount);
      data = ToJson(GoodsRewardPacket{type, amount, balance});
      break;
    }
    case RewardType::Revenant: {
      int group = Existing(RevenantMaster::Get(target)).GroupKey;
      RevenantPacket hero{
          .RevenantIdx = ++account.LastId, .RevenantId = target, .Level = 1, .RegTime = now.Ticks};
      account.Heroes.push_back(hero);
      // The book has one entry per hero group, so a second hero of the same group adds nothing to
      // it.
      if (std::ranges::count(account.HeroBook, group, &RevenantStoryPacket::RevenantGroupId) == 0)
        account.HeroBook.push_back({.RevenantGroupId = group});
      data = ToJson(hero);
      break;
    }
    case RewardType::Equipment: {
      EquipmentPacket piece{.EquipmentIdx = ++account.LastId,
                            .EquipmentId = target,
                            .Level = static_cast<int16_t>(std::max(amount, 1)),
                            .RegTime = now.Ticks};
      piece.OptionString = RollOptions(piece);
      account.Equipment.push_back(piece);
      data = ToJson(piece);
      break;
    }
    case RewardType::Item: {
      auto item = std::ranges::find(account.Items, target, &ItemPacket::ItemId);
      // The entry is made first and the amount added afterwards, so new and known items take the
      // same path.
      if (item == account.Items.end()) {
        account.Items.push_back(Item(target));
        item = std::prev(account.Items.end());
        item->RegTime = now.Ticks;
      }
      Raise(item->Amount, amount);
      data = ToJson(ItemRewardPacket{target, item->ItemType, amount, item->Amount, item->RegTime});
      break;
    }
    case RewardType::AdmissionTicket: {
      auto& ticket = Ticket(static_cast<AdmissionTicketType>(target));
      Raise(ticket.Amount, amount);
      data = ToJson(AdmissionTicketRewardPacket{
          .TicketType = ticket.Type, .Value = amount, .TotalValue = ticket.Amount});
      break;
    }
    case RewardType::Cosmetic: {
      bool isFrame = Existing(CosmeticMaster::Get(target)).Type == EnumName(CosmeticType::ProfileFrame);
      auto& owned = isFrame ? account.Info.ProfileImage.Frames : account.Info.ProfileImage.Images;
      // Owning it twice has no effect, though the reward is still reported.
      if (std::ranges::count(owned, target) == 0) owned.push_back(target);
      data = ToJson(CosmeticRewardPacket{target});
      break;
    }
    case RewardType::InventorySlot: {
      auto type = static_cast<InventoryType>(target);
      auto& slots = type == InventoryType::Revenant ? account.Info.RevenantInventorySlotCount
                                                    : account.Info.EquipInventorySlotCount;
      Raise(slots, amount);
      data = ToJson(InventorySlotRewardPacket{type, amount, slots});
      break;
    }
    case RewardType::None:
      throw Refusal(NoMasterRow);
  }
  // Before the level rewards, so the list shows the experience first and then what it led to.
  // Those rewards may hold experience themselves and come through here again. GiveExp raises the
  // level only to rows that exist, so the row is there for each one.
  rewards.push_back({EnumName(cause), gift.RewardType, cause, data});
  for (int level : levels)
    GiveSet(rewards, CauseType::AccountLevelup, UserLevelTableMaster::Get(level)->RewardGroup);
}

// Both takes and returns through exp: Value goes in, the level reached and the remainder come out.
// The result lists the account levels gained, for which Give hands out rewards; the season pass
// gives an empty list.
std::vector<int> Player::GiveExp(ExpPacket& exp) {
  std::vector<int> levels;
  if (exp.ExpType == ExpType::SeasonPassExp) {
    auto& pass = account.SeasonPass;
    // At least 1, because the loop below would never end with 0.
    int need = std::max(
        GlobalConfigMaster::GetDataAtJson<SeasonPassConfig>().value_or(SeasonPassConfig()).LevelupNeedExp, 1);
    int total = pass.Exp + exp.Value;
    int last = static_cast<int>(pass.RewardFlag.size()) - 1;  // the level after it is the one that repeats
    // With 100 needed, 80 held and 250 gained, the total of 330 makes three levels and leaves 30.
    // Once the last level is reached, each further 100 adds a repeat reward instead.
    for (; total >= need; total -= need) {
      if (pass.Level < last)
        ++pass.Level;
      else
        ++pass.RepeatRewardCount;
      exp.IsLevelup = true;
    }
    pass.Exp = static_cast<int16_t>(total);
    exp.NowLevel = pass.Level;
    exp.NowExp = pass.Exp;
    return levels;
  }
  auto& info = account.Info;
  info.Exp += exp.Value;
  // One gain can pass several levels: from level 1 with 290 held, and 100 and 150 needed, the
  // account reaches level 3 with 40 left, and the list is 2, 3.
  while (true) {
    auto level = UserLevelTableMaster::GetOrDefault(info.Level);
    if (!level || info.Exp < level->GainExp) break;
    if (!UserLevelTableMaster::GetOrDefault(info.Level + 1)) {  // the last one stays full
      info.Exp = level->GainExp;
      break;
    }
    info.Exp -= level->GainExp;
    levels.push_back(++info.Level);
    AnnounceOffers(PurchaseLimitType::AccountLevel, info.Level);
  }
  // Once is enough, since Note reads the level from the account and not from the call.
  if (!levels.empty()) Note(AccountLevel);
  exp.IsLevelup = !levels.empty();
  exp.NowLevel = info.Level;
  exp.NowExp = info.Exp;
  return levels;
}

// The amount is rolled once per row and then multiplied: a roll of 5 with times 3 adds 5 * 2 and
// gives 15 in one reward. Single gifts are given one by one, so each piece of equipment gets its
// own id and its own options.
void Player::GiveSet(Rewards& rewards, CauseType cause, int rewardGroupKey, int times) {
  for (auto& row : RewardMaster::Where<&RewardMaster::GroupKey>(rewardGroupKey)) {
    auto gift = GiftOf(*row);
    bool isSingle = IsSingle(gift);
    if (!isSingle) {
      // Multiplied in 64 bits, since the product can exceed an int.
      Raise(gift.Param2, int64_t{gift.Param2} * (times - 1));
      Raise(gift.Param4, int64_t{gift.Param4} * (times - 1));
    }
    for (int i = 0; i < (isSingle ? times : 1); ++i) Give(rewards, cause, gift);
  }
}

Rewards Player::GiveSet(CauseType cause, int rewardGroupKey, int times) {
  Rewards rewards;
  GiveSet(rewards, cause, rewardGroupKey, times);
  return rewards;
}

// Stacks across all the groups before giving, so the same goods from several groups show up as one
// reward.
Rewards Player::GiveSets(CauseType cause, const std::vector<int>& rewardGroupKeys) {
  std::vector<Gift> gifts;
  for (int key : rewardGroupKeys)
    for (auto& row : RewardMaster::Where<&RewardMaster::GroupKey>(key)) Stack(gifts, GiftOf(*row));
  Rewards rewards;
  for (auto& gift : gifts) Give(rewards, cause, gift);
  return rewards;
}

// The reverse of Pay for a list of costs, read by the same rules. Costs for the same thing are
// summed first and come back as one reward.
Rewards Player::GiveBack(CauseType cause, const std::vector<Cost>& costs) {
  OrderedMap<std::string, Gift> gifts;
  for (auto& cost : costs) {
    bool isGoods = cost.kind == EnumName(RewardType::Goods);
    int target = isGoods ? static_cast<int>(ParseEnum<GoodsType>(cost.what)) : std::atoi(cost.what.c_str());
    // Has to come before the map access, which would create an empty gift for it.
    if (target == 0) continue;
    auto& gift = gifts[cost.what];
    gift.RewardType = isGoods ? RewardType::Goods : RewardType::Item;
    gift.Param1 = target;
    gift.Param2 += cost.amount;
  }
  Rewards rewards;
  for (auto& entry : gifts) Give(rewards, cause, entry.second);
  return rewards;
}

// For rewards that are shown later than they were given: rewrites their totals and states from the
// present account and drops heroes and equipment that are gone.
void Player::BringUpToDate(Rewards& rewards) {
  // The data argument only tells which packet to read; its value is replaced at once.
  auto renew = [](RewardPacket& reward, auto data, auto change) {
    data = FromJson<decltype(data)>(reward.Data);
    change(data);
    reward.Data = ToJson(data);
  };
  // As if all were given now: what comes after a reward isn't in its total.
  std::map<std::pair<RewardType, int>, int64_t> later;
  // Returns what is held less what the later rewards brought, then adds this reward for the
  // earlier ones. With 100 coins now and rewards of 30 and then 20, the second shows 100 and the
  // first 80. What was spent since could push this below 0, hence the bound.
  auto totalOf = [&](RewardType type, int what, int value, int64_t held) {
    auto& given = later[{type, what}];
    return std::max<int64_t>(held - std::exchange(given, given + value), 0);
  };
  // From last to first, because each total needs the sum of the rewards behind it.
  for (auto last = rewards.rbegin(); last != rewards.rend(); ++last) {
    auto& reward = *last;
    auto type = reward.Type;
    switch (type) {
      case RewardType::Exp:
        renew(reward, ExpPacket(), [&](ExpPacket& exp) {
          bool isPass = exp.ExpType == ExpType::SeasonPassExp;
          exp.NowLevel = isPass ? account.SeasonPass.Level : account.Info.Level;
          exp.NowExp = isPass ? account.SeasonPass.Exp : account.Info.Exp;
        });
        break;
      case RewardType::Goods:
        renew(reward, GoodsRewardPacket(), [&](GoodsRewardPacket& goods) {
          int what = static_cast<int>(goods.GoodsType);
          goods.TotalValue = totalOf(type, what, goods.Value, Balance(goods.GoodsType));
        });
        break;
      case RewardType::Revenant:
        // The empty data marks the reward for removal at the end; erasing here would disturb the
        // iteration.
        if (std::ranges::count(account.Heroes, FromJson<RevenantPacket>(reward.Data).RevenantIdx,
                               &RevenantPacket::RevenantIdx) == 0)
          reward.Data.clear();
        break;
      case RewardType::Equipment: {
        auto held = std::ranges::find(account.Equipment, FromJson<EquipmentPacket>(reward.Data).EquipmentIdx,
                                      &EquipmentPacket::EquipmentIdx);
        // Shows the piece as it is now, with any level or options changed since, not as it was
        // given.
        reward.Data = held == account.Equipment.end() ? "" : ToJson(*held);
        break;
      }
      case RewardType::Item:
        renew(reward, ItemRewardPacket(), [&](ItemRewardPacket& item) {
          item.TotalValue =
              static_cast<int>(totalOf(type, item.ItemId, item.Value, Item(item.ItemId).Amount));
        });
        break;
      case RewardType::AdmissionTicket:
        renew(reward, AdmissionTicketRewardPacket(), [&](AdmissionTicketRewardPacket& ticket) {
          int what = static_cast<int>(ticket.TicketType);
          ticket.TotalValue =
              static_cast<int>(totalOf(type, what, ticket.Value, Ticket(ticket.TicketType).Amount));
        });
        break;
      case RewardType::InventorySlot:
        renew(reward, InventorySlotRewardPacket(), [&](InventorySlotRewardPacket& slots) {
          slots.TotalValue = slots.InventoryType == InventoryType::Revenant
                                 ? account.Info.RevenantInventorySlotCount
                                 : account.Info.EquipInventorySlotCount;
        });
        break;
      case RewardType::Cosmetic:
      case RewardType::None:
        break;
    }
  }
  std::erase_if(rewards, [](auto& reward) { return reward.Data.empty(); });
}

// The gifts are only attached as JSON and not added to the account here. PassTime removes the mail
// after MailDays.
void Player::SendMail(MailType type, const std::string& title, const std::vector<Gift>& gifts) {
  account.Mails.push_back({.MailIdx = ++account.LastId,
                           .MailType = type,
                           .Title = title,
                           .AttachedItems = gifts.empty() ? "" : ToJson(gifts),
                           .RegTime = now.Ticks,
                           .ExpireTime = now.AddDays(MailDays).Ticks});
}

// ── Missions ──

void Player::Note(std::string_view conditionType, int count, int target) {
  // These still hold in an event that begins later.
  bool isLasting = conditionType == AccountLevel || conditionType == "EquipHero";
  for (auto& mission : account.Missions) {
    if (mission.StateType != MissionStateType::Progress) continue;
    auto condition = ConditionOf(mission);
    if (!condition || condition->ConditionType != conditionType) continue;
    // An event mission normally needs its event to be running. Level and equipped heroes describe
    // a state and not a deed, so they count at any time.
    if (!isLasting && !IsCounted(*this, mission)) continue;
    if (!MeansTarget(condition->ConditionTypeValue, target)) continue;
    // The level is set as it is, equipped heroes keep the best count seen, and everything else
    // adds up without falling below 0.
    if (conditionType == AccountLevel)
      mission.Value = account.Info.Level;
    else if (conditionType == "EquipHero")
      mission.Value = std::max(mission.Value, count);
    else
      mission.Value = std::max(mission.Value + count, 0);
    // The value isn't cut to the goal: at 4 of 5 a count of 2 completes the mission with 6.
    if (mission.Value >= FromJsonToInt(condition->ConditionTypeValue, "CompleteValue"))
      mission.StateType = MissionStateType::Complete;
  }
}

}  // namespace Sandbox
