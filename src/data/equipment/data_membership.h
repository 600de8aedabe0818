#pragma once

#include "data/packets/shop_packets.h"

namespace Korvane {

struct DataMembership : MembershipPacket {
  bool IsShowReward = false;  // the lobby has yet to show what it paid out
};

}  // namespace Korvane
