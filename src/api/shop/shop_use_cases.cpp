/*
 * Reads the shop's tabs, sells products and refills recovery points. BuyAsync is the player's way
 * in: it asks for a count, looks for obstacles, sees to the currency, and then goes either to the
 * platform's store or to ConnectAsync, which sends the purchase and credits the reply. A result of
 * nothing means that no purchase was completed, whether the player backed out, something stood in
 * the way or the request failed. The tabs are replaced as a whole by Info and Popup, both through
 * ReplaceTabs.
 */
#include "api/shop/shop_use_cases.h"

#include "api/common/reply_steps.h"
#include "api/gacha/gacha_use_cases.h"
#include "api/upward.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/upward.h"
#include "userdata/shop/product_steps.h"
#include "userdata/state/game_data_manager.h"

namespace Api::Shop {
namespace {

void ReplaceTabs(std::initializer_list<ShopMenuType> old, const std::vector<NormalShopPacket>& tabs) {
  ShopUseCase shop;
  // The IsNew marks are taken from the held products, so they must be gathered before the tabs are
  // removed. A product that wasn't marked before comes in unmarked.
  std::set<int> unannounced;
  for (auto& product : shop.GetAll())
    if (product->IsNew) unannounced.insert(product->Product->ProductId);
  for (auto menu : old) shop.Remove(menu);
  for (auto& tab : tabs) {
    for (auto& product : tab.Products) {
      // One entity per product, each repeating its tab's fields; a tab without products therefore
      // leaves nothing behind.
      shop.Update(ShopEntity{.ShopId = tab.ShopId,
                             .TabMenuType = tab.TabMenuType,
                             .NameKey = tab.NameKey,
                             .DescKey = tab.DescKey,
                             .Sequence = tab.Sequence,
                             .NoticeDescKey = tab.NoticeDescKey,
                             .HeaderImage = tab.HeaderImage,
                             .HeaderCharacter = tab.HeaderCharacter,
                             .TimeLimit = tab.TimeLimit,
                             .TimeLimitRemainTime = ServerTime::RemainTimeToNow(tab.TimeLimitRemainTime),
                             .Product = std::make_shared<ShopProductPacket>(product),
                             .IsNew = unannounced.contains(product.ProductId)});
    }
  }
}

// What a purchase gives for many days, if it does: as the server tells it, or else by the tables.
std::shared_ptr<DataMembership> MembershipOf(const Buy::Response& response) {
  auto membership = NewMembership(response.ProductId);
  // The reply is used only if it speaks of the same product. The cast assigns just the base part,
  // so what DataMembership adds to it keeps the values from the tables.
  if (membership && response.Membership && response.Membership->ProductId == response.ProductId)
    static_cast<MembershipPacket&>(*membership) = *response.Membership;
  return membership;
}

// Two festivals that run at once have a shop each.
bool IsOfPastEvent(const ShopModel& shopModel, const UserDataModel& account) {
  // Maps a tab to its event's id. A tab without an entry, or whose event the account doesn't list,
  // isn't held to be past.
  auto& shops = GameDataManager::Instance().HeldEvents;
  auto shop = shops.find(shopModel.TabMenuType);
  return shop != shops.end() && std::ranges::any_of(account.Events, [&](auto& event) {
           return event->id == shop->second && event->HasEnded();
         });
}

// The key of what to tell the player; null for a product that can be bought. The store would take his money
// before the server could refuse.
const char* ObstacleTo(const ShopModel& shopModel, const UserDataModel& account) {
  // The first match gives the message: a product that is both over and bought out is reported as
  // over.
  if (shopModel.IsOver()) return "UI_SHOP_SALE_ENDED";
  if (IsOfPastEvent(shopModel, account)) return "UI_EVENT_CLOSE_DESC";
  return shopModel.IsBought(&account) ? "TOASTMSG_COMMON_NOMORE_BUY" : nullptr;
}

std::string NameOf(GoodsType currency) { return DataItem(ItemMaster::OfType(EnumName(currency)), 0).Name(); }

std::string Text(const std::string& key, const TextArguments& arguments = {}) {
  return FormatText(LocalizeText(key), arguments);
}

// Asks whether to go where more of it is sold.
Task<> OfferMore(GoodsType currency, std::string question, std::function<void(GoodsType)> gotoShop) {
  // The callback may be empty, and calling an empty std::function would throw.
  if (co_await PopupManager::Current()->ShowYesNoAsync(question) && gotoShop) gotoShop(currency);
}

// True where the account has, or has got meanwhile, what is to be paid.
Task<bool> Afford(GoodsType currency, int64_t price, AccountPtr account,
                  std::function<void(GoodsType)> gotoShop) {
  if (account->GetCurrencyAmount(currency) >= price) co_return true;
  // Too few moonstones can be made up for on the spot by an exchange. With the other currencies
  // named here the purchase ends, with or without a visit to the shop.
  switch (currency) {
    case GoodsType::Moonstone:
      co_return co_await ExchangeForMissing(price, account, gotoShop);
    case GoodsType::Onyx:
      co_await OfferMore(currency, Text("UI_SHOP_TXT_0080", {NameOf(currency)}), gotoShop);
      co_return false;
    case GoodsType::Coin:
      co_await OfferMore(currency, Text("UI_SHOP_TXT_0080_GOLD"), gotoShop);
      co_return false;
    case GoodsType::Karma:
    case GoodsType::MemoryShard:
    case GoodsType::OblivionShard:
      co_await PopupManager::Current()->ShowOkAsync(Text("UI_SHOP_TXT_0086", {NameOf(currency)}));
      co_return false;
    // Payment in real money has no case of its own and passes here too.
    default:  // the server decides
      co_return true;
  }
}

}  // namespace

std::shared_ptr<DataMembership> NewMembership(int productId) {
  auto row = ShopProductInfoMaster::GetOrDefault(productId);
  // Null tells the callers that the product is no membership.
  if (!row || row->BannerType != "Membership") return nullptr;
  int days = 0;  // "….30"
  // Reads the number behind the first dot; without a dot or a number there, days stays 0.
  if (auto dot = row->ConditionType.find('.'); dot != std::string::npos)
    days = std::atoi(row->ConditionType.c_str() + dot + 1);
  auto membership = std::make_shared<DataMembership>();
  membership->ProductId = productId;
  membership->ProductKeyName = row->ProductNameKey;
  membership->ProductImage = row->ProductImage;
  membership->RewardGroupId = row->RewardGroupID;
  // The first day counts as begun: 30 days give step 1 with 29 left, 1 day gives step 1 with none
  // left, and 0 days give 0 for both.
  membership->NowStep = days > 0 ? 1 : 0;
  membership->RemainStep = std::max(days - 1, 0);
  membership->IsShowReward = true;
  return membership;
}

Task<bool> ExchangeForMissing(int64_t price, AccountPtr account, std::function<void(GoodsType)> gotoShop) {
  // Expects a price above FreeGem. With a price of 300 and 120 at hand, 180 are lacking: a PayGem
  // of 200 covers the exchange, one of 100 leads to the offer below and false.
  int64_t lack = price - account->FreeGem;
  auto text =
      Text("UI_SHOP_TXT_POPUP_ONIX_EXCHANGE_BUY", {Text("ITEM_NAME_11"), lack, Text("ITEM_NAME_10", {lack})});
  if (!co_await AskGemExchange(text, account->FreeGem, account->PayGem)) co_return false;
  if (account->PayGem >= lack) {
    co_return co_await Gacha::ExchangeOnyx::UseCase::ConnectAsync(static_cast<int>(lack), account);
  }
  co_await OfferMore(GoodsType::Moonstone, Text("UI_SHOP_TXT_0080", {NameOf(GoodsType::Onyx)}), gotoShop);
  co_return false;
}

Task<bool> Info::UseCase::ConnectAsync(ShopMenuType type) {
  auto response = co_await Request{.MenuType = type}.ConnectAsync();
  if (!response) co_return false;
  // All stands for exactly these five tabs, so others, such as the popups, survive the reading.
  // Any other type replaces just its own tab.
  if (type == ShopMenuType::All) {
    ReplaceTabs({ShopMenuType::Recommend, ShopMenuType::Standard, ShopMenuType::Support,
                 ShopMenuType::Mileage, ShopMenuType::TopUp},
                response->ShopInfo);
  } else {
    ReplaceTabs({type}, response->ShopInfo);
  }
  co_return true;
}

Task<bool> Popup::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return false;
  // None of these is among the regular tabs, so this call and a reading of All don't remove each
  // other's products.
  ReplaceTabs({ShopMenuType::PopUpStandard, ShopMenuType::PopUpEvent, ShopMenuType::PopUpRevenantLevelup,
               ShopMenuType::Beginner, ShopMenuType::CelebrationPackage},
              response->ShopInfo);
  co_return true;
}

