/*
 * Declares the calls that list the summon banners, play one, choose its pickup targets and
 * exchange onyx, with the fields of each request and reply.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/reward_packets.h"
#include "data/packets/shop_packets.h"

// Summons of heroes and equipment.
namespace Api::Gacha {

ENDPOINT(Info, "Shop/GetGachaShop", REQUEST(), RESPONSE((std::vector<GachaShopProductPacket>, Products)));

// PlayCount has 8 bits, so at most 255 summons go in one call.
ENDPOINT(Buy, "Shop/PlayGacha", PAYING_REQUEST((int, GachaId), (uint8_t, PlayCount)),
         RESPONSE((std::vector<RewardPacket>, RewardData), (std::vector<int>, GetPickupIds),
                  (std::shared_ptr<ItemPacket>, GachaTicket), (std::shared_ptr<GoodsBagPacket>, GoodsBag),
                  (std::vector<FreeGachaTimePacket>, FreeGachaTime)));

ENDPOINT(Select, "Shop/SelectPickupTargets",
         SETTING_REQUEST((int, GachaId), (std::vector<int>, SelectedTargets)), RESPONSE());

// Both currencies come back, as the exchange changes both.
ENDPOINT(ExchangeOnyx, "Shop/ExchangeOnyx", PAYING_REQUEST((int, ExchangeValue)),
         RESPONSE((int64_t, Moonstone), (int64_t, Onyx)));

}  // namespace Api::Gacha
