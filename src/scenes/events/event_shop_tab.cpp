/*
 * Shows an event's products and sells them. InitializeAsync first makes sure that the stored
 * products belong to this event, since Show only draws what is stored. A tap runs BuyAsync, which
 * hands the rewards to ResultBuy; that redraws the list and publishes OnBought both before and
 * after reading the shop again.
 */
#include "api/mini_game/mini_game_use_cases.h"
#include "master/reward_masters.h"
#include "popups/shop/shop_purchase.h"
#include "scenes/events/event_tabs.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(EventShopRow);
REGISTER_COMPONENT(EventShopTab);

void EventShopRow::Initialize(const ShopModel& shopModel) {
  auto& product = *shopModel.Product;
  Ui::Picture(_icon, ShopProducts::PictureAt(product.ProductImage));
  Ui::Localized(_name, product.NameKey);
  Ui::Text(_limit, ShopProducts::LimitText(product));
  Ui::Rewards(_rewards, RewardMasterExtension::ToRewardBases(product.RewardGroupId));
  Ui::Price(_buyButton, product);
  _buyButton->SetSale(product.DiscountDesc);
  _buyButton->SetSoldOut(shopModel.IsBought(GetHeaderUserModel().get()));
  _buyButton->SetRedDot(product.IsFreeGift());
  // Only the first reward of the group decides the bonus; a group without rewards gives 0.
  auto first = RewardMaster::First<&RewardMaster::GroupKey>(product.RewardGroupId);
  ShopProducts::ShowBonus(*_buyButton, product, first ? first->Bonus() : 0);
}

Task<> EventShopTab::InitializeAsync(EventTerms terms) {
  _terms = terms;
  if (terms.HasEnded()) co_return;
  // Events of one kind that run at once, as two festivals may, have a shop each.
  auto& held = GameDataManager::Instance().HeldEvents[terms.ShopMenu];
  // Stores the new event's id and compares the old one. If 7 was held and 9 comes, the products of
  // 7 are dropped; the same id again keeps them.
  if (std::exchange(held, terms.EventId) != terms.EventId) ShopUseCase().Remove(terms.ShopMenu);
  // Must follow the removal, or another event's products would pass for this one's. Products
  // leaves out those that are over, so a store with nothing else is read again too.
  if (terms.Products().empty())
    co_await Api::MiniGame::GetEventShop::UseCase::ConnectAsync(terms.EventId, terms.ShopMenu);
}

void EventShopTab::Show() {
  bool hasEnded = _terms.HasEnded();
  Ui::Show(_end, hasEnded);
  Ui::Show(_list, !hasEnded);
  if (hasEnded) return;
  _list->Replace<EventShopRow>(_terms.Products(), [this](EventShopRow& row, const auto& shopModel) {
    row.Initialize(*shopModel);
    // The handler keeps its own share of the model, so it stays valid when the stored products are
    // replaced.
    OnTap(row._buyButton, this, [this, shopModel] { return BuyAsync(shopModel); });
  });
}

Task<> EventShopTab::BuyAsync(Shared<ShopModel> shopModel) {
  // Checked at the tap, because the event may end while the list is on the screen.
  if (_terms.RefuseAfterEnd()) co_return;
  auto rewards =
      co_await ShopPurchase::BuyAsync(GetHeaderUserModel(), shopModel, ShopPurchase::Confirmation::Ask);
  if (rewards) co_await ResultBuy(*rewards);
}

Task<> EventShopTab::ResultBuy(std::vector<Reward> rewards) {
  Show();  // the purchase stands, even if the products can't be read again
  OnBought.Publish();
  co_await ShopPurchase::ShowResultAsync(rewards);
  // The purchase may have changed what is on offer, so the second Show draws from the server's
  // answer.
  co_await Api::MiniGame::GetEventShop::UseCase::ConnectAsync(_terms.EventId, _terms.ShopMenu);
  Show();
  OnBought.Publish();
}

}  // namespace Korvane
