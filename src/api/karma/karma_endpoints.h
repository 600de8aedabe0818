/*
 * Declares the calls that read the karma shop's offer, replace it and buy from it. Reading and
 * replacing return the same three fields of the offer, so one function can store either reply.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/reward_packets.h"
#include "data/packets/shop_packets.h"

namespace Api::Karma {

ENDPOINT(Info, "Shop/GetKarmaShop", REQUEST(),
         RESPONSE((std::vector<KarmaShopProductPacket>, Products), (int, PaidRefreshCount),
                  (int64_t, RefreshRemainTime)));

ENDPOINT(Refresh, "Shop/RefreshKarmaShop", PAYING_REQUEST(),
         RESPONSE((int64_t, MoonStone), (std::vector<KarmaShopProductPacket>, Products),
                  (int, PaidRefreshCount), (int64_t, RefreshRemainTime)));

ENDPOINT(Buy, "Shop/BuyKarmaShopItem", PAYING_REQUEST((int, ProductId), (int, PurchaseCount)),
         RESPONSE((std::vector<RewardPacket>, RewardData), (int64_t, Karma), (int, BoughtCount)));

}  // namespace Api::Karma
