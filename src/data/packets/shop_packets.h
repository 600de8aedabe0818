/*
 * Records of the shop: products and the tabs that hold them, advertising banners, summon banners
 * with their pickups, and memberships. They are field lists for reflection to walk. Only a product
 * has logic, which settles the price to pay and, from that, whether it is a free gift.
 */
#pragma once

#include "data/enums/server_enums.h"
#include "engine/reflect/type.h"

namespace Korvane {

// A DiscountPrice of 0 means no discount: a Price of 1000 costs 1000 with 0 and 700 with 700. A
// free gift therefore needs both prices at 0. With a MaxBuyCount of 1 it is one until BoughtCount
// reaches 1, and with 0 it never is.
struct ShopProductPacket {
  FIELDS((int, ProductId), (std::string, NameKey), (std::string, DescKey), (int, PackageId), (int, ShopId),
         (std::string, BannerType), (uint8_t, Sequence), (std::string, BonusIcon), (int, RewardGroupId),
         (int, BannerBgType), (std::string, ProductImage), (std::string, DiscountDesc),
         (uint8_t, BoughtCount), (uint8_t, MaxBuyCount), (int64_t, LimitTime),
         (Korvane::PurchaseLimitType, PurchaseLimitType), (int, PurchaseLimitTargetValue),
         (int, PurchaseLimitValue), (GoodsType, PaymentType), (std::string, SKU), (int, Price),
         (int, DiscountPrice), (std::string, Currency), (int64_t, SaleStartTime), (int64_t, SaleEndTime))

  int PriceToPay() const { return DiscountPrice != 0 ? DiscountPrice : Price; }
  // Costs nothing, and can still be taken.
  bool IsFreeGift() const { return PriceToPay() == 0 && BoughtCount < MaxBuyCount; }
};

// One tab of the shop.
struct NormalShopPacket {
  FIELDS((int, ShopId), (ShopMenuType, TabMenuType), (std::string, NameKey), (std::string, DescKey),
         (uint8_t, Sequence), (std::string, NoticeDescKey), (std::string, HeaderImage),
         (std::string, HeaderCharacter), (ShopTabTimeLimit, TimeLimit), (int64_t, TimeLimitRemainTime),
         (std::vector<ShopProductPacket>, Products))
};

// A picture that advertises an event, and where it leads.
struct BannerInfo {
  // EndDate is an int here, while the sale times of a product have 64 bits.
  FIELDS((uint64_t, BannerId), (int, Order), (std::string, Path), (std::string, Scene), (int, EndDate),
         (std::string, HashKey), (std::string, Url))
};

// Only the counts are here; name and price have to come from elsewhere by ProductId.
struct KarmaShopProductPacket {
  FIELDS((int, ProductId), (int, BoughtCount), (int, MaxBuyCount))
};

struct GachaPickupTargetPacket {
  FIELDS((std::vector<int>, PickupTargetIds), (uint8_t, PlayGachaCount),
         (std::vector<int>, SelectedPickupTargetIds))
};

// The target's id has to be read together with PickupRewardType, which tells the kind of thing it
// is.
struct GachaPickupInfoPacket {
  FIELDS((RewardType, PickupRewardType), (int, PickupTargetId), (uint8_t, PickupCount))
};

// One summon banner.
struct GachaShopProductPacket {
  // PickupTargetInfo is a pointer and can be null, so test it before use. RequiredAmount10 is a
  // field of its own; don't work it out as ten times RequiredAmount1.
  FIELDS((int, GachaID), (InventoryType, Category), (GachaType, Type), (std::string, NameKey),
         (std::string, DescKey), (uint8_t, Sequence), (std::string, BannerImage),
         (std::string, BannerNameKey), (std::string, ProductImage),
         (Korvane::GachaPickupType, GachaPickupType),
         (std::shared_ptr<GachaPickupTargetPacket>, PickupTargetInfo), (int64_t, SaleRemainTime),
         (int, RequiredItemID), (int, RequiredAmount1), (int, RequiredAmount10), (uint8_t, PlayGachaCount),
         (std::vector<GachaPickupInfoPacket>, PickupInfos))
};

// The key is an InventoryType, like the Category of a summon banner, and not a GachaID.
struct FreeGachaTimePacket {
  FIELDS((InventoryType, SummonType), (int64_t, NextFreeGachaRemainTime))
};

struct MembershipPacket {
  FIELDS((int, ProductId), (std::string, ProductKeyName), (std::string, ProductImage), (int, RewardGroupId),
         (int, NowStep), (int, RemainStep))
};

}  // namespace Korvane
