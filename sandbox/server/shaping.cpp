/*
 * Changes an account by short commands that come already split into words. Shape picks the branch
 * by verb, number of words and kind, and turns numbers from text with WholeNumber, which throws on
 * anything else. Most gifts pass through Grant and so through Player::Give, while a field of the
 * account is set by turning the whole account into a Value, replacing one place and reading it
 * back. ClearUpTo, Grant and SendSampleMails also serve the sample players.
 */
#include "shaping.h"

#include <charconv>

#include "data/config/global_config.h"
#include "engine/core/text.h"
#include "engine/reflect/json.h"
#include "master/config_masters.h"
#include "master/event_masters.h"
#include "master/mission_masters.h"
#include "shop.h"
#include "worlds.h"

namespace Sandbox {
namespace {

// The whole word must be used up: "-5" is taken, while "12a", an empty word and a number too large
// for an int throw.
int WholeNumber(const std::string& word) {
  int number = 0;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  if (error != std::errc() || end != word.data() + word.size())
    throw std::invalid_argument(word + " is no whole number");
  return number;
}

// A currency or a ticket by its name, or an item by its id.
Gift CountedThing(const std::string& word) {
  // A leading digit settles that an item is meant, so "12a" throws here instead of being tried as
  // a name. The cast is needed because isdigit is undefined for negative chars.
  if (std::isdigit(static_cast<unsigned char>(word[0]))) return {RewardType::Item, WholeNumber(word)};
  if (auto goods = TryParseEnum<GoodsType>(word)) return {RewardType::Goods, static_cast<int>(*goods)};
  if (auto ticket = TryParseEnum<AdmissionTicketType>(word))
    return {RewardType::AdmissionTicket, static_cast<int>(*ticket)};
  return {};
}

// What is neither an item nor a currency is read as a ticket, so callers must first rule out
// RewardType::None.
int HeldOf(Player& player, const Gift& thing) {
  if (thing.RewardType == RewardType::Item) return player.Item(thing.Param1).Amount;
  if (thing.RewardType == RewardType::Goods)
    return static_cast<int>(player.Balance(static_cast<GoodsType>(thing.Param1)));
  return player.Ticket(static_cast<AdmissionTicketType>(thing.Param1)).Amount;
}

Value Replaced(const Value& whole, std::span<const std::string> path, const std::string& text) {
  // At the end of the path the old value decides how the text is read: a string takes it as it is,
  // so a nickname needs no quotes, and anything else is parsed as JSON.
  if (path.empty()) return whole.IsString() ? Value(text) : ParseJson(text);
  if (whole.IsList()) {
    auto list = whole.AsList();
    // A negative index becomes a huge one in this cast, so the check below refuses it too.
    auto index = static_cast<size_t>(WholeNumber(path[0]));
    if (index >= list.size()) throw std::invalid_argument("the list has no element " + path[0]);
    list[index] = Replaced(list[index], path.subspan(1), text);
    return list;
  }
  auto members = whole.AsMembers();
  auto member = std::ranges::find(members, path[0], [](auto& named) { return named.first; });
  if (member == members.end()) throw std::invalid_argument("the account has no " + path[0]);
  member->second = Replaced(member->second, path.subspan(1), text);
  return members;
}

void SetInAccount(Player& player, const std::string& what, const std::string& value) {
  // Grants the difference: with 300 held, setting 500 grants 200 and setting 0 grants -300.
  if (auto thing = CountedThing(what); thing.RewardType != RewardType::None)
    return Grant(player, thing.RewardType, thing.Param1, WholeNumber(value) - HeldOf(player, thing));
  // The new account is complete before it is assigned, so a wrong path or value throws and leaves
  // the old one as it was. The assignment replaces all lists, so references to their elements must
  // not be used afterwards.
  player.account = FromValue<Account>(Replaced(ToValue(player.account), Split(what, '.'), value));
}

void GiveCounted(Player& player, const std::string& what, int amount) {
  auto thing = CountedThing(what);
  if (thing.RewardType == RewardType::None)
    throw std::invalid_argument(what + " is no currency, ticket or id of an item");
  Grant(player, thing.RewardType, thing.Param1, amount);
}

void GiveSeveral(Player& player, const std::string& kind, int id, int count) {
  if (kind == "rewards") {
    if (player.GiveSet(CauseType::CreateAccount, id, count).empty())
      throw std::invalid_argument("no such rewards");
    return;
  }
  // One at a time, because the last number of Grant is a level for equipment: passing the count
  // would give one piece of that level.
  for (int i = 0; i < count; ++i)
    Grant(player, kind == "hero" ? RewardType::Revenant : RewardType::Equipment, id, 1);
}

// With copies of the first thing that is held.
void FillSlots(Player& player, bool ofHeroes) {
  auto& account = player.account;
  // Just one of the two loops runs. It needs a first thing to copy, as at(0) throws on an empty
  // list, and it ends because the list grows with each grant.
  while (ofHeroes && std::ssize(account.Heroes) < account.Info.RevenantInventorySlotCount)
    Grant(player, RewardType::Revenant, account.Heroes.at(0).RevenantId, 1);
  while (!ofHeroes && std::ssize(account.Equipment) < account.Info.EquipInventorySlotCount)
    Grant(player, RewardType::Equipment, account.Equipment.at(0).EquipmentId, 1);
}

void ClearWorlds(Player& player, const std::string& which) {
  if (which != "all") return ClearUpTo(player, Existing(WorldMaster::GetOrDefault(WholeNumber(which))));
  // The order of the table doesn't matter: ClearUpTo goes back to earlier worlds by itself and
  // returns at once for those already cleared.
  for (auto& world : WorldMaster::GetList()) ClearUpTo(player, *world);
}

// Notices are plain text, in the language of whoever wrote them.
void SendOtherMails(Player& player) {
  const Gift gems{RewardType::Goods, static_cast<int>(GoodsType::Moonstone), 300},
      piece{RewardType::Equipment, player.account.Equipment.at(0).EquipmentId, 1};
  player.SendMail(MailType::GMS, "A gift from the smith", {piece});
  player.account.Mails.back().Message = "The forge is lit again. Its first piece is yours.";
  player.SendMail(MailType::GMS, "Festival of lanterns", {});
  player.account.Mails.back().Message = "The festival begins at dusk.\nBring a lantern, and a friend.";
  player.SendMail(MailType::IAP, "MAIL_GEMS_PRODUCT", {gems});
  player.account.Mails.back().ExpireTime = player.now.AddDays(100 * 365).Ticks;
}

// What comes back with the next day, week or month.
void UseUpTheDay(Player& player) {
  auto& account = player.account;
  account.LeftToday = {};
  for (auto& challenge : account.Challenges) challenge.EnterableCount = 0, challenge.IsChargeByAd = true;
  for (auto& summon : account.FreeSummons) summon.NextFreeGachaRemainTime = account.NextDay;
  // Event missions count only if they repeat daily; of the others, only the type Mission does. The
  // rest keep their state.
  auto comesBack = [](auto& mission) {
    if (mission.MissionType != MissionType::Event) return mission.MissionType == MissionType::Mission;
    return Existing(EventMissionMaster::Get(mission.MissionId)).RepeatType ==
           EnumName(MissionRepeatType::Daily);
  };
  for (auto& mission : account.Missions)
    if (comesBack(mission)) mission.StateType = MissionStateType::ReceivedReward;
  for (auto type : {MissionRepeatType::Daily, MissionRepeatType::Weekly})
    account.MissionSteps[static_cast<int>(type)] = static_cast<int>(
        MissionClearStackRewardMaster::Where<&MissionClearStackRewardMaster::Type>(EnumName(type)).size());
  player.PayTicket(AdmissionTicketType::Invasion, player.Ticket(AdmissionTicketType::Invasion).Amount);
  if (account.Spin) account.Spin->FreeCount = 0;
  for (auto& product : account.KarmaShop) product.BoughtCount = product.MaxBuyCount;
  account.KarmaRefreshes =
      GlobalConfigMaster::GetDataAtJson<KarmaShopConfig>().value_or(KarmaShopConfig()).PaidRefreshLimitCount;
  BuyOut(player);
}

void GiveRelic(Player& player, int id) {
  if (!player.account.Run) throw std::invalid_argument("no battle is being fought");
  player.account.Run->Skills.push_back({.SkillId = id, .Level = 1});
}

}  // namespace

// The list of rewards is dropped, so callers that need the new hero or piece read it from the back
// of the account's list.
void Grant(Player& player, RewardType type, int what, int amount) {
  Rewards rewards;
  player.Give(rewards, CauseType::CreateAccount, {type, what, amount});
}

// Clears the earlier worlds first: if C needs B and B needs A, asking for C clears A, B, C. The
// chain ends at a cleared world or at one whose OpenWorldId names no row. It must not form a
// circle, since a world is noted only after the recursion returns.
void ClearUpTo(Player& player, const WorldMaster& world) {
  if (player.HasCleared(world.World)) return;
  if (auto before = WorldMaster::GetOrDefault(world.OpenWorldId)) ClearUpTo(player, *before);
  NoteClear(player, world);
  OpenMode(player, world.World);
}

void SendSampleMails(Player& player, int count) {
  const Gift coins{RewardType::Goods, static_cast<int>(GoodsType::Coin), 5000},
      gems{RewardType::Goods, static_cast<int>(GoodsType::Moonstone), 100},
      stamina{RewardType::AdmissionTicket, static_cast<int>(AdmissionTicketType::Elixir), 20};
  struct Letter {
    MailType type;
    std::string title, text;
    std::vector<Gift> gifts;
  };
  const Letter letters[] = {
      {MailType::System, "MAIL_WELCOME_TITLE", "MAIL_WELCOME_TEXT", {coins, gems, stamina}},
      {MailType::System, "MAIL_APOLOGY_TITLE", "MAIL_APOLOGY_TEXT", {gems}},
      {MailType::GMS, "News from the tower", "A new season begins in the tower every Monday.", {}}};
  // The letters repeat in turn: a count of 5 sends the first, second, third, first and second.
  for (int i = 0; i < count; ++i) {
    auto& letter = letters[static_cast<size_t>(i) % std::size(letters)];
    player.SendMail(letter.type, letter.title, letter.gifts);
    player.account.Mails.back().Message = letter.text;
  }
}

void Shape(Player& player, std::span<const std::string> words) {
  auto is = [&](std::string_view verb, size_t count) { return words.size() == count && words[0] == verb; };
  auto isAbout = [&](std::initializer_list<std::string_view> kinds) {
    return words.size() > 1 && std::ranges::count(kinds, words[1]) > 0;
  };
  // The order of the branches matters. "give hero 100111" also fits the next branch, which would
  // refuse "hero" as a currency, and "mail others" must be caught before the branch that reads a
  // number. Without a fourth word the count is 1.
  if ((is("give", 3) || is("give", 4)) && isAbout({"hero", "equipment", "rewards"}))
    GiveSeveral(player, words[1], WholeNumber(words[2]), words.size() == 4 ? WholeNumber(words[3]) : 1);
  else if (is("give", 3))
    GiveCounted(player, words[1], WholeNumber(words[2]));
  else if (is("set", 3))
    SetInAccount(player, words[1], words[2]);
  else if (is("fill", 2) && isAbout({"heroes", "equipment"}))
    FillSlots(player, words[1] == "heroes");
  else if (is("team", 3))
    FormTeamOfChampions(player, WholeNumber(words[1]), WholeNumber(words[2]));
  else if (is("team", 2))
    FormTeamOfPower(player, WholeNumber(words[1]));
  else if (is("relic", 2))
    GiveRelic(player, WholeNumber(words[1]));
  else if (is("clear", 2))
    ClearWorlds(player, words[1]);
  else if (is("mail", 2) && isAbout({"others"}))
    SendOtherMails(player);
  else if (is("mail", 2))
    SendSampleMails(player, WholeNumber(words[1]));
  else if (is("use", 2) && isAbout({"up"}))
    UseUpTheDay(player);
  else if (is("note", 3))
    player.Note(words[1], WholeNumber(words[2]));
  else
    throw std::invalid_argument("the server knows no such command");
}

}  // namespace Sandbox
