/*
 * Pages through the offers of one shop menu and sells them. ShowAsync wires the buttons once, then
 * ShowOffersAsync sorts the offers and opens page 0, from where ShowPageAsync fills the rest. A
 * purchase reads the menu again and goes back through ShowOffersAsync, so the popup stays open
 * while there are offers to show. The steps leave their outcome in _result, which ShowAsync gives
 * back once the popup has closed.
 */
#include "popups/shop/popup_event_shop.h"

#include "api/shop/shop_use_cases.h"
#include "popups/shop/shop_purchase.h"
#include "ui/extension/text_extension.h"

namespace Korvane {

REGISTER_COMPONENT(PopupEventShop);

namespace {

// A sale of ten years or more is one without an end.
bool IsCountedDown(const ShopProductPacket& product) {
  constexpr int mostYears = 9;
  if (product.SaleEndTime <= 0) return false;
  auto now = ServerTime::NowDateTime();
  // A sale without a start is measured from now.
  auto start = product.SaleStartTime > 0 ? ToDateTime(product.SaleStartTime) : now;
  auto end = ToDateTime(product.SaleEndTime);
  // Only the calendar years are subtracted: 2024 to 2033 gives 9 and is counted down, 2024 to 2034
  // gives 10 and isn't. A sale that is already over isn't either.
  return now < end && end.Year() - start.Year() <= mostYears;
}

}  // namespace

Task<IPopupEventShop::Result> PopupEventShop::ShowAsync(ShopMenuType menuType,
                                                        std::shared_ptr<UserDataModel> userDataModel,
                                                        ShopModels shopModels, bool isNewGain) {
  if (shopModels.empty()) co_return Result::CLOSE;
  _menuType = menuType;
  _user = std::move(userDataModel);
  _isNewGain = isNewGain;
  // Both arrows read _page when they are tapped, so they needn't be wired again for each page.
  OnTap(_left, this, [this] { return ShowPageAsync(_page - 1); });
  OnTap(_right, this, [this] { return ShowPageAsync(_page + 1); });
  OnTap(_buyButton, this, &PopupEventShop::BuyAsync);
  co_await ShowOffersAsync(std::move(shopModels));
  co_await ShowAndWaitAsync();
  co_return _result;
}

Task<> PopupEventShop::ShowOffersAsync(ShopModels offers) {
  _offers = std::move(offers);
  // Empty only after a purchase, since ShowAsync turns away an empty list. Closing here ends the
  // wait in ShowAsync.
  if (_offers.empty()) co_return Close();
  // The latest end comes first and equal ends keep their order: ends of 300, 0 and 500 become 500,
  // 300, 0, so offers without an end come last.
  std::ranges::stable_sort(_offers, std::greater(), [](auto& offer) { return offer->Product->SaleEndTime; });
  Ui::Look(_multyProductSetting, _offers.size() > 1);
  co_await ShowPageAsync(0);
}

Task<> PopupEventShop::ShowPageAsync(int page) {
  int count = static_cast<int>(_offers.size());
  // Leaves before _page changes, so _page stays a valid index for BuyAsync.
  if (page < 0 || page >= count) co_return;
  // Held in a local to the end of the coroutine, and so while the picture loads too.
  auto block = HoldInput();
  _page = page;
  Ui::Localized(_pageCount, "UI_SHOP_TXT_POPUP_PRODUCT_COUNT", {page + 1, count});
  Ui::Show(_left, page > 0);
  Ui::Show(_right, page + 1 < count);
  auto offer = _offers[static_cast<size_t>(page)];
  Ui::Rewards(_rewardBase, RewardMasterExtension::ToRewardBases(offer->Product->RewardGroupId));
  ShowTerms(*offer);
  co_await ShowPictureAsync(offer->Product);
}

Task<> PopupEventShop::ShowPictureAsync(std::shared_ptr<ShopProductPacket> product) {
  constexpr int heroFigure = 1;
  Ui::Look(_productTypeSetting, product->BannerBgType);
  if (product->BannerBgType != heroFigure) {
    auto pictures = StringExtension::ToAtlasAndImages(product->ProductImage, ';');
    if (!pictures.empty()) Ui::Picture(_itemImage, pictures[0]);
    if (pictures.size() > 1) Ui::Picture(_itemSD, pictures[1]);
    co_return;
  }
  // A figure is loaded once for each product and then only shown or hidden. A failed load is
  // stored as well, so paging back doesn't try it again.
  if (!_portraits.contains(product->ProductId)) {
    auto figure = co_await SpineExtension::LoadSpineAsync(_portraitRoot, product->ProductImage);
    if (figure)
      figure->InitializeAsync(product->ProductImage, true, true, nullptr, E_Scene::Invalid).Forget();
    _portraits[product->ProductId] = figure;
  }
  for (auto& [productId, figure] : _portraits) Ui::Show(figure, productId == product->ProductId);
}

void PopupEventShop::ShowTerms(const ShopModel& offer) {
  auto& product = *offer.Product;
  Ui::Localized(_name, product.NameKey);
  Ui::Localized(_desc, product.DescKey);
  Ui::Price(_buyButton, product);
  _buyButton->SetSale(product.DiscountDesc);
  _buyButton->SetSoldOut(offer.IsBought(_user.get()));
  Ui::Show(_objRule, product.PaymentType == GoodsType::IAP);
  Ui::ShowBlockOf(_limit, !ShopProducts::LimitText(product).empty());
  Ui::Localized(_limit, "UI_SHOP_TXT_POPUP_COUNT",
                {ShopProducts::PurchasesLeft(product), product.MaxBuyCount});
  bool hasEnd = IsCountedDown(product);
  Ui::ShowBlockOf(_timeLimit, hasEnd);
  if (hasEnd) Ui::Countdown(_timeLimit, ToDateTime(product.SaleEndTime), {.EndedKey = "UI_SHOP_TIME_IS_UP"});
}

Task<> PopupEventShop::BuyAsync() {
  // _result has to be set before Close, because ShowAsync returns it as soon as the popup is gone.
  auto leaveForShop = [this](GoodsType lacking) {
    ShopPurchase::PointShopAt(lacking);
    _result = Result::MOVE_SHOP;
    Close();
  };
  // A copy, because the id is still needed below, after this place in _offers has been
  // overwritten.
  auto bought = _offers[static_cast<size_t>(_page)];
  auto rewards =
      co_await ShopPurchase::BuyAsync(_user, bought, ShopPurchase::Confirmation::Given, leaveForShop);
  if (!rewards) co_return;
  // Set before the steps that may still fail, so the caller hears of the purchase in any case.
  _result = Result::BUY;
  if (auto left = ShopUseCase().GetModel(bought->Product->ProductId))
    ShowTerms(*(_offers[static_cast<size_t>(_page)] = left));  // the shop may not be read again
  co_await ShopPurchase::ShowResultAsync(*rewards);
  if (!co_await Api::Shop::Popup::UseCase::ConnectAsync()) co_return;
  auto offers = ShopUseCase().GetAll(_menuType);
  // Each new offer has a popup of its own, which stays while there is more of it.
  if (_isNewGain)
    std::erase_if(offers, [&](auto& offer) {
      // Keeps just the product that was bought, and only until it is used up. Then the list is
      // empty and ShowOffersAsync closes the popup.
      return offer->Product->ProductId != bought->Product->ProductId || offer->IsBought(_user.get());
    });
  co_await ShowOffersAsync(std::move(offers));
}

}  // namespace Korvane
