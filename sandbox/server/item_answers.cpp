/*
 * Answers the calls that use up items, that read, empty and delete mails, and that claim what
 * gathers while the player is away. The item calls look up what the item does, take the payment
 * from the player and then give the rewards. Received mails are first tested for room with GiftsIn
 * and HasRoom, and their gifts are handed over together at the end. Both adventure claims end in
 * Gather, which turns a number of minutes into gifts. AddItemAnswers registers the handlers, which
 * share no state but the player's account.
 */
#include "answers.h"
#include "api/adventure/adventure_endpoints.h"
#include "api/item/item_endpoints.h"
#include "api/mail/mail_endpoints.h"
#include "data/config/global_config.h"
#include "dice.h"
#include "engine/core/text.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"

namespace Sandbox {
namespace {

// ── Things to use up ──

// One pack after another, so that each brings something else.
void OpenRandom(Player& player, Rewards& rewards, int pool, int count) {
  // The rows of one pool are fetched once and drawn from `count` times, so the same row can come
  // up again. A pool that yields no row is refused as missing master data.
  auto entries = ConsumeItemRandomRewardMaster::Where<&ConsumeItemRandomRewardMaster::GroupKey>(pool);
  for (int i = 0; i < count; ++i) {
    auto entry = Dice::Pick(entries, [](auto& row) { return row.Rate; });
    Demand(entry != nullptr, ErrorCode::SYSTEM_NOT_FOUND_MASTER_DATA);
    player.Give(rewards, CauseType::UseConsumeItem,
                {.RewardType = ParseEnum<RewardType>(entry->RewardType, RewardType::Item),
                 .Param1 = entry->TargetId(),
                 .Param2 = entry->Count()});
  }
}

// Pays first and then gives by the item's ApplyType. The kinds differ in how they treat the count:
// a fixed set takes it as a factor, while random packs and revenants are handed out one by one.
void Use(Player& player, const Api::Item::UseConsumeItem::Request& request,
         Api::Item::UseConsumeItem::Response& response) {
  DemandCount(request.Count);
  auto& item = Existing(ItemMaster::Get(request.ItemId), ErrorCode::ERROR_NOT_FOUND_ITEM_PROTOTYPE);
  auto& effect =
      Existing(ConsumableApplyMaster::Get(request.ItemId), ErrorCode::ERROR_NOT_FOUND_ITEM_PROTOTYPE);
  // Removing "Random" lets one comparison catch both "MemoryPiece" and "RandomMemoryPiece".
  bool isPiece = ReplaceAll(item.ItemType, "Random", "") == EnumName(ItemType::MemoryPiece);
  // One use of a piece costs a full stack of MaxAmount: with a MaxAmount of 30, a Count of 2 takes
  // 60 pieces. The lower bound of 1 keeps a piece with a MaxAmount of 0 from being free.
  player.PayItem(request.ItemId, request.Count * (isPiece ? std::max(item.MaxAmount, 1) : 1));
  auto& rewards = response.RewardData;
  switch (ParseEnum<ConsumeItemApplyType>(effect.ApplyType)) {
    case ConsumeItemApplyType::NormalReward:
      player.GiveSet(rewards, CauseType::UseConsumeItem, effect.ApplyValue, request.Count);
      break;
    case ConsumeItemApplyType::RandomReward:
    case ConsumeItemApplyType::RandomRevenant:
      OpenRandom(player, rewards, effect.ApplyValue, request.Count);
      break;
    case ConsumeItemApplyType::ActiveRevenant:
      for (int i = 0; i < request.Count; ++i)
        player.Give(rewards, CauseType::ActiveRevenant,
                    {.RewardType = RewardType::Revenant, .Param1 = effect.ApplyValue});
      break;
    // A choice needs the SelectId that UseChoice reads, so this call can't settle it.
    case ConsumeItemApplyType::SelectReward:
      throw Refusal(ErrorCode::SYSTEM_INVALID_ARGUMENT);
  }
  // Read after paying and giving, since a reward may be the same item.
  response.TargetItem = std::make_shared<ItemPacket>(player.Item(request.ItemId));
}

void UseChoice(Player& player, const Api::Item::UseSelectConsumeItem::Request& request,
               Api::Item::UseSelectConsumeItem::Response& response) {
  DemandCount(request.Count);
  auto& effect =
      Existing(ConsumableApplyMaster::Get(request.ItemId), ErrorCode::ERROR_NOT_FOUND_ITEM_PROTOTYPE);
  // Both the item's reward group and the chosen asset must match, so a SelectId from outside the
  // group is refused before anything is paid.
  auto& choice = Existing(RewardMaster::First<&RewardMaster::GroupKey, &RewardMaster::AssetId>(
                              effect.ApplyValue, request.SelectId),
                          ErrorCode::SYSTEM_INVALID_ARGUMENT);
  player.PayItem(request.ItemId, request.Count);
  for (int i = 0; i < request.Count; ++i)
    player.Give(response.RewardData, CauseType::UseSelectConsumeItem, GiftOf(choice));
  response.TargetItem = std::make_shared<ItemPacket>(player.Item(request.ItemId));
}

// ── Mails ──

int64_t LastMail(const Player& player) {
  // Relies on the order of the list: the answer is the index of the mail at its end, or 0 for an
  // empty mailbox.
  return player.account.Mails.empty() ? 0 : player.account.Mails.back().MailIdx;
}

// The attachments are JSON text. A mail without any holds an empty text, which must not reach the
// parser.
std::vector<Gift> GiftsIn(const MailPacket& mail) {
  return mail.AttachedItems.empty() ? std::vector<Gift>() : FromJson<std::vector<Gift>>(mail.AttachedItems);
}

// Heroes and equipment wait in their mail until there is room for them.
bool HasRoom(const Player& player, const std::vector<Gift>& gifts) {
  auto& account = player.account;
  // With 98 held and 100 slots, two more fit and three don't. The test for 0 lets a mail of other
  // gifts through even when the account is already over its slots.
  auto fits = [&](RewardType type, auto held, int slots) {
    auto coming = std::ranges::count(gifts, type, &Gift::RewardType);
    return coming == 0 || held + coming <= slots;
  };
  return fits(RewardType::Revenant, std::ssize(account.Heroes), account.Info.RevenantInventorySlotCount) &&
         fits(RewardType::Equipment, std::ssize(account.Equipment), account.Info.EquipInventorySlotCount);
}

void GetMails(Player& player, const Api::Mail::GetMail::Request&, Api::Mail::GetMail::Response& response) {
  response.Mails = player.account.Mails;
}

// Takes as many of the mails as fit, in the order asked for, and lists the others as failed
// instead of refusing the call. With room for one hero, the first of two hero mails is taken and
// the second fails, yet a later mail with coins still goes through.
void ReceiveMails(Player& player, const Api::Mail::RewardGet::Request& request,
                  Api::Mail::RewardGet::Response& response) {
  std::vector<Gift> gifts;
  for (auto id : request.MailIdxes) {
    auto mail = std::ranges::find(player.account.Mails, id, &MailPacket::MailIdx);
    // Tried on a copy, so that a mail that fails leaves nothing behind in `gifts`.
    auto together = gifts;
    if (mail != player.account.Mails.end())
      for (auto& gift : GiftsIn(*mail)) Stack(together, gift);
    // ReadTime also stops an index that stands twice in the request, as the first round has set it
    // by then.
    if (mail == player.account.Mails.end() || mail->ReadTime != 0 || !HasRoom(player, together)) {
      response.FailedIdxes.push_back(id);
      continue;
    }
    mail->ReadTime = player.now.Ticks;
    gifts = std::move(together);
  }
  // Given only after the loop: HasRoom adds the waiting gifts to what the account holds, so giving
  // them earlier would count them twice.
  for (auto& gift : gifts) player.Give(response.Rewards, CauseType::Mail, gift);
  response.LastMailIdx = LastMail(player);
}

void DeleteMails(Player& player, const Api::Mail::Delete::Request& request,
                 Api::Mail::Delete::Response& response) {
  // The mail is searched for afresh in each round, because erasing one invalidates the iterators
  // behind it. An index named twice is refused the second time as not found.
  for (auto id : request.MailIdxes) {
    auto mail = std::ranges::find(player.account.Mails, id, &MailPacket::MailIdx);
    Demand(mail != player.account.Mails.end(), ErrorCode::ERROR_NOT_FOUND_MAIL);
    Demand(mail->ReadTime != 0 || mail->AttachedItems.empty(), ErrorCode::ERROR_INVALID_DELETE_MAIL);
    player.account.Mails.erase(mail);
  }
  response.LastMailIdx = LastMail(player);
}

// ── What gathers while the player is away ──

AdventureConfig Rules() {
  return GlobalConfigMaster::GetDataAtJson<AdventureConfig>().value_or(AdventureConfig());
}

// Worlds up to the highest cleared one each add their own stacks. With a RewardStackTime of 10,
// 125 minutes make 12 stacks, so an ItemAmount of 3 brings 36; the last 5 minutes count for
// nothing.
Rewards Gather(Player& player, int minutes) {
  std::vector<Gift> gifts;
  int highest = player.HighestCleared();
  for (auto& row : AdventureMaster::GetList()) {
    // A stack time of 0 would divide by zero, so such a row gives no stacks and is skipped.
    int stacks = row->RewardStackTime > 0 ? minutes / row->RewardStackTime : 0;
    if (row->WorldID > highest || stacks == 0) continue;
    auto add = [&](RewardType type, int target, int amount) {
      if (target != 0 && amount > 0)
        Stack(gifts, {.RewardType = type, .Param1 = target, .Param2 = amount * stacks});
    };
    add(RewardType::Item, row->ItemId, row->ItemAmount);
    add(RewardType::Goods, static_cast<int>(GoodsType::Moonstone), row->RewardMoonstone);
    add(RewardType::Goods, static_cast<int>(GoodsType::Coin), row->RewardCoin);
    add(RewardType::Exp, static_cast<int>(ExpType::AccountExp), row->RewardAccountExp);
  }
  Rewards rewards;
  for (auto& gift : gifts) player.Give(rewards, CauseType::Adventure, gift);
  return rewards;
}

void GetAdventure(Player& player, const Api::Adventure::GetAdventureInfo::Request&,
                  Api::Adventure::GetAdventureInfo::Response& response) {
  response.LastAdventureCheckTime = player.account.AdventureTime;
  response.ResetRemainTime = player.Remaining(player.account.NextDay);
}

void ClaimAdventure(Player& player, const Api::Adventure::GetAdventureReward::Request&,
                    Api::Adventure::GetAdventureReward::Response& response) {
  auto minutes = (player.now.Ticks - player.account.AdventureTime) / (60 * TicksPerSecond);
  Demand(minutes >= Rules().MinPickupTime, ErrorCode::ERROR_NOT_YET_TAKE_ADVENTURE_REWARD);
  // The clock starts again from now, not from the last full stack, so leftover minutes and those
  // beyond MaxTime are lost.
  player.account.AdventureTime = player.now.Ticks;
  // The limit is applied in 64 bits, before the cast to int, so a very long absence can't
  // overflow.
  response.RewardData = Gather(player, static_cast<int>(std::min<int64_t>(minutes, Rules().MaxTime)));
  player.Note("Adventure");
}

// Leaves AdventureTime alone, so a quick claim doesn't shorten the regular one. An action other
// than Ad counts as one paid with Elixir.
void ClaimQuickly(Player& player, const Api::Adventure::GetAdventureQuicklyReward::Request& request,
                  Api::Adventure::GetAdventureQuicklyReward::Response& response) {
  auto rules = Rules().QuicklyPickup;
  auto& left = player.account.LeftToday;
  if (request.ActionType == SpecificActionType::Ad) {
    Demand(left.AdventureCountByAd > 0, ErrorCode::ERROR_NOT_ENOUGHT_TAKE_ADVENTURE_REWARD_COUNT_BY_AD);
    --left.AdventureCountByAd;
  } else {
    Demand(left.AdventureCountByElixir > 0,
           ErrorCode::ERROR_NOT_ENOUGHT_TAKE_ADVENTURE_REWARD_COUNT_BY_STAMINA);
    --left.AdventureCountByElixir;
    player.PayTicket(AdmissionTicketType::Elixir, rules.NeedStamina);
  }
  // GainRewardMultiful goes in as minutes, in the place where ClaimAdventure passes the time gone
  // by.
  response.RewardData = Gather(player, rules.GainRewardMultiful);
  response.RemainCountByAd = left.AdventureCountByAd;
  response.RemainCountByStamina = left.AdventureCountByElixir;
  response.Stamina = std::make_shared<AdmissionTicketPacket>(player.Ticket(AdmissionTicketType::Elixir));
  player.Note("Adventure");
}

}  // namespace

// The handlers are local to this file, so a new one is out of reach until it is added here.
void AddItemAnswers(Answers& answers) {
  answers.Add(&Use);
  answers.Add(&UseChoice);
  answers.Add(&GetMails);
  answers.Add(&ReceiveMails);
  answers.Add(&DeleteMails);
  answers.Add(&GetAdventure);
  answers.Add(&ClaimAdventure);
  answers.Add(&ClaimQuickly);
}

}  // namespace Sandbox