Task<std::optional<RewardList>> Buy::UseCase::ConnectAsync(int productId, AccountPtr account, int buyCount) {
  auto response = co_await Request{.ProductId = productId, .BuyCount = buyCount}.ConnectAsync();
  if (!response) co_return std::nullopt;
  // The reply has no count of purchases, so the amount asked for is added to the held product.
  ShopUseCase().CountPurchase(productId, buyCount);
  auto rewards = Common::UseCase::ProcessIncomingItems(response->RewardData, account);
  // Without an account the rewards are still processed and returned; the membership and the new
  // balances are left out.
  if (account) {
    if (auto membership = MembershipOf(*response)) account->UpdateMembership(std::move(membership));
    StoreAccount(*account, response->GoodsBag);
  } else {
    LogError("UserDataModel is null..., product id : {}", productId);
  }
  co_return rewards;
}

Task<std::optional<RewardList>> Buy::UseCase::BuyAsync(AccountPtr account, Shared<ShopModel> shopModel,
                                                       std::function<void(GoodsType)> gotoShop,
                                                       bool isShowBuyPopup) {
  auto product = shopModel->Product;
  int64_t price = product->PriceToPay();
  int count = 1;
  // A free product that isn't bought yet skips the question and counts once. Otherwise 0 means
  // that the player backed out, and 3 at a price of 300 make 900 to afford.
  if (isShowBuyPopup && (price > 0 || shopModel->IsBought(account.get()))) {
    count = co_await AskPurchaseCount(shopModel, account);
    if (count == 0) co_return std::nullopt;
    price *= count;
  }
  // Checked after the dialog, since the sale may end while it is open. From here on the account
  // must not be null.
  if (auto* obstacle = ObstacleTo(*shopModel, *account)) {
    PopupManager::Current()->ShowToastMessage(obstacle);
    co_return std::nullopt;
  }
  if (product->Price == 0 && !IsStepBeforeBought(*product, *account)) {
    PopupManager::Current()->ShowToastMessage("UI_SHOP_TXT_0072");
    co_return std::nullopt;
  }
  // Comes after the other checks because it may exchange the player's onyx, which would be spent
  // for nothing if the product then turned out to be unavailable.
  if (!co_await Afford(product->PaymentType, price, account, gotoShop)) co_return std::nullopt;

  // A product with a SKU is paid for in the store and never reaches ConnectAsync; one without a
  // SKU takes the server's way like the rest.
  if (product->PaymentType == GoodsType::IAP && !product->SKU.empty()) {
    if (!co_await PurchaseInStore(*product)) co_return std::nullopt;
    // The store's reply tells nothing of the account.
    if (auto membership = NewMembership(product->ProductId)) {
      account->UpdateMembership(std::move(membership));
      UserDataUseCase().Update(*account);
    }
    // Empty but present: the purchase went through, though there are no rewards to show.
    co_return RewardList();
  }
  auto rewards = co_await ConnectAsync(product->ProductId, account, count);
  if (rewards) ReportShopBuy(*shopModel);
  co_return rewards;
}

