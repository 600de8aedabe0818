/*
 * Compares the account stored here with the one the server reports and returns a readable line for
 * each difference. Each side is turned by its own FactsOf into a map from a name to a text, and
 * the texts are then compared. Both must therefore feed the same facts in the same form: a fact
 * added on one side only would be reported as a difference. An empty result means that the two
 * agree in what is compared.
 */
#include "app/journey/account_facts.h"

#include <fmt/ranges.h>

#include "data/enums/conversions.h"
#include "engine/reflect/json.h"
#include "userdata/account/user_recovery_model.h"

namespace Korvane {
namespace {

// Both sides' accounts in the same words: "item 13" → "10". What there is none of has no entry.
class AccountFacts {
 public:
  void Player(const std::string& name, int level, int exp, int heroSlots, int equipmentSlots) {
    _facts["player"] = fmt::format("\"{}\", level {}, exp {}", name, level, exp);
    Count("hero slots", heroSlots);
    Count("equipment slots", equipmentSlots);
  }
  void Money(const GoodsBagPacket& goods) {
    // The fields are walked by reflection, so each balance is named after its field in the packet,
    // on both sides alike.
    auto balances = ToValue(goods);
    for (auto& [name, balance] : balances.AsMembers()) Count(name, balance.AsInt());
  }
  void Tickets(AdmissionTicketType type, int count) {
    Count(fmt::format("{} tickets", EnumName(type)), count);
  }
  void Item(int id, int count) { Count(fmt::format("item {}", id), count); }
  // Named by uid, since a player can own several heroes with the same id.
  void Hero(int64_t uid, int id, int level, bool isLocked) {
    _facts[fmt::format("hero {}", uid)] =
        fmt::format("{}, level {}{}", id, level, isLocked ? ", locked" : "");
  }
  void Piece(int64_t uid, int id, int level, bool isLocked, int64_t wearer,
             const std::vector<EquipmentOption>& options) {
    // The options are compared as JSON text, so their order counts too.
    _facts[fmt::format("equipment {}", uid)] =
        fmt::format("{}, level {}{}, worn by {}, options {}", id, level, isLocked ? ", locked" : "", wearer,
                    ToJson(options));
  }
  // An empty slot passes 0 and leaves no entry, which matches the server's side, where only worn
  // pieces are told.
  void Worn(int64_t hero, EquipSlotType slot, int64_t piece) {
    Count(fmt::format("hero {}'s {}", hero, EnumName(slot)), piece);
  }
  void Team(WorldType mode, const std::vector<int64_t>& members) {
    // The order of the members is part of the text, so the same heroes in other places are a
    // difference.
    _facts[fmt::format("{} team", EnumName(mode))] = fmt::format("{}", members);
  }
  void Cleared(int world) { _facts[fmt::format("world {}", world)] = "cleared"; }
  void Stars(int world, const std::deque<bool>& stars) {
    // Only the number of stars counts: true, false, true equals true, true, false, as both give 2.
    Count(fmt::format("stars of world {}", world), std::ranges::count(stars, true));
  }

  std::vector<std::string> DifferencesFrom(const AccountFacts& server) const {
    // Gathers the names of both sides; values are looked up again with Of. If item 13 is 10 here
    // and absent there, the line reads "item 13: 10 here, none on the server".
    auto all = _facts;
    all.insert(server._facts.begin(), server._facts.end());
    std::vector<std::string> lines;
    for (auto& [name, fact] : all)
      if (Of(name) != server.Of(name))
        lines.push_back(fmt::format("{}: {} here, {} on the server", name, Of(name), server.Of(name)));
    return lines;
  }

 private:
  void Count(const std::string& name, int64_t count) {
    // Zero is left out, so a row with 0 on one side equals no row on the other.
    if (count != 0) _facts[name] = std::to_string(count);
  }
  std::string Of(const std::string& name) const { return _facts.contains(name) ? _facts.at(name) : "none"; }

  // Sorted by name as text, which also orders the lines: "item 10" comes before "item 9".
  std::map<std::string, std::string> _facts;
};

AccountFacts FactsOf(const ServerAccount& account) {
  AccountFacts facts;
  auto& info = account.Info;
  facts.Player(info.Nickname, info.Level, info.Exp, info.RevenantInventorySlotCount,
               info.EquipInventorySlotCount);
  facts.Money(account.Goods);
  for (auto& ticket : account.Tickets) facts.Tickets(ticket.Type, ticket.Amount);
  for (auto& item : account.Items) facts.Item(item.ItemId, item.Amount);
  for (auto& hero : account.Heroes) facts.Hero(hero.RevenantIdx, hero.RevenantId, hero.Level, hero.IsLock);
  for (auto& piece : account.Equipment) {
    facts.Piece(piece.EquipmentIdx, piece.EquipmentId, piece.Level, piece.IsLock, piece.RevenantIdx,
                piece.ToEquipOptions());
    // An unworn piece has wearer 0 and would otherwise make an entry for a hero 0.
    if (piece.RevenantIdx != 0) facts.Worn(piece.RevenantIdx, piece.EquipSlot, piece.EquipmentIdx);
  }
  for (auto& team : account.Teams) facts.Team(team.TeamType, team.Members);
  for (int world : account.ClearedWorlds) facts.Cleared(world);
  for (auto& group : account.Stars)
    for (auto& world : group.Data) facts.Stars(world.WorldId, world.GainStars);
  return facts;
}

AccountFacts FactsOf(const RepositoryMain& account) {
  AccountFacts facts;
  // Needs a stored account, as the result of Get is dereferenced unchecked.
  auto& user = *account.User.Get();
  facts.Player(user.Nickname, user.Level, user.Exp, user.RevenantInventorySlotCount,
               user.EquipInventorySlotCount);
  // Filled by position, so the order must follow the packet's fields; swapped values would appear
  // under each other's names.
  facts.Money({user.Gold, user.FreeGem, user.PayGem, user.Karma, user.MemoryShard, user.OblivionShard});
  for (auto& ticket : account.Recovery.GetAll())
    facts.Tickets(ticket->RecoveryType, UserRecoveryModel(*ticket).GetPointByTimeElapsed());
  for (auto& item : account.Item.GetAll()) facts.Item(item->ItemId, item->Count);
  for (auto& hero : account.Character.GetAll()) {
    facts.Hero(hero->Uid, hero->RevenantId, hero->Level, hero->IsLock);
    // The index in Equips is the slot, the same layout in which StoreHeroes fills it at login.
    for (size_t slot = 0; slot < hero->Equips.size(); ++slot)
      facts.Worn(hero->Uid, ToEquipSlot(static_cast<E_EquipSlot>(slot)), hero->Equips[slot]);
  }
  for (auto& piece : account.Equip.GetAll())
    facts.Piece(piece->Uid, piece->EquipId, piece->Level, piece->IsLock, piece->RevenantIdx, piece->Options);
  for (auto& team : account.Team.GetAll()) facts.Team(team->TeamType, team->Members);
  for (auto& world : account.WorldInfo.GetAll()) {
    // A row can exist for its stars alone, so being stored doesn't mean being cleared.
    if (world->IsClear) facts.Cleared(world->WorldId);
    facts.Stars(world->WorldId, world->GainStars);
  }
  return facts;
}

}  // namespace

// The local side makes the comparison, so it is the one called "here" in the lines.
std::vector<std::string> DifferencesFrom(const ServerAccount& server) {
  return FactsOf(RepositoryMain::Instance()).DifferencesFrom(FactsOf(server));
}

}  // namespace Korvane
