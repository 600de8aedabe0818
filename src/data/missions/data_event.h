#pragma once

#include "data/packets/lobby_packets.h"
#include "master/event_masters.h"

namespace Korvane {

// An event of which the server tells, with its row; null where the tables don't know it.
struct DataEvent : EventPacket {
  bool HasEnded() const;
  // The event's button carries a red dot while something is there to take, to claim or to read.
  // Some kinds never have one.
  bool IsRedDot() const;

  Row<EventMaster> Master;
};

}  // namespace Korvane
