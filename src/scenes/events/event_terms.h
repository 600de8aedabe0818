#pragma once

#include "data/missions/data_event.h"
#include "framework/data/util/date_time.h"
#include "userdata/missions/mission_model.h"
#include "userdata/shop/shop_model.h"

namespace Korvane {

using EventMissions = std::vector<Shared<MissionModel>>;

// When an event ends that has no end.
inline const DateTime NoEnd = DateTime::Of(9999, 1, 1);

// Of the account's events of that kind one that runs, or else the first. Null without any.
Shared<DataEvent> FindEvent(EventType type);

// What an event offers beside its game, and until when.
struct EventTerms {
  static EventTerms Of(const DataEvent& event, int missionGroupId = 0, ShopMenuType shopMenu = {});
  // An event that doesn't run counts as ended.
  static EventTerms OfRunning(EventType type);

  // The same terms with the end that a game's state names; unchanged for an `endTime` of 0.
  EventTerms Until(int64_t endTime) const;

  bool HasEnded() const;
  // True once the event has ended; a toast then tells the player.
  bool RefuseAfterEnd() const;

  // In the order of their table; those that the server hasn't told of are left out.
  EventMissions Missions() const;
  std::vector<Shared<ShopModel>> Products() const;
  // Both are false once the event has ended.
  bool HasMissionReward() const;
  bool HasFreeProduct() const;

  int EventId = 0;
  DateTime End;
  int MissionGroupId = 0;
  ShopMenuType ShopMenu{};
};

// For a scene that the player leaves: he may have advanced one there. A call that fails, or that a new day turns
// towards the lobby, is only logged, so that it doesn't keep him.
Task<> ReadEventMissionsOnLeavingAsync();

// Lets the player choose an episode, after showing what the last one paid, and goes to its dialogue.
Task<> ShowEventStoryAsync(std::vector<Reward> rewards = {});

}  // namespace Korvane
