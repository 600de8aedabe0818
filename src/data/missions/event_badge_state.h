#pragma once

#include "data/packets/lobby_packets.h"
#include "data/packets/shop_packets.h"
#include "framework/data/util/date_time.h"

namespace Korvane {

// What the red dots of events depend on, as it stands now.
class IEventBadgeState {
 public:
  virtual ~IEventBadgeState() = default;

  virtual std::vector<std::shared_ptr<ShopProductPacket>> ShopProducts(ShopMenuType menu) const = 0;
  // Its reward waits to be claimed.
  virtual bool IsMissionComplete(int eventMissionId) const = 0;
  // Among the badges of new items.
  virtual bool HasItemBadge(std::string_view key) const = 0;
  // The current games, or null.
  virtual std::shared_ptr<BingoGamePacket> BingoGame() const = 0;
  virtual std::shared_ptr<MarbleGamePacket> MarbleGame() const = 0;
  // The moment of the next free spins, and how many are left.
  virtual std::pair<DateTime, int> SpinEvent() const = 0;
  virtual int LastCompleteEventStoryId() const = 0;
  // The account has the level, or has cleared the world, that an episode asks for.
  virtual bool IsStoryOpen(std::string_view openType, int openValue) const = 0;
};

// `userdata` sets it; without one no event has a red dot.
inline std::unique_ptr<IEventBadgeState> EventBadgeState;

// The player can read that episode of the main story or an event's now, and hasn't yet.
template <class Episode>
bool IsNextEpisode(const Episode& row, int lastCompleted) {
  return row.OpenStoryId <= lastCompleted && row.Id > lastCompleted &&
         EventBadgeState->IsStoryOpen(row.OpenType, row.OpenValue);
}

}  // namespace Korvane
