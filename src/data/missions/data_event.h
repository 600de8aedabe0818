#pragma once

#include "data/packets/lobby_packets.h"

namespace Korvane {

struct EventMaster;

// A running event, with its row; null where the tables don't know it.
struct DataEvent : EventPacket {
  std::shared_ptr<const EventMaster> Master;
};

}  // namespace Korvane
