/*
 * Declares the server calls for heroes and their story book. The use cases fill and await a
 * Request, then store the heroes, items and goods found in the reply. Where a call is about one
 * held hero, TargetIdx takes that hero's Uid.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/hero_packets.h"
#include "data/packets/reward_packets.h"
#include "data/packets/shop_packets.h"

namespace Api::Hero {

ENDPOINT(GetRevenants, "Revenant/GetRevenants", REQUEST(),
         RESPONSE((std::vector<RevenantPacket>, Revenants),
                  (std::vector<RevenantStoryPacket>, RevenantBook)));

// Revenant, UsedItems and GoodsBag are read under these names by the StoreUpgrade template, so a
// reply passed to it must have all three.
ENDPOINT(LevelUp, "Revenant/RevenantLevelup", PAYING_REQUEST((int64_t, TargetIdx), (uint32_t, Count)),
         RESPONSE((RevenantPacket, Revenant), (std::vector<ItemPacket>, UsedItems),
                  (std::shared_ptr<GoodsBagPacket>, GoodsBag),
                  (std::vector<ShopProductPacket>, NewPopupProducts)));

ENDPOINT(Ascension, "Revenant/RevenantAscensionLevelup", PAYING_REQUEST((int64_t, TargetIdx)),
         RESPONSE((RevenantPacket, Revenant), (std::vector<ItemPacket>, UsedItems),
                  (std::shared_ptr<GoodsBagPacket>, GoodsBag)));

// Sent by `ConnecAsync`.
ENDPOINT_WITH(ConnecAsync, true, RevenantLiberation, "Revenant/RevenantGradeUp",
              PAYING_REQUEST((int64_t, TargetIdx)),
              RESPONSE((RevenantPacket, Revenant), (std::vector<ItemPacket>, UsedItems),
                       (std::shared_ptr<GoodsBagPacket>, GoodsBag)));

ENDPOINT(RevenantLevelReset, "Revenant/RevenantLevelReset", PAYING_REQUEST((int64_t, TargetIdx)),
         RESPONSE((RevenantPacket, Revenant), (std::vector<RewardPacket>, RewardData)));

// Several combines may go in one request; the reply's heroes are matched to them by id.
ENDPOINT(RevenantEvolution, "Revenant/RevenantEvolution",
         PAYING_REQUEST((std::vector<RevenantEvolutionPacket>, Data)),
         RESPONSE((std::vector<RevenantPacket>, EvoTargets),  // under the ids of their base heroes
                  (std::vector<RewardPacket>, RewardData)));

ENDPOINT(RevenantCollection, "Revenant/GetRevenantBook", REQUEST(),
         RESPONSE((std::vector<RevenantStoryPacket>, Data)));

// Flips the lock whatever it is.
ENDPOINT(Lock, "Revenant/ChangeRevenantLock", PAYING_REQUEST((int64_t, TargetIdx)), RESPONSE());

// The reply carries rewards only, so the collection is updated from the ids sent.
ENDPOINT_ACROSS_DAYS(ClaimRevenantStoryReward, "Revenant/ClaimRevenantStoryReward",
                     PAYING_REQUEST((int, RevenantGroupId), (int, StoryId)),
                     RESPONSE((std::vector<RewardPacket>, RewardData)));

}  // namespace Api::Hero
