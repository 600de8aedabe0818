/*
 * Declares the rows of the shop, store, summon-banner and season-pass tables as plain data without
 * methods. Each struct passes its key type and itself to MasterBase, and FIELDS lists its columns
 * as pairs of type and name. Rows point at each other through bare numbers such as ProductID or
 * RewardGroupID, which carry no type of their own, so a mixed-up id still compiles.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Product of the shop tabs.
struct ShopProductInfoMaster : MasterBase<int, ShopProductInfoMaster> {
  // StartDate and EndDate are text, so a period check has to parse them first. Price and
  // DiscountPrice are both held in full, with the kind of goods apart from them in GoodsType.
  FIELDS((int, id), (int, PackageID), (int, TapMenuID), (NullableString, BannerType),
         (NullableString, ProductNameKey), (NullableString, DescKey), (int, Index),
         (NullableString, BonusIcon), (int, RewardGroupID), (NullableString, SaleDesc), (int, BuyCount),
         (NullableString, ConditionType), (NullableString, GoodsType), (int, Price), (int, DiscountPrice),
         (NullableString, ReceiveType), (NullableString, StartDate), (NullableString, EndDate),
         (int, BannerBgType), (NullableString, ProductImage), (bool, Enable))
};

// Product of the pop-up offers.
struct ShopPopUpProductInfoMaster : MasterBase<int, ShopPopUpProductInfoMaster> {
  // The columns match those of ShopProductInfoMaster, except that LimitedTime is added and
  // BonusIcon is absent. The two structs share no common base, so a column needed by both has to
  // be added to both lists.
  FIELDS((int, id), (int, PackageID), (int, TapMenuID), (NullableString, BannerType),
         (NullableString, ProductNameKey), (NullableString, DescKey), (int, Index), (int, RewardGroupID),
         (NullableString, SaleDesc), (int, BuyCount), (NullableString, ConditionType),
         (NullableString, GoodsType), (int, Price), (int, DiscountPrice), (NullableString, ReceiveType),
         (int, LimitedTime), (NullableString, StartDate), (NullableString, EndDate), (int, BannerBgType),
         (NullableString, ProductImage), (bool, Enable))
};

struct ShopTapMenuMaster : MasterBase<int, ShopTapMenuMaster> {
  FIELDS((int, id), (NullableString, MenuType), (NullableString, NameKey), (int, Index),
         (NullableString, DescKey), (NullableString, NoticeDescKey), (NullableString, HeaderImage),
         (NullableString, HeaderCharacter), (NullableString, TimeLimit), (bool, Enable))
};

// Store entry of a product.
struct ShopIAPInfoMaster : MasterBase<int, ShopIAPInfoMaster> {
  // ProductID is separate from the row's own id, which leaves room for several entries of one
  // product that differ by MarketType, Region or CurrencyCode. Both prices are whole numbers, so
  // an amount like 4.99 does not fit in them as it stands.
  FIELDS((int, id), (int, ProductID), (NullableString, Sku), (NullableString, MarketType), (int, Price),
         (int, DiscountPrice), (NullableString, CurrencyCode), (NullableString, Region))
};

// The lasting advantages of one product.
struct ShopProductBuffMaster : MasterBase<int, ShopProductBuffMaster> {
  // RemoveAD is a yes or no, while the other advantages are numbers.
  FIELDS((int, id), (int, ProductID), (int, AdventureQuickReward), (int, FreeSweepCount),
         (int, ElixirMaxCount), (bool, RemoveAD), (int, SoulSkillResetCount), (bool, Enable))
};

// Goods entry of the karma shop.
struct ShopKarmaMaster : MasterBase<int, ShopKarmaMaster> {
  FIELDS((int, id), (int, GroupKey), (int, TargetGroupKey), (int, Prob), (NullableString, PayType),
         (int, Price), (int, BuyLimitCount), (NullableString, LayoutPrefab), (NullableString, StartDate),
         (NullableString, EndDate), (NullableString, BuyLimitDescKey))
};

// Shop settings of one summon banner.
struct ShopGachaInfoMaster : MasterBase<int, ShopGachaInfoMaster> {
  // A draw has two sets of prices: ItemPrice1 and ItemPrice10 go with ItemID, Price1 and Price10
  // with GoodsType. The price of ten draws is a column of its own, so do not derive it: a row may
  // hold 100 for one and 900 for ten.
  FIELDS((int, id), (NullableString, Category), (NullableString, GachaType), (int, PickUpGroup),
         (NullableString, NameKey), (NullableString, DescKey), (int, Index), (NullableString, BannerImage),
         (NullableString, BannerNameKey), (int, GachaRateGroup), (int, ItemID), (int, ItemPrice1),
         (int, ItemPrice10), (NullableString, GoodsType), (int, Price1), (int, Price10),
         (NullableString, StartDate), (NullableString, EndDate), (NullableString, ProductResource),
         (bool, VideoButton), (bool, AutoVideo), (bool, Enable))
};

// The reward of one level of one season pass on one track.
struct SeasonPassMaster : MasterBase<int, SeasonPassMaster> {
  // Type, Season and Level together pick out a reward. A season with two tracks of 50 levels
  // therefore takes 100 rows.
  FIELDS((int, Id), (NullableString, Type), (int, Season), (int, Level),
         (NullableString, SeasonPassRewardType), (int, RewardGroupKey), (int, RewardAccentFrame))
};

}  // namespace Korvane
