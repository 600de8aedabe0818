/*
 * Holds the battle's result page against what was measured while the run was played. One step
 * notes the account's counts and starts a clock that looks at the battle on every frame. The other
 * waits for the page and compares its rewards, stars and play time with those notes. They meet in
 * watchedRun, so the watching has to come before the expecting.
 */
#include "app/journey/screen_reader.h"
#include "app/journey/step.h"
#include "app/journey/steps/count_steps.h"
#include "battle/popups/popup_battle_result.h"
#include "battle/room/battle_manager.h"
#include "engine/core/loop.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {
namespace {

// Clock ends together with the struct, so a reset or a new emplace also stops TimeFights, which
// uses watchedRun without asking whether it is there.
struct WatchedRun {
  Counts Before;
  double FightSeconds = 0;
  int Fights = 0;
  Lifetime Room;  // of the last fight
  ScopedSubscription Clock;
};
std::optional<WatchedRun> watchedRun;

void TimeFights() {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->IsGameStarted || battle->IsRoomClear || battle->PauseTimer()) return;
  // The stored lifetime is swapped for that of the present battle. If the one taken out is over,
  // its battle is gone and this frame opens another fight.
  if (std::exchange(watchedRun->Room, battle.Life()).IsOver()) ++watchedRun->Fights;
  watchedRun->FightSeconds += Time::Delta();
}

void WatchRun(const Step&) {
  watchedRun.emplace().Before = RememberCounts();
  watchedRun->Clock = EveryFrame().Subscribe(&TimeFights);
}

// "1,200" is one.
std::vector<int64_t> WholeNumbersOn(const Object& element) {
  std::vector<int64_t> numbers;
  for (auto text : TextsIn(element)) {
    std::erase(text, ',');
    // stoll tells in end how many characters it has read, and the search goes on behind them:
    // "12:05" gives 12 and then 5.
    for (size_t end = 0, at = 0; (at = text.find_first_of("0123456789", at + end)) != text.npos;)
      numbers.push_back(std::stoll(text.substr(at), &end));
  }
  return numbers;
}

// Compares totals, not kinds. A gain of 1,200 coins and one sword makes 1201, and so do an icon
// with "1,200" and one without a number.
void CheckRewards(const Step& step, PopupBattleResult_01& page) {
  // These counts are left out of the sum though they may rise during a run.
  constexpr std::string_view noThings[] = {"Level", "Exp",   "Elixir",        "HeroLevels", "EquipmentLevels",
                                           "Worn",  "Stars", "ClearedWorlds", "Invasion"};
  int64_t gained = 0, shown = 0;
  std::string gains;
  for (auto& [what, count] : CountAccount()) {
    int64_t gain = count - watchedRun->Before[what];
    if (gain <= 0 || std::ranges::count(noThings, what) > 0) continue;
    gained += gain;
    gains += fmt::format(" {} {}", what, gain);
  }
  for (auto* icon : page._rewardItemPrefab->Host().GetAllInChildren<IconViewBase>()) {
    auto numbers = dynamic_cast<ItemIconView*>(icon) ? WholeNumbersOn(icon->Host()) : std::vector<int64_t>();
    shown += numbers.empty() ? 1 : numbers.back();
  }
  if (shown != gained)
    step.Fail(fmt::format("it shows {} things, and the account has gained{}", shown, gains));
}

// Without a record of this world no star may be lit.
void CheckStars(const Step& step, PopupBattleResult_01& page) {
  auto record = RepositoryMain::Instance().WorldInfo.Get(page.World()->World);
  for (size_t i = 0; i < page._starObjects.size(); ++i)
    if (page._starObjects[i]->ActiveInTree() != (record && record->GainStars.at(i)))
      step.Fail(fmt::format("star {} is not as the account has it", i + 1));
}

// Each fight counts in whole seconds, and until what it has dropped is gathered.
void CheckTime(const Step& step, PopupBattleResult_01& page) {
  constexpr double gathering = 4;  // seconds
  auto numbers = WholeNumbersOn(page._textPlayTime->Host());
  // The text has minutes first: "1:05" after 62.5 measured seconds gives 65 - 62.5 = 2.5, and two
  // fights allow from -2.2 to 8.
  double more = static_cast<double>(numbers.at(0) * 60 + numbers.at(1)) - watchedRun->FightSeconds;
  if (more < -1.1 * watchedRun->Fights || more > gathering * watchedRun->Fights)
    step.Fail(fmt::format("{} fights took {:.1f} seconds", watchedRun->Fights, watchedRun->FightSeconds));
}

Task<> ExpectResult(Step step) {
  if (!watchedRun) step.Fail("no run was watched");
  co_await step.WaitFor([] { return IsPopupShown("PopupBattleResult_01"); });
  co_await Delay(3);  // the page comes in
  auto& page = *Object::FindAll<PopupBattleResult_01>().at(0);
  // The tower's page has points in place of things.
  if (page._rewardItemPrefab->Host().ActiveSelf()) CheckRewards(step, page);
  CheckStars(step, page);
  CheckTime(step, page);
  // The next result needs a watch of its own.
  watchedRun.reset();
}

[[maybe_unused]] const bool resultSteps =
    AddSteps({{"watch the run", AtOnce(&WatchRun)}, {"expect result", &ExpectResult}});

}  // namespace
}  // namespace Korvane
