/*
 * Answers the client's requests about the shop, the elixir refill, the event shop and the karma
 * shop. Rows of two product tables become one kind of packet in ProductOf, and listing, checking
 * and buying work on that packet, so limits and prices are worked out in one place. A purchase
 * goes from lookup to checks, payment, count, unlocking and rewards, while goods paid for in the
 * store arrive by mail. The account's Purchases hold how often each product was bought, and its
 * Offers decide which pop-up products exist for the player. The karma shop is separate: a drawn
 * list, kept in the account until it is drawn again.
 */
#include "answers.h"
#include "api/karma/karma_endpoints.h"
#include "api/mini_game/mini_game_endpoints.h"
#include "api/shop/shop_endpoints.h"
#include "data/config/global_config.h"
#include "dice.h"
#include "engine/core/text.h"
#include "master/config_masters.h"
#include "master/event_masters.h"
#include "master/mission_masters.h"
#include "master/shop_masters.h"
#include "master/world_masters.h"
#include "shop.h"

namespace Sandbox {
namespace {

// "Step.105", "RevenantLevel.12.30": a kind of limit, perhaps what it looks at, and its number.
struct Limit {
  PurchaseLimitType type = PurchaseLimitType::None;
  int target = 0, value = 0;
};
// The last part is the value and the second of three the target. "RevenantLevel.12.30" gives
// target 12 and value 30, while "Step.105" gives value 105 and leaves the target 0.
Limit LimitOf(const std::string& condition) {
  auto parts = Split(condition, '.');
  Limit limit;
  if (parts.empty()) return limit;
  limit.type = ParseEnum<PurchaseLimitType>(parts[0]);
  if (parts.size() > 1) limit.value = std::atoi(parts.back().c_str());
  if (parts.size() > 2) limit.target = std::atoi(parts[1].c_str());
  return limit;
}

// A product without an entry was never bought. Find is used because the player is const here and
// looking must not create an entry.
int BoughtCount(const Player& player, int productId) {
  auto* count = player.account.Purchases.Find(productId);
  return count ? *count : 0;
}

// An empty date is not parsed but becomes 0. OfferOf likewise takes an end of 0 as one that is not
// set.
int64_t TicksOf(const std::string& date) { return date.empty() ? 0 : ToDateTime(date).Ticks; }

// Both tables of products have these columns.
template <class T>
ShopProductPacket ProductOf(const Player& player, const T& row) {
  // The condition text is taken apart once, and the packet then carries type, target and value, so
  // that CheckPurchase and Unlock need not go back to the row.
  auto limit = LimitOf(row.ConditionType);
  ShopProductPacket product{.ProductId = row.id,
                            .NameKey = row.ProductNameKey,
                            .DescKey = row.DescKey,
                            .PackageId = row.PackageID,
                            .ShopId = row.TapMenuID,
                            .BannerType = row.BannerType,
                            .Sequence = static_cast<uint8_t>(row.Index),
                            .RewardGroupId = row.RewardGroupID,
                            .BannerBgType = row.BannerBgType,
                            .ProductImage = row.ProductImage,
                            .DiscountDesc = row.SaleDesc,
                            .BoughtCount = static_cast<uint8_t>(BoughtCount(player, row.id)),
                            .MaxBuyCount = static_cast<uint8_t>(row.BuyCount),
                            .PurchaseLimitType = limit.type,
                            .PurchaseLimitTargetValue = limit.target,
                            .PurchaseLimitValue = limit.value,
                            .PaymentType = ParseEnum<GoodsType>(row.GoodsType),
                            .Price = row.Price,
                            .DiscountPrice = row.DiscountPrice,
                            .SaleStartTime = TicksOf(row.StartDate),
                            .SaleEndTime = TicksOf(row.EndDate)};
  // The three periods that RenewPurchases can start afresh tell the client when that happens. For
  // other kinds LimitTime keeps its default.
  if (limit.type == PurchaseLimitType::Daily) product.LimitTime = player.account.NextDay;
  if (limit.type == PurchaseLimitType::Weekly) product.LimitTime = player.account.NextWeek;
  if (limit.type == PurchaseLimitType::Monthly) product.LimitTime = player.account.NextMonth;
  // A membership can be bought again as soon as it has run out.
  if (limit.type == PurchaseLimitType::Membership) product.BoughtCount = player.HasMembership(row.id);
  // The flag becomes a count of 0 or 1, so a pass with a BuyCount of 1 shows as sold out once it
  // is open.
  if (limit.type == PurchaseLimitType::SeasonPass)
    product.BoughtCount = player.account.SeasonPass.OpenPaidPass;
  // Where the store table knows the product, its prices replace those of the row. PaymentType
  // still comes from the row, and that is what Buy and Deliver go by.
  if (auto store = ShopIAPInfoMaster::First<&ShopIAPInfoMaster::ProductID>(row.id)) {
    product.SKU = store->Sku;
    product.Price = store->Price;
    product.DiscountPrice = store->DiscountPrice;
    product.Currency = store->CurrencyCode;
  }
  // The column is looked for at compile time, so this template also serves a table that has no
  // BonusIcon.
  if constexpr (requires { row.BonusIcon; }) product.BonusIcon = row.BonusIcon;
  return product;
}

// This goes by the packet's times and not the row's, so the end that OfferOf puts in for a single
// player counts here.
bool IsOnSale(const Player& player, const ShopProductPacket& product) {
  return player.IsWithin({product.SaleStartTime}, {product.SaleEndTime});
}

// An offer's own end replaces the end in the table. A stored 0 means that the offer has no end of
// its own, and the table's date stands.
ShopProductPacket OfferOf(const Player& player, const ShopPopUpProductInfoMaster& row) {
  auto product = ProductOf(player, row);
  if (auto* end = player.account.Offers.Find(row.id); end && *end) product.SaleEndTime = *end;
  return product;
}

// The regular table is asked first, so it wins if an id is in both. A regular product must be
// enabled, and a pop-up product must have been offered to this player before.
ShopProductPacket FindProduct(const Player& player, int productId) {
  if (auto row = ShopProductInfoMaster::GetOrDefault(productId)) {
    Demand(row->Enable, ErrorCode::ERROR_NOT_PURCHASE_PRODUCT);
    return ProductOf(player, *row);
  }
  auto& row =
      Existing(ShopPopUpProductInfoMaster::GetOrDefault(productId), ErrorCode::ERROR_NOT_FOUND_PRODUCT_ID);
  Demand(player.account.Offers.contains(productId), ErrorCode::ERROR_NOT_PURCHASE_PRODUCT);
  return OfferOf(player, row);
}

// What can be bought on a page now, or is sold out.
std::vector<ShopProductPacket> ProductsOn(const Player& player, int page) {
  std::vector<ShopProductPacket> products;
  for (auto& row : ShopProductInfoMaster::Where<&ShopProductInfoMaster::TapMenuID>(page))
    if (row->Enable) products.push_back(ProductOf(player, *row));
  // Enable is not asked here, because Offer looks at it before it makes the entry.
  for (auto& row : ShopPopUpProductInfoMaster::Where<&ShopPopUpProductInfoMaster::TapMenuID>(page))
    if (player.account.Offers.contains(row->id)) products.push_back(OfferOf(player, *row));
  // The sale time is checked last, when offers have got their own end. Counts play no part, which
  // is why sold-out products stay in the list.
  std::erase_if(products, [&](auto& product) { return !IsOnSale(player, product); });
  return products;
}

// The tabs that `wants` takes, with their products.
template <class Wants>
std::vector<NormalShopPacket> Tabs(const Player& player, Wants wants) {
  std::vector<NormalShopPacket> tabs;
  for (auto& row : ShopTapMenuMaster::GetList()) {
    auto menu = ParseEnum<ShopMenuType>(row->MenuType);
    // The menu type comes first from the row, since `wants` decides by it alone. A tab without any
    // product on sale is still listed.
    if (!row->Enable || !wants(menu)) continue;
    NormalShopPacket tab{.ShopId = row->id,
                         .TabMenuType = menu,
                         .NameKey = row->NameKey,
                         .DescKey = row->DescKey,
                         .Sequence = static_cast<uint8_t>(row->Index),
                         .NoticeDescKey = row->NoticeDescKey,
                         .HeaderImage = row->HeaderImage,
                         .HeaderCharacter = row->HeaderCharacter,
                         .TimeLimit = ParseEnum<ShopTabTimeLimit>(row->TimeLimit)};
    auto& account = player.account;
    // The number of the ShopTabTimeLimit value is the index here, so the order must match that
    // enum, and a new value there needs an entry here.
    int64_t ends[] = {0, account.NextDay, account.NextWeek, account.NextMonth};
    tab.TimeLimitRemainTime = player.Remaining(ends[static_cast<int>(tab.TimeLimit)]);
    tab.Products = ProductsOn(player, row->id);
    tabs.push_back(std::move(tab));
  }
  return tabs;
}

// This relies on the order of the enum: a new pop-up kind must stand between these two values to
// be shown by GetPopupShop.
bool IsPopup(ShopMenuType menu) {
  return menu >= ShopMenuType::PopUpStandard && menu <= ShopMenuType::PopUpRevenantLevelup;
}
// As with IsPopup, the position in the enum decides whether a kind belongs to the whole shop.
bool IsRegular(ShopMenuType menu) { return menu >= ShopMenuType::Recommend && menu <= ShopMenuType::TopUp; }

void GetShop(Player& player, const Api::Shop::Info::Request& request, Api::Shop::Info::Response& response) {
  // All brings the regular tabs and leaves out the pop-ups. Any other type brings just the tabs of
  // that type.
  response.ShopInfo = Tabs(player, [&](ShopMenuType menu) {
    return request.MenuType == ShopMenuType::All ? IsRegular(menu) : menu == request.MenuType;
  });
}

void GetPopupShop(Player& player, const Api::Shop::Popup::Request&, Api::Shop::Popup::Response& response) {
  response.ShopInfo = Tabs(player, &IsPopup);
  for (auto& tab : response.ShopInfo)
    std::erase_if(tab.Products, [](auto& offer) {
      // Unlike the regular shop, an offer that is used up disappears. With a MaxBuyCount of 1 it
      // goes after the first purchase, and with 0 it has no limit and stays.
      return offer.MaxBuyCount > 0 && offer.BoughtCount >= offer.MaxBuyCount;
    });
}

// ── Buying ──

void CheckPurchase(Player& player, const ShopProductPacket& product, int count) {
  // Buy and BuyInStore run these checks before they change anything in the account.
  DemandCount(count);
  Demand(IsOnSale(player, product), ErrorCode::ERROR_NOT_YET_SALE_TIME);
  Demand(product.BannerType != "Membership" || product.PaymentType != GoodsType::None,
         ErrorCode::ERROR_NOT_PURCHASE_PRODUCT);  // the daily part of a membership
  // A MaxBuyCount of 0 means no limit, even if the product has a kind of limit.
  bool isLimited = product.PurchaseLimitType != PurchaseLimitType::None && product.MaxBuyCount > 0;
  // The whole order must fit: with 3 of 5 bought, an order of 2 passes and one of 3 is refused.
  Demand(!isLimited || product.BoughtCount + count <= product.MaxBuyCount,
         ErrorCode::ERROR_NOT_ENOUGHT_BUY_COUNT);
  // The value of a step is the id of another product, so "Step.105" can be bought only after
  // product 105 has been bought at least once.
  if (product.PurchaseLimitType == PurchaseLimitType::Step && product.PurchaseLimitValue > 0)
    Demand(BoughtCount(player, product.PurchaseLimitValue) > 0, ErrorCode::ERROR_NOT_PURCHASE_PRODUCT);
  // This holds even where MaxBuyCount is 0 and the check of the count above does not apply.
  if (product.PurchaseLimitType == PurchaseLimitType::Membership)
    Demand(!player.HasMembership(product.ProductId), ErrorCode::ERROR_NOT_ENOUGHT_BUY_COUNT);
}

// What a membership pays each day: its package's other product. Null where that is what it pays at once.
Row<ShopProductInfoMaster> DailyPartOf(const ShopProductPacket& membership) {
  // Package 0 is not looked up, since products that belong to no package would match each other.
  // Otherwise the first other product of the package is taken, so a package should hold just the
  // membership and its daily part.
  if (membership.PackageId != 0) {
    for (auto& row : ShopProductInfoMaster::Where<&ShopProductInfoMaster::PackageID>(membership.PackageId))
      if (row->id != membership.ProductId) return row;
  }
  return nullptr;
}

// Sets of the reward table. With a membership comes the first day's share.
std::vector<int> RewardsOf(const ShopProductPacket& product) {
  // The order matters: the set of the purchase itself comes first and the daily set, if there is
  // one, last. Unlock takes the last one as the daily reward.
  std::vector rewards{product.RewardGroupId};
  auto daily = product.BannerType == "Membership" ? DailyPartOf(product) : nullptr;
  if (daily) rewards.push_back(daily->RewardGroupID);
  return rewards;
}

// What a purchase opens, beside its rewards.
void Unlock(Player& player, const ShopProductPacket& product) {
  auto& account = player.account;
  if (product.PurchaseLimitType == PurchaseLimitType::SeasonPass) account.SeasonPass.OpenPaidPass = true;
  // The first day counts as paid with the purchase: a value of 30 gives NowStep 1 and RemainStep
  // 29. Without a daily part, back() is the product's own set.
  if (product.BannerType == "Membership")
    account.Memberships.push_back({.ProductId = product.ProductId,
                                   .ProductKeyName = product.NameKey,
                                   .ProductImage = product.ProductImage,
                                   .RewardGroupId = RewardsOf(product).back(),
                                   .NowStep = product.PurchaseLimitValue > 0,
                                   .RemainStep = product.PurchaseLimitValue - 1});
  if (product.PurchaseLimitType != PurchaseLimitType::AttendanceProduct) return;
  // For these products RewardGroupId holds the id of an attendance and not a set of rewards, so it
  // is looked up in another table. If that has no such row, the type falls back to
  // ProductBeginner.
  auto attendance = AttendanceMaster::First<&AttendanceMaster::AttendanceId>(product.RewardGroupId);
  account.Attendances.push_back(
      {.Type = attendance ? ParseEnum<AttendanceType>(attendance->type) : AttendanceType::ProductBeginner,
       .Id = product.RewardGroupId,
       .RewardInfo = DaysOf(product.RewardGroupId),
       .NowStep = 1});
}

void Buy(Player& player, const Api::Shop::Buy::Request& request, Api::Shop::Buy::Response& response) {
  auto product = FindProduct(player, request.ProductId);
  CheckPurchase(player, product, request.BuyCount);
  // Products paid for in the store have to come through BuyInStore. This stands before the
  // payment, so nothing is taken.
  Demand(product.PaymentType != GoodsType::IAP, ErrorCode::ERROR_INVALID_PURCHASE_TYPE);
  int64_t price = product.PriceToPay();
  // A product that costs nothing skips the payment. The price is 64 bits wide, so multiplying it
  // by the count has room.
  if (price > 0) player.Pay(product.PaymentType, price * request.BuyCount);
  player.account.Purchases[product.ProductId] += request.BuyCount;
  Unlock(player, product);
  response.ProductId = product.ProductId;
  for (int rewards : RewardsOf(product))
    player.GiveSet(response.RewardData, CauseType::PurchaseProduct, rewards, request.BuyCount);
  // The goods are copied after payment and rewards, so the client gets the final balance.
  response.GoodsBag = std::make_shared<GoodsBagPacket>(player.account.Goods);
  // Unlock appends a new membership to the end of the list, so the last one is the one just
  // bought.
  if (player.HasMembership(product.ProductId))
    response.Membership = std::make_shared<MembershipPacket>(player.account.Memberships.back());
}

// The store has taken the money, so neither the end of a sale nor a limit reached since keeps the goods back.
ShopProductPacket FindPaidProduct(const Player& player, int productId) {
  // Unlike FindProduct, this asks neither for Enable nor for an entry in Offers. Only an id that
  // is in neither table fails.
  if (auto row = ShopProductInfoMaster::GetOrDefault(productId)) return ProductOf(player, *row);
  return ProductOf(player, Existing(ShopPopUpProductInfoMaster::GetOrDefault(productId),
                                    ErrorCode::ERROR_NOT_FOUND_PRODUCT_ID));
}

// What was bought comes by mail, and waits there for good.
void Deliver(Player& player, const ShopProductPacket& product) {
  constexpr int daysOfForever = 100 * 365;
  // A product priced in goods is refused before anything changes, because nothing on this path
  // takes goods as payment.
  Demand(product.PaymentType == GoodsType::IAP, ErrorCode::ERROR_INVALID_PURCHASE_TYPE);
  ++player.account.Purchases[product.ProductId];
  Unlock(player, product);
  // An attendance gives its rewards day by day through the entry that Unlock made, and its
  // RewardGroupId names no set that could be mailed.
  if (product.PurchaseLimitType == PurchaseLimitType::AttendanceProduct) return;
  std::vector<Gift> gifts;
  for (int rewards : RewardsOf(product))
    for (auto& row : RewardMaster::Where<&RewardMaster::GroupKey>(rewards)) gifts.push_back(GiftOf(*row));
  player.SendMail(MailType::IAP, product.NameKey, gifts);
  // This overwrites the expiry of the mail just sent, and relies on SendMail putting it at the end
  // of the list.
  player.account.Mails.back().ExpireTime = player.now.AddDays(daysOfForever).Ticks;
}

// The game repeats an order until it is delivered. Without an order's number nobody has paid yet.
void BuyInStore(Player& player, const Api::Shop::BuyIAP::Request& request,
                Api::Shop::BuyIAP::Response& response) {
  auto& delivered = player.account.DeliveredOrders;
  if (request.Order.empty()) {
    // Without an order the product must be on offer and within its limits, as in Buy, and one
    // piece is handed over.
    auto product = FindProduct(player, request.ProductId);
    CheckPurchase(player, product, 1);
    Deliver(player, product);
  } else if (std::ranges::count(delivered, request.Order) == 0) {
    Deliver(player, FindPaidProduct(player, request.ProductId));
    // The order is noted only after the delivery, so one that was refused can be repeated. A
    // repeat of a noted order delivers nothing and still gets a normal reply.
    delivered.push_back(request.Order);
  }
  response.CheckToken = player.account.LastId;
}

void ChargeElixir(Player& player, const Api::Shop::RecoveryBuy::Request& request,
                  Api::Shop::RecoveryBuy::Response& response) {
  auto& rules = Existing(AdmissionTicketMaster::Get(1));
  auto& left = player.account.LeftToday;
  bool isByAd = request.ChargeActionType == SpecificActionType::Ad;
  // The two ways of charging have separate counters. The reference makes the decrement below reach
  // the account, and the reply copies the counters afterwards.
  auto& count = isByAd ? left.ElixirChargeByAd : left.ElixirChargeByGem;
  Demand(count > 0, ErrorCode::ERROR_NOT_ENOUGHT_DAILY_CHARGE_COUNT);
  --count;
  // A charge by advert costs nothing, and its amount comes from its own column.
  if (!isByAd) player.Pay(GoodsType::Moonstone, rules.Price);
  auto& ticket = player.Ticket(AdmissionTicketType::Elixir);
  Raise(ticket.Amount, isByAd ? rules.BuyChargeValueAD : rules.BuyChargeValue);
  response.Target = std::make_shared<AdmissionTicketPacket>(ticket);
  response.DailyUseLimit = std::make_shared<DailyUseLimitPacket>(left);
  response.GoodsBag = std::make_shared<GoodsBagPacket>(player.account.Goods);
}

void GetEventShop(Player& player, const Api::MiniGame::GetEventShop::Request& request,
                  Api::MiniGame::GetEventShop::Response& response) {
  auto event = EventMaster::GetOrDefault(request.EventId);
  // The id may be the event's own or its target's, and the event's own is tried first. If neither
  // fits, the reply stays empty and no error is raised.
  if (!event) event = EventMaster::First<&EventMaster::EventTargetID>(request.EventId);
  if (!event) return;
  int tab = event->ProductTargetID;
  // An event without a tab of its own uses the first tab whose menu type has the same text as the
  // event type.
  if (tab == 0) {
    auto ofType = ShopTapMenuMaster::First<&ShopTapMenuMaster::MenuType>(event->EventType);
    tab = ofType ? ofType->id : 0;
  }
  response.ShopProducts = ProductsOn(player, tab);
}

// ── The karma shop ──

KarmaShopConfig KarmaRules() {
  // Without this entry in the configuration the defaults of KarmaShopConfig apply, so callers
  // always get rules.
  return GlobalConfigMaster::GetDataAtJson<KarmaShopConfig>().value_or(KarmaShopConfig());
}

// Replaces the whole list by weighted draws from the rows that run now. The counts of what was
// bought go with the old list.
void DrawKarmaShop(Player& player) {
  auto& shop = player.account.KarmaShop;
  shop.clear();
  std::vector<Row<ShopKarmaMaster>> rows;
  for (auto& row : ShopKarmaMaster::GetList())
    if (player.Runs(*row)) rows.push_back(row);
  for (int i = 0; i < KarmaRules().DrawProductCount; ++i) {
    auto row = Dice::Pick(rows, [](auto& entry) { return entry.Prob; });
    // Fewer rows than DrawProductCount simply make a shorter shop.
    if (!row) break;
    shop.push_back({.ProductId = row->id, .MaxBuyCount = row->BuyLimitCount});
    // A drawn row leaves the pot, so no product appears twice.
    std::erase(rows, row);
  }
}

// What replies call BoughtCount.
int PurchasesLeft(const KarmaShopProductPacket& product) {
  // With 2 of 5 bought this gives 3. A product without a limit gives 1, so it never looks sold
  // out.
  return product.MaxBuyCount == 0 ? 1 : product.MaxBuyCount - product.BoughtCount;
}

template <class Response>
void ShowKarmaShop(const Player& player, Response& response) {
  response.Products = player.account.KarmaShop;
  // Only the copy in the reply is turned round. The account goes on counting what was bought,
  // which BuyForKarma needs.
  for (auto& product : response.Products) product.BoughtCount = PurchasesLeft(product);
  response.PaidRefreshCount = KarmaRules().PaidRefreshLimitCount - player.account.KarmaRefreshes;
  response.RefreshRemainTime = player.Remaining(player.account.NextDay);
}

void GetKarmaShop(Player& player, const Api::Karma::Info::Request&, Api::Karma::Info::Response& response) {
  // The list is drawn only when there is none, so looking again shows the same products and
  // counts.
  if (player.account.KarmaShop.empty()) DrawKarmaShop(player);
  ShowKarmaShop(player, response);
}

void RefreshKarmaShop(Player& player, const Api::Karma::Refresh::Request&,
                      Api::Karma::Refresh::Response& response) {
  auto rules = KarmaRules();
  // The number of this refresh, from 1, decides both whether it is allowed and what it costs.
  int ordinal = ++player.account.KarmaRefreshes;
  Demand(ordinal <= rules.PaidRefreshLimitCount, ErrorCode::ERROR_NOT_ENOUGHT_KARMA_SHOP_REFRESH_COUNT);
  auto& prices = rules.RefreshCost;
  // Beyond the end of the price list its last price holds: with prices for 1 to 5, the seventh
  // refresh costs as much as the fifth. The list must therefore be in ascending order.
  if (!prices.empty()) ordinal = std::min(ordinal, prices.back().RefreshCount);
  auto price = std::ranges::find(prices, ordinal, &RefreshCost::RefreshCount);
  // A number missing within the list costs the first price, and an empty list leads to the fixed
  // price below.
  if (price == prices.end()) price = prices.begin();
  player.Pay(GoodsType::Moonstone, price == prices.end() ? 50 : price->NeedMoonstone);
  DrawKarmaShop(player);
  ShowKarmaShop(player, response);
  response.MoonStone = player.account.Goods.MoonStone;
}

void BuyForKarma(Player& player, const Api::Karma::Buy::Request& request,
                 Api::Karma::Buy::Response& response) {
  auto& shop = player.account.KarmaShop;
  auto product = std::ranges::find(shop, request.ProductId, &KarmaShopProductPacket::ProductId);
  // Only what is in the player's present list can be bought. The client may still show products
  // from before a refresh.
  Demand(product != shop.end(), ErrorCode::ERROR_PRODUCT_HAS_CHANGED);
  DemandCount(request.PurchaseCount);
  Demand(product->MaxBuyCount == 0 || product->BoughtCount + request.PurchaseCount <= product->MaxBuyCount,
         ErrorCode::ERROR_NOT_ENOUGHT_BUY_COUNT);
  auto& row = Existing(ShopKarmaMaster::Get(request.ProductId));
  // The price is widened before the multiplication, so that the product is worked out in 64 bits.
  player.Pay(GoodsType::Karma, int64_t{row.Price} * request.PurchaseCount);
  product->BoughtCount += request.PurchaseCount;
  // Only the first row of the reward group is used, and it is given once for each piece bought.
  auto goods = RewardMaster::First<&RewardMaster::GroupKey>(row.TargetGroupKey);
  for (int i = 0; i < request.PurchaseCount; ++i)
    player.Give(response.RewardData, CauseType::KarmaShop, GiftOf(Existing(goods)));
  player.Note("Karma", request.PurchaseCount);
  response.Karma = player.account.Goods.Karma;
  response.BoughtCount = PurchasesLeft(*product);
}

}  // namespace

// Days are numbered by their place after sorting, not by Index, so rows with Index 1, 3 and 7
// become days 1, 2 and 3. An unknown attendance gives an empty list.
std::vector<AttendanceRewardPacket> DaysOf(int attendanceId) {
  auto rows = AttendanceRewardMaster::Where<&AttendanceRewardMaster::AttendanceId>(attendanceId);
  std::vector<Row<AttendanceRewardMaster>> sorted(rows.begin(), rows.end());
  std::ranges::sort(sorted, {}, [](auto& row) { return row->Index; });
  std::vector<AttendanceRewardPacket> days;
  for (auto& row : sorted) days.push_back({static_cast<int>(days.size()) + 1, row->RewardGroupKey});
  return days;
}

// Without its entry a product counts as not bought. Only the regular table is gone through, so
// pop-up products keep their counts.
void RenewPurchases(Player& player, PurchaseLimitType period) {
  for (auto& row : ShopProductInfoMaster::GetList())
    if (LimitOf(row->ConditionType).type == period) player.account.Purchases.erase(row->id);
}

void BuyOut(Player& player) {
  using enum PurchaseLimitType;
  for (auto& row : ShopProductInfoMaster::GetList()) {
    auto type = LimitOf(row->ConditionType).type;
    // Only the count is set, without payment or rewards. RenewPurchases takes it away again when
    // the period ends.
    if (type == Daily || type == Weekly || type == Monthly) player.account.Purchases[row->id] = row->BuyCount;
  }
}

// Opens the pop-up products whose condition has just been met and returns those that are new.
std::vector<ShopProductPacket> Player::Offer(PurchaseLimitType condition, int target, int value) {
  std::vector<ShopProductPacket> offers;
  for (auto& row : ShopPopUpProductInfoMaster::GetList()) {
    auto limit = LimitOf(row->ConditionType);
    // An entry in Offers blocks the product from being offered again for as long as it is there,
    // even if its time has run out.
    if (!row->Enable || !Runs(*row) || limit.type != condition || account.Offers.contains(row->id)) continue;
    // With a target, both must fit: "RevenantLevel.12.30" needs target 12 and a value of 30 or
    // more. Without one, the number in the condition is compared with the caller's target, and 0
    // fits anything.
    bool isMet = limit.target != 0 ? limit.target == target && value >= limit.value
                                   : limit.value == 0 || limit.value == target;
    if (!isMet) continue;
    // LimitedTime is in minutes: 90 becomes 5400 seconds from now. The entry must be written
    // before OfferOf is called, which reads the end from it.
    account.Offers[row->id] = row->LimitedTime > 0 ? now.AddSeconds(row->LimitedTime * 60.0).Ticks : 0;
    offers.push_back(OfferOf(*this, *row));
    account.ToldOffers.push_back(row->id);
  }
  return offers;
}

// A request is answered only if it is registered here. The one for banners is registered by its
// type alone, without a function.
void AddShopAnswers(Answers& answers) {
  answers.Add(&GetShop);
  answers.Add(&GetPopupShop);
  answers.Add(&Buy);
  answers.Add(&BuyInStore);
  answers.Add(&ChargeElixir);
  answers.Add(&GetEventShop);
  answers.Add(&GetKarmaShop);
  answers.Add(&RefreshKarmaShop);
  answers.Add(&BuyForKarma);
  answers.Add<Api::Shop::Banner::Request>();
}

}  // namespace Sandbox
