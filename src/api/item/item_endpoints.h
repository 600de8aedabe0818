/*
 * Declares two calls that use an item, one with a choice among its contents; both return the
 * rewards and the used item.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/reward_packets.h"

namespace Api::Item {

ENDPOINT(UseConsumeItem, "Item/UseConsumeItem", PAYING_REQUEST((int, ItemId), (int, Count)),
         RESPONSE((std::vector<RewardPacket>, RewardData), (std::shared_ptr<ItemPacket>, TargetItem)));

// Count is 16 bits wide here, so callers holding an int must narrow it.
ENDPOINT(UseSelectConsumeItem, "Item/UseSelectConsumeItem",
         PAYING_REQUEST((int, ItemId), (int, SelectId), (int16_t, Count)),
         RESPONSE((std::vector<RewardPacket>, RewardData), (std::shared_ptr<ItemPacket>, TargetItem)));

}  // namespace Api::Item
