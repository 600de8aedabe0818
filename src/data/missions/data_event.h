#pragma once

#include "data/packets/lobby_packets.h"
#include "master/event_masters.h"

namespace Korvane {

// A running event, with its row; null where the tables don't know it.
struct DataEvent : EventPacket {
  // The event's button carries a red dot while something is there to take, to claim or to read.
  bool IsRedDot() const;

  Row<EventMaster> Master;
};

}  // namespace Korvane
