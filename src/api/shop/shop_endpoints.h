#pragma once

#include "api/common/endpoint.h"
#include "data/packets/reward_packets.h"
#include "data/packets/shop_packets.h"

namespace Api::Model::Shop {

struct ShopInfo {
  FIELDS((int, Idx), (int, BuyLimitCount), (int, RemainTime), (int, RemainTimeAD))
};

}  // namespace Api::Model::Shop

namespace Api::Shop {

ENDPOINT(Info, "Shop/GetNormalShop", REQUEST((ShopMenuType, MenuType)),  // All for the regular tabs
         RESPONSE((std::vector<NormalShopPacket>, ShopInfo)));

ENDPOINT(Popup, "Shop/GetPopupShop", REQUEST(), RESPONSE((std::vector<NormalShopPacket>, ShopInfo)));

ENDPOINT(Buy, "Shop/PurchaseNormalShopProduct", PAYING_REQUEST((int, ProductId), (int, BuyCount)),
         RESPONSE((int, ProductId), (std::vector<RewardPacket>, RewardData),
                  (std::shared_ptr<MembershipPacket>, Membership),
                  (std::shared_ptr<GoodsBagPacket>, GoodsBag)));

// The player has paid for it, whatever the day. By the order's number a repeated call is told from another purchase.
ENDPOINT_ACROSS_DAYS(BuyIAP, "Shop/StartInAppPurchase",
                     PAYING_REQUEST((int, ProductId), (std::string, Order)), RESPONSE((int64_t, CheckToken)));

ENDPOINT(RecoveryBuy, "Shop/ChargeToElixir", PAYING_REQUEST((SpecificActionType, ChargeActionType)),
         RESPONSE((std::shared_ptr<AdmissionTicketPacket>, Target),
                  (std::shared_ptr<DailyUseLimitPacket>, DailyUseLimit),
                  (std::shared_ptr<GoodsBagPacket>, GoodsBag)));

ENDPOINT(Banner, "api/shop/Banner", REQUEST(), RESPONSE((std::vector<BannerInfo>, BannerInfos)));

}  // namespace Api::Shop
