#pragma once

#include "data/packets/lobby_packets.h"

namespace Korvane {

// The group of an invasion event's missions; 0 for none. A later invasion may have the same worlds and other missions.
int InvasionMissionGroup(const EventPacket& event);

}  // namespace Korvane
