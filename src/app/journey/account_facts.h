#pragma once

#include "data/packets/account_packets.h"
#include "data/packets/battle_packets.h"
#include "data/packets/hero_packets.h"
#include "data/packets/reward_packets.h"

namespace Korvane {

// The part of the sandbox server's account of which the client keeps a copy.
struct ServerAccount {
  FIELDS((AccountPacket, Info), (GoodsBagPacket, Goods), (std::vector<AdmissionTicketPacket>, Tickets),
         (std::vector<RevenantPacket>, Heroes), (std::vector<EquipmentPacket>, Equipment),
         (std::vector<ItemPacket>, Items), (std::vector<TeamInfoPacket>, Teams),
         (std::vector<int>, ClearedWorlds), (std::vector<GloomriftWorldGainStarDataPacket>, Stars))
};

// One line for each thing that the signed-in client holds otherwise: "Coin: 40 here, 100 on the server".
std::vector<std::string> DifferencesFrom(const ServerAccount& server);

}  // namespace Korvane
