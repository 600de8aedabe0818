/*
 * Takes an order through the checks and questions it needs before the server draws. PlayGacha
 * turns away an ended sale, AgreeOnSummonAsync handles advert, room and price, and only a yes from
 * it leads to the request. A refusal on the way ends in nullopt, so callers need not know the
 * cause.
 */
#include "scenes/summons/summon_draw.h"

#include "api/shop/shop_use_cases.h"
#include "core/ads/ad_manager.h"
#include "popups/shop/shop_purchase.h"
#include "scenes/scene_kit.h"
#include "ui/menu/scene_header_view.h"

namespace Korvane {
namespace {

using SummonAccount = std::shared_ptr<UserDataModel>;

// Where no advert can be had, the summon is free all the same.
Task<bool> WatchSummonAdvertAsync(InventoryType type) {
  auto end = co_await AdManager::Instance().PlayAsync(type == InventoryType::Revenant ? "Free Revenant Gacha"
                                                                                      : "Free Equip Gacha");
  co_return end != E_AdMobRewardType::Closed;
}

// Negative where more is held than there are slots, which still refuses. With 100 slots and 95
// held, 5 are free: one summon passes, ten don't.
int FreeSlotsFor(InventoryType type, const UserDataModel& account) {
  auto& held = RepositoryMain::Instance();
  return type == InventoryType::Revenant
             ? account.RevenantInventorySlotCount - static_cast<int>(held.Character.GetAll().size())
             : account.EquipInventorySlotCount - static_cast<int>(held.Equip.GetAll().size());
}

Task<> OfferWhatIsLackingAsync(SummonPrice price, SummonAccount account) {
  if (price.IsTicket())
    co_await TradeForTicketsAsync(price.ItemType, account);
  else if (price.Item)
    co_await Api::Shop::ExchangeForMissing(price.Amount, account, &ShopPurchase::GoToShop);
}

Task<bool> AgreeOnSummonAsync(SummonOrder order, SummonAccount account, bool isTutorial) {
  auto type = order.Product->InventoryType;
  // Leaves before room and price are looked at; the advert is its only condition here.
  if (order.Count == GachaPlayCount::playFree) co_return co_await WatchSummonAdvertAsync(type);
  if (FreeSlotsFor(type, *account) < SizeOf(order.Count)) {
    co_await Ui::TellAsync("SYSTEM_ERROR_NETWORK_CODE_3013 ");
    co_return false;
  }
  // Worked out anew from what the account holds now, not taken from what the button showed.
  auto price = SummonPrice::Of(*order.Product, order.Count, *account);
  if (price.IsLacking()) {
    if (!isTutorial) co_await OfferWhatIsLackingAsync(price, account);  // a lesson leads nobody to spend more
    co_return false;
  }
  if (price.IsTicket() || isTutorial) co_return true;
  co_return co_await ShopPurchase::ShowBuyConfirmPopup(price.Amount);
}

}  // namespace

Task<std::optional<SummonResult>> PlayGacha(SummonOrder order, std::shared_ptr<UserDataModel> account,
                                            bool isTutorial) {
  // Before tickets are bought for it, or an advert is watched.
  if (order.Product->HasEnded()) {
    Ui::ToastUsedUp("UI_SHOP_SALE_ENDED");
    co_return std::nullopt;
  }
  if (!co_await AgreeOnSummonAsync(order, account, isTutorial)) co_return std::nullopt;
  // The order is held by this coroutine, so the reference lasts through the wait.
  auto& product = *order.Product;
  auto result = co_await Api::Gacha::Buy::UseCase::ConnectAsync(product.ProductId, SizeOf(order.Count),
                                                                account, product.InventoryType,
                                                                order.Count == GachaPlayCount::playFree);
  // An answer without rewards counts as no summon, so that no result scene opens with nothing to
  // stage.
  if (result && result->Rewards.empty()) result.reset();
  co_return result;
}

}  // namespace Korvane
