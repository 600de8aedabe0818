#include "api/mini_game/mini_game_use_cases.h"
#include "api/shop/shop_use_cases.h"
#include "core/store/iap_manager.h"
#include "framework/presentation/popup/popup_manager.h"
#include "master/reward_masters.h"
#include "scenes/events/event_tabs.h"

namespace Korvane {
namespace {

std::string PurchasesLeftText(const ShopProductPacket& product) {
  if (product.MaxBuyCount == 0) return "";
  auto left = fmt::format("{}/{}", product.MaxBuyCount - product.BoughtCount, int{product.MaxBuyCount});
  auto limit = product.PurchaseLimitType;
  bool isRenewed = limit == PurchaseLimitType::Daily || limit == PurchaseLimitType::Weekly ||
                   limit == PurchaseLimitType::Monthly;
  return isRenewed ? Localize::Get("UI_SHOP_TXT_" + ToUpper(EnumName(limit))) + " " + left : left;
}

// "ATLAS/SPRITE"
Icon IconAtPath(const std::string& path) {
  auto slash = path.rfind('/');
  return slash == path.npos ? Icon::Item(path) : Icon{path.substr(0, slash), path.substr(slash + 1)};
}

void GoToShopFor(GoodsType lacking) {
  if (lacking == GoodsType::Moonstone || lacking == GoodsType::Onyx)
    GameDataManager::Instance().SetLackForMoonstone();
  else
    GameDataManager::Instance().SetLackForGold();
  SceneMove::ToShop();
}

}  // namespace

REGISTER_COMPONENT(EventShopRow);
REGISTER_COMPONENT(EventShopTab);

void EventShopRow::Initialize(const ShopModel& shopModel) {
  auto& product = *shopModel.Product;
  Ui::Picture(_icon, IconAtPath(product.ProductImage));
  Ui::Localized(_name, product.NameKey);
  Ui::Text(_limit, PurchasesLeftText(product));
  Ui::Rewards(_rewards, RewardMasterExtension::ToRewardBases(product.RewardGroupId));
  Ui::Price(_buyButton, product);
  _buyButton->SetSale(product.DiscountDesc);
  _buyButton->SetSoldOut(shopModel.IsBought(GetHeaderUserModel().get()));
  _buyButton->SetRedDot(product.PriceToPay() == 0 && product.BoughtCount < product.MaxBuyCount);
  ShowBonus(product);
}

void EventShopRow::ShowBonus(const ShopProductPacket& product) {
  auto typeAndIcon = Split(product.BonusIcon, ';');
  typeAndIcon.resize(2);
  auto first = RewardMaster::First<&RewardMaster::GroupKey>(product.RewardGroupId);
  _buyButton->SetBonus(std::atoi(typeAndIcon[0].c_str()), typeAndIcon[1],
                       product.DescKey.empty() ? "" : Localize::Get(product.DescKey),
                       first ? first->Bonus() : 0);
}

Task<> EventShopTab::InitializeAsync(EventTerms terms) {
  _terms = terms;
  OnTap(IAPManager::Instance().OnPurchaseSuccessEvent(), this, [this] { return ResultBuy({}); });
  if (!terms.HasEnded() && terms.Products().empty())
    co_await Api::MiniGame::GetEventShop::UseCase::ConnectAsync(terms.EventId, terms.ShopMenu);
}

void EventShopTab::Show() {
  bool hasEnded = _terms.HasEnded();
  Ui::Show(_end, hasEnded);
  Ui::Show(_list, !hasEnded);
  if (hasEnded) return;
  _list->Replace<EventShopRow>(_terms.Products(), [this](EventShopRow& row, const auto& shopModel) {
    row.Initialize(*shopModel);
    OnTap(row._buyButton, this, [this, shopModel] { return BuyAsync(shopModel); });
  });
}

Task<> EventShopTab::BuyAsync(std::shared_ptr<ShopModel> shopModel) {
  if (_terms.RefuseAfterEnd()) co_return;
  auto rewards =
      co_await Api::Shop::Buy::UseCase::BuyAsync(GetHeaderUserModel(), shopModel, &GoToShopFor, true);
  if (rewards) co_await ResultBuy(*rewards);
}

Task<> EventShopTab::ResultBuy(std::vector<Reward> rewards) {
  OnBought.Publish();
  co_await Ui::ShowRewardsAsync(rewards);
  co_await Api::MiniGame::GetEventShop::UseCase::ConnectAsync(_terms.EventId, _terms.ShopMenu);
  Show();
  OnBought.Publish();
  if (rewards.empty())
    co_await PopupManager::Current()->ShowOkAsync(
        {.title = Localize::Get("SHOP_PRODUCT_BUY_COMPLETE_SUCCESS_TITLE"),
         .desc = Localize::Get("SHOP_PRODUCT_BUY_COMPLETE_SUCCESS")});
}

}  // namespace Korvane
