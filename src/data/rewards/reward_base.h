#pragma once

#include "data/packets/hero_packets.h"
#include "data/packets/reward_packets.h"
#include "engine/reflect/json.h"

namespace Korvane {

// One thing that the player gains.
struct RewardBase {
  virtual ~RewardBase() = default;

  RewardType Type{};
  Korvane::CauseType CauseType{};  // why the server gave it; 0 for what it hasn't given yet
  std::string Cause;
};

// With the record that tells what it is; null where the server sent none.
template <RewardType Kind, class Packet>
struct RewardOf : RewardBase {
  explicit RewardOf(Packet data) : Data(std::make_shared<Packet>(std::move(data))) { Type = Kind; }
  explicit RewardOf(const RewardPacket& packet) {
    Type = packet.Type;
    CauseType = packet.CauseType;
    Cause = packet.Cause;
    if (!packet.Data.empty()) Data = std::make_shared<Packet>(FromJson<Packet>(packet.Data));
  }

  std::shared_ptr<Packet> Data;
};

using RewardExp = RewardOf<RewardType::Exp, ExpPacket>;
using RewardRevenant = RewardOf<RewardType::Revenant, RevenantPacket>;
using RewardEquipment = RewardOf<RewardType::Equipment, EquipmentPacket>;
using RewardItem = RewardOf<RewardType::Item, ItemRewardPacket>;
using RewardAdmissionTicket = RewardOf<RewardType::AdmissionTicket, AdmissionTicketRewardPacket>;
using RewardCosmtic = RewardOf<RewardType::Cosmetic, CosmeticRewardPacket>;
using RewardInventorySlot = RewardOf<RewardType::InventorySlot, InventorySlotRewardPacket>;
struct RewardGoods : RewardOf<RewardType::Goods, GoodsRewardPacket> {
  using RewardOf::RewardOf;
  bool HasType(std::initializer_list<GoodsType> types) const {
    return Data && std::ranges::find(types, Data->GoodsType) != types.end();
  }
};

using Reward = std::shared_ptr<RewardBase>;

}  // namespace Korvane