Task<std::optional<DataItem>> RecoveryBuy::UseCase::ConnectAsync(std::shared_ptr<UserRecoveryModel> recovery,
                                                                 AccountPtr account,
                                                                 SpecificActionType payment) {
  Request request;
  request.ChargeActionType = payment;
  // Both ways of paying share one endpoint, so this is decided for each request instead of by
  // ENDPOINT_ACROSS_DAYS.
  request.IsAcrossDays = payment == SpecificActionType::Ad;
  auto response = co_await request.ConnectAsync();
  // A reply without the ticket counts as a failure too, since the new amount is read from it.
  if (!response || !response->Target) co_return std::nullopt;
  auto& ticket = *response->Target;
  // Starts from the present state, so the remaining purchases of the day keep their values when
  // the reply brings no limits.
  auto entity = recovery->ToEntity();
  entity.CurrentPoint = ticket.Amount;
  entity.StampTime = RecoveryTypeHelper::ToStampTime(ticket.NextChargeTime, ticket.Type);
  if (auto& left = response->DailyUseLimit) {
    entity.BuyRemainCountDayCur = left->ElixirChargeByGem;
    entity.AdBuyRemainCountDayCur = left->ElixirChargeByAd;
  }
  recovery->UpdateRecoveryPoint(entity);
  UserRecoveryUseCase().Update(*recovery);
  StoreAccount(*account, response->GoodsBag);

  DataItem gain(ticket);
  // The ticket holds the amount after the refill, but the gain is to be shown: if 75 are there
  // after a refill of 60, the table's 60 is returned. Any payment other than moonstones takes the
  // value for ads.
  if (auto& row = recovery->Master)
    gain.Count = payment == SpecificActionType::Moonstone ? row->BuyChargeValue : row->BuyChargeValueAD;
  co_return gain;
}

}  // namespace Api::Shop
