/*
 * Turns the account into a map of named numbers and lets steps check them. CountAccount builds the
 * map afresh from the repositories at each call. RememberCounts keeps one such map, and the change
 * steps compare later counts with it, so something must be remembered before they run. The count
 * steps go the same way with a base of zero.
 */
#include "app/journey/steps/count_steps.h"

#include "app/journey/step.h"
#include "core/badges/game_red_dot_manager.h"
#include "engine/core/loop.h"
#include "framework/data/config/server_time.h"
#include "userdata/account/user_data_model.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

// Keys are fixed words, enum names, or item ids as text, so an item with id 1203 is found under
// "1203".
Counts CountAccount() {
  auto& account = RepositoryMain::Instance();
  // Without a user entity an empty one stands in, so the counts can still be made.
  UserDataModel user(account.User.Get() ? *account.User.Get() : UserDataEntity());
  Counts counts{{"Level", user.Level}, {"Exp", user.Exp}};
  for (auto type : {GoodsType::Coin, GoodsType::Moonstone, GoodsType::Onyx, GoodsType::Karma,
                    GoodsType::MemoryShard, GoodsType::OblivionShard})
    counts[EnumName(type)] = user.GetCurrencyAmount(type);
  for (auto type : {AdmissionTicketType::Elixir, AdmissionTicketType::Invasion})
    counts[EnumName(type)] = account.Recovery.Get(type) ? account.Recovery.Get(type)->CurrentPoint : 0;
  for (auto& item : account.Item.GetAll()) counts[std::to_string(item->ItemId)] = item->Count;

  auto sum = [](auto& repository, auto count) {
    int64_t total = 0;
    for (auto& entity : repository.GetAll()) total += count(*entity);
    return total;
  };
  auto levelOf = [](auto& entity) { return entity.Level; };
  counts["Heroes"] = std::ssize(account.Character.GetAll());
  counts["HeroLevels"] = sum(account.Character, levelOf);
  counts["Equipment"] = std::ssize(account.Equip.GetAll());
  counts["EquipmentLevels"] = sum(account.Equip, levelOf);
  // A zero in Equips is an empty slot: five slots with two zeros count as 3 worn.
  counts["Worn"] = sum(account.Character, [](auto& hero) {
    return std::ssize(hero.Equips) - std::ranges::count(hero.Equips, 0);
  });
  for (auto kind : {E_AlertType::ProfileImage, E_AlertType::ProfileFrame})
    if (auto& marks = GameRedDotManager::Instance().GetAll(); marks.contains(kind))
      counts["NewCosmetics"] += std::ssize(marks.at(kind));
  auto team = UserTeamUseCase().GetModel();
  counts["Power"] = team ? team->GetTotalBattlePower() : 0;
  // A bool adds 1 or 0, so the sum is the number of cleared worlds.
  counts["ClearedWorlds"] = sum(account.WorldInfo, [](auto& world) { return world.IsClear; });
  counts["Stars"] =
      sum(account.WorldInfo, [](auto& world) { return std::ranges::count(world.GainStars, true); });
  return counts;
}

namespace {

// One snapshot for the whole program; remembering again replaces it.
std::optional<Counts> remembered;

// The map is taken by value because the lookup at the end may add to it. An item the account
// doesn't hold has no entry and reads as 0, while an unknown name that is not a number fails the
// step.
int64_t CountIn(Counts counts, const Step& step) {
  auto& what = step.Word(2);
  if (!counts.contains(what) && !NumberIn(what)) step.Fail("the account has no count of that name");
  return counts[what];
}

// Until the count, less `base`, is what the step's last words say.
Task<> ExpectAbove(Step step, int64_t base) {
  auto& wanted = step.Word(3);
  // Counts the account anew at each call, so the wait below sees changes as they come.
  auto difference = [&] { return CountIn(CountAccount(), step) - base; };
  // With a base of 100 and a count of 130 the difference is 30: "up" and "above 20" fit, "below
  // 30" doesn't, and a bare number must be exactly 30.
  auto fits = [&] {
    if (wanted == "up") return difference() > 0;
    if (wanted == "down") return difference() < 0;
    if (wanted == "above") return difference() > step.Integer(4);
    if (wanted == "below") return difference() < step.Integer(4);
    return difference() == static_cast<int64_t>(step.Number(3));
  };
  // On the unscaled clock, so a stopped game can't hold off the end of the wait.
  double end = Time::Now(Clock::Unscaled) + step.within;
  co_await Until([&] { return fits() || Time::Now(Clock::Unscaled) >= end; });
  // The wait ends on success as well as on time, so the condition is asked once more to tell which
  // it was.
  if (!fits()) step.Miss(fmt::format("it is {}", difference()));
}

// The snapshot is tested first, since reading an empty optional is undefined.
Task<> ExpectChange(Step step) {
  if (!remembered) step.Fail("nothing was remembered");
  co_await ExpectAbove(step, CountIn(*remembered, step));
}

// From a base of zero the difference is the count itself.
Task<> ExpectCount(Step step) { return ExpectAbove(std::move(step), 0); }

// Waits for the world to be cleared, so the step may come before the result is stored.
Task<> ExpectCleared(Step step) {
  co_await step.WaitFor([&] {
    auto& worlds = RepositoryMain::Instance().WorldInfo.GetAll();
    return std::ranges::any_of(worlds,
                               [&](auto& one) { return one->IsClear && one->WorldId == step.Integer(2); });
  });
}

// Prints a single line, leaving out the counts that are zero.
void LookAtAccount(const Step& step) {
  auto text = fmt::format("line {}, {}:", step.line, ServerTime::NowDateTime().Format());
  for (auto& [name, count] : CountAccount())
    if (count != 0) text += fmt::format("  {} {}", name, count);
  fmt::print("{}\n", text);
}

[[maybe_unused]] const bool countSteps = AddSteps({
    {"remember", AtOnce([](auto&) { RememberCounts(); })},
    {"expect count WHAT NUMBER", &ExpectCount},
    {"expect count WHAT above|below NUMBER", &ExpectCount},
    {"expect cleared NUMBER", &ExpectCleared},
    {"look at the account", AtOnce(&LookAtAccount)},
    {"expect change WHAT NUMBER", &ExpectChange},
    {"expect change WHAT up|down", &ExpectChange},
});

}  // namespace

// The reference is to the shared snapshot, so its contents change at the next call; copy it to
// keep older counts.
const Counts& RememberCounts() { return remembered.emplace(CountAccount()); }

}  // namespace Korvane
