/*
 * Decides whether an event is over and whether its button gets a red dot. IsRedDot first checks
 * that there is a badge state and that the event still counts, then hands over to a test for the
 * kind of event. The tests take the player's progress from EventBadgeState and the missions or
 * episodes to look at from the master tables.
 */
#include "data/missions/data_event.h"

#include "data/missions/event_badge_state.h"
#include "data/missions/invasion_missions.h"
#include "engine/core/text.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "master/story_masters.h"
#include "master/world_masters.h"

namespace Korvane {
namespace {

// Requires EventBadgeState to be set; IsRedDot checks that before it calls a helper which comes
// here.
const IEventBadgeState& State() { return *EventBadgeState; }

bool HasFreeProduct(ShopMenuType menu) {
  return std::ranges::any_of(State().ShopProducts(menu), [](auto& product) { return product->IsFreeGift(); });
}

bool HasCompleteMission(int missionGroup) {
  return std::ranges::any_of(EventMissionMaster::Where<&EventMissionMaster::MissionGroupID>(missionGroup),
                             [](auto& row) { return State().IsMissionComplete(row->id); });
}

// A line is complete, but its reward was not taken.
bool HasLineReward(const BingoGamePacket& game) {
  // Counts the non-empty entries, so an empty list is 0 and a trailing ';' adds none.
  auto entriesOf = [](const std::string& list) {
    return std::ranges::count(Split(list, ';'), false, &std::string::empty);
  };
  auto received = entriesOf(game.LineRewardsReceived);
  // With 3 lines complete and 1 reward received, this holds if the list has at least 2 rewards.
  // Once as many are received as are listed, further lines no longer count.
  return received < game.LinesBingo && received < entriesOf(game.LineRewards);
}

// An end of 0 means no end. The moment of the end itself already counts as over.
bool IsOver(int64_t end) { return end != 0 && ToDateTime(end) <= ServerTime::NowDateTime(); }

// The board outlasts the event's missions and shop.
bool IsBingoRedDot(bool isOver) {
  if (!isOver && HasFreeProduct(ShopMenuType::Bingo)) return true;
  if (auto game = State().BingoGame()) {
    auto row = BingoMaster::GetOrDefault(game->BingoId);
    if (HasLineReward(*game) || (!isOver && row && HasCompleteMission(row->MissionGroupID))) return true;
  }
  // The pendant's badge counts even without a board or after the event's end.
  return State().HasItemBadge("LuckyPendant");
}

// The shop outlasts the game and its missions.
bool IsMarbleRedDot() {
  if (HasFreeProduct(ShopMenuType::Marble)) return true;
  if (auto game = State().MarbleGame()) {
    // Comes after the shop test and before the item test: once the game is over, a badge on the
    // dice no longer counts.
    if (IsOver(game->EndTime)) return false;
    auto row = MarbleMaster::GetOrDefault(game->MarbleId);
    if (row && HasCompleteMission(row->MissionGroupID)) return true;
  }
  return State().HasItemBadge("MarbleDice");
}

bool IsSpinRedDot() {
  auto [date, count] = State().SpinEvent();
  // Before the date neither the count nor a ticket shows a dot.
  return date <= ServerTime::NowDateTime() && (count > 0 || State().HasItemBadge("SpinTicket"));
}

bool IsStoryRedDot() {
  return std::ranges::any_of(
      EventStoryMaster::GetList(),
      [last = State().LastCompleteEventStoryId()](auto& episode) { return IsNextEpisode(*episode, last); });
}

// What there is to get can be got there only.
bool AreBattleContentsOpen() {
  return State().IsStoryOpen("WorldClear", GlobalConfigMaster::GetInt("InvasionOpenWorldKey", 0));
}

}  // namespace

bool DataEvent::HasEnded() const { return IsOver(EndDate); }

bool DataEvent::IsRedDot() const {
  if (!EventBadgeState) return false;
  // The bingo's board outlasts its event, and a story can still be read.
  bool outlastsEnd = EventType == Korvane::EventType::Bingo || EventType == Korvane::EventType::EventStory;
  if (HasEnded() && !outlastsEnd) return false;
  switch (EventType) {
    case Korvane::EventType::Bingo:
      return IsBingoRedDot(HasEnded());
    case Korvane::EventType::Marble:
      return IsMarbleRedDot();
    case Korvane::EventType::Spin:
      return IsSpinRedDot();
    case Korvane::EventType::EventStory:
      return IsStoryRedDot();
    case Korvane::EventType::EventRevenantGacha:
    case Korvane::EventType::EventRevenantCombine:
      // For these two kinds the target id is used as a mission group.
      return HasCompleteMission(EventTargetId);
    case Korvane::EventType::EventBattleContents:
      return AreBattleContentsOpen() && (HasCompleteMission(InvasionMissionGroup(*this)) ||
                                         HasFreeProduct(ShopMenuType::EventBattleContents));
    default:
      return false;
  }
}

}  // namespace Korvane
