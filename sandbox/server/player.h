#pragma once

#include <stdexcept>

#include "account.h"
#include "data/enums/error_code.h"
#include "framework/data/util/date_time.h"
#include "master/reward_masters.h"
#include "master/world_masters.h"

namespace Sandbox {

// A wish that the server doesn't grant. Nothing of its call stays.
struct Refusal : std::runtime_error {
  explicit Refusal(ErrorCode why) : std::runtime_error(EnumName(why)), code(why) {}
  ErrorCode code;
};
inline void Demand(bool isGranted, ErrorCode otherwise) {
  if (!isGranted) throw Refusal(otherwise);
}
// For numbers of something that a call names.
inline void DemandCount(int64_t count) {
  Demand(count > 0 && count <= INT16_MAX, ErrorCode::ERROR_INVALID_COUNT);
}
// For rows that a call names.
template <class T>
const T& Existing(const Row<T>& row, ErrorCode otherwise = ErrorCode::SYSTEM_NOT_FOUND_MASTER_DATA) {
  Demand(row != nullptr, otherwise);
  return *row;
}

// Adds as much as the amount's type can hold.
template <class T>
void Raise(T& amount, int64_t by) {
  if (__builtin_add_overflow(amount, by, &amount)) amount = std::numeric_limits<T>::max();
}

// What is given: an id (or the number of a currency, an inventory, a kind of experience or ticket) and how
// many of it, or the level of a piece of equipment.
using Gift = MailRewardData;
Gift GiftOf(const RewardMaster& reward);
// Adds it to what the list holds of the same. Heroes, equipment and cosmetics stay single.
void Stack(std::vector<Gift>& gifts, const Gift& gift);
using Rewards = std::vector<RewardPacket>;

// One thing that something costs: a currency by its name, or an item by its id.
struct Cost {
  std::string kind, what;
  int amount;
};
template <class LevelRow>
Cost CostOf(const LevelRow& row) {
  return {row.RewardType, row.Param1, row.Param2};
}

// One account during a call. Everything refuses what can't be done.
class Player {
 public:
  Player(Account& account, DateTime now, const std::vector<Account>& everyone)
      : account(account), now(now), everyone(everyone) {}

  Account& account;
  const DateTime now;
  const std::vector<Account>& everyone;  // as they were before the call

  // Gives a new account its first things.
  void Begin();
  // Brings up to now what comes back with time.
  void PassTime();
  // By his memberships. The client learns it only in the lobby, so it counts from there.
  void RenewTicketMaximum();
  int64_t Remaining(int64_t endTicks) const { return std::max<int64_t>(endTicks - now.Ticks, 0); }
  // From the start on, and before the end, where there is one.
  bool IsWithin(DateTime start, DateTime end) const {
    return now >= start && (end == DateTime() || now < end);
  }
  // For rows with dates.
  template <class Master>
  bool Runs(const Master& row) const {
    return IsWithin(ToDateTime(row.StartDate), ToDateTime(row.EndDate));
  }

  // ── What there is ──
  RevenantPacket& Hero(int64_t id);
  EquipmentPacket& Piece(int64_t id);
  ItemPacket Item(int itemId) const;  // also one of which there is none
  int64_t& Balance(GoodsType goods);
  AdmissionTicketPacket& Ticket(AdmissionTicketType type);
  bool HasCleared(int worldId) const { return std::ranges::count(account.ClearedWorlds, worldId) > 0; }
  int HighestCleared() const;  // of the main floors
  bool HasMembership(int productId) const;
  std::vector<FreeGachaTimePacket> FreeSummons() const;  // with the time left until the next one

  // ── Paying ──
  void Pay(GoodsType goods, int64_t amount);
  ItemPacket PayItem(int itemId, int amount);
  AdmissionTicketPacket PayTicket(AdmissionTicketType type, int amount);  // below 0, it is given back
  // The items among them as they are afterwards.
  std::vector<ItemPacket> Pay(const std::vector<Cost>& costs);

  // ── Getting ──
  void Give(Rewards& rewards, CauseType cause, const Gift& gift);
  // A set of the reward table.
  void GiveSet(Rewards& rewards, CauseType cause, int rewardGroupKey, int times = 1);
  Rewards GiveSet(CauseType cause, int rewardGroupKey, int times = 1);
  // What comes in several of the sets is one reward.
  Rewards GiveSets(CauseType cause, const std::vector<int>& rewardGroupKeys);
  Rewards GiveBack(CauseType cause, const std::vector<Cost>& costs);
  // For a client that is told of them again: with today's totals, and without what he no longer has.
  void BringUpToDate(Rewards& rewards);

  void SendMail(MailType type, const std::string& title, const std::vector<Gift>& gifts);

  // Pop-up products whose condition this is: "WorldClearSuccess.1005" when that world is cleared.
  std::vector<ShopProductPacket> Offer(PurchaseLimitType condition, int target, int value = 0);

  // Something has happened that missions may wait for, by the ConditionType in their table; `target` is the
  // world or the hero that some of them name. Of the pieces that a hero wears, the most at once count.
  void Note(std::string_view conditionType, int count = 1, int target = 0);

 private:
  void FollowClock();
  void StartDay();
  void StartWeek();
  void StartMonth();
  void PayMembers();
  // In the next reply to the lobby.
  void AnnounceOffers(PurchaseLimitType condition, int target);
  void RenewMissions(std::string_view repeatType);
  void RenewSeasonPass();
  void RefillTickets();
  // Returns the levels reached.
  std::vector<int> GiveExp(ExpPacket& exp);
};

// The text of a piece's options: new ones, but for those that are locked.
std::string RollOptions(const EquipmentPacket& piece);

}  // namespace Sandbox
