/*
 * Offers one product, some kinds with a picker for the number, and gives back how many the player
 * wants, or 0. The picker writes _count, ShowPrice multiplies it by the price and ShowAsync
 * returns it after a confirmed close. Buy only checks whether the product may be bought; the
 * purchase itself is left to the caller.
 */
#include "popups/shop/popup_shop_multy.h"

#include "data/rewards/reward_extension.h"
#include "engine/core/text.h"
#include "engine/templates/template.h"
#include "master/config_masters.h"
#include "popups/shop/shop_products.h"
#include "ui/kit/popup_kit.h"
#include "userdata/shop/product_steps.h"

namespace Korvane {

REGISTER_COMPONENT(PopupShopMulty);

Task<int> PopupShopMulty::ShowAsync(Shared<ShopModel> shopModel,
                                    std::shared_ptr<UserDataModel> userDataModel) {
  // Both members must be set before the Show methods, which read them.
  _shopModel = std::move(shopModel);
  _user = std::move(userDataModel);
  ShowProduct();
  ShowContents();
  ShowLimit();
  ShopProducts::ShowDeadline(_timeLimit, Product());
  ShowPicker();
  ShowPrice();
  OnTap(_button, this, &PopupShopMulty::Buy);
  co_return co_await ShowAndWaitAsync() == Confirmed ? _count : 0;
}

void PopupShopMulty::ShowProduct() {
  auto& product = Product();
  Ui::Picture(_icon, ShopProducts::PictureAt(product.ProductImage));
  Ui::Localized(_name, product.NameKey);
  Ui::Text(_sale, product.DiscountDesc);
  // A discount of "0" is hidden like an empty one.
  Ui::ShowBlockOf(_sale, !product.DiscountDesc.empty() && product.DiscountDesc != "0");
  Ui::Show(_membershipNoti, product.BannerType == "Membership");
  Ui::Show(_objRule, product.PaymentType == GoodsType::IAP);
}

// A membership also shows what the other products of its package give.
void PopupShopMulty::ShowContents() {
  constexpr int unmarked = 0, ownContents = 1, packageContents = 2;
  auto& product = Product();
  bool isMembership = product.BannerType == "Membership";
  // Only the template is hidden; AddContents copies it and switches each copy on.
  Ui::Show(_rewardBase, false);
  AddContents(product.RewardGroupId, isMembership ? ownContents : unmarked);
  if (!isMembership || product.PackageId <= 0) return;
  // The product itself is skipped, as its contents were added above.
  for (auto& other : ShopUseCase().GetAll())
    if (other->Product->PackageId == product.PackageId && other->Product->ProductId != product.ProductId)
      AddContents(other->Product->RewardGroupId, packageContents);
}

void PopupShopMulty::AddContents(int rewardGroup, int marking) {
  for (auto& reward : RewardMasterExtension::ToRewardBases(rewardGroup)) {
    auto& icon = Instantiate(*_rewardBase, _rewardBase->Host().Parent());
    icon.Host().SetActive(true);
    icon.Initialize(reward);
    // A hero keeps look 0 even among marked contents.
    Ui::Look(icon.Get<UITypeSetting>(), reward->Type == RewardType::Revenant ? 0 : marking);
  }
}

void PopupShopMulty::ShowLimit() {
  auto& product = Product();
  // A MaxBuyCount of 0 means no limit, here and in MostThatCanBeBought.
  Ui::ShowBlockOf(_buyLimit, product.MaxBuyCount != 0);
  auto caption = Localize::Get("UI_SHOP_TXT_POPUP_COUNT_DESC");
  if (ShopProducts::IsLimitedByPeriod(product))
    caption += " " + Localize::Get("UI_SHOP_TXT_" + ToUpper(EnumName(product.PurchaseLimitType)));
  Ui::Text(_buyLimitDay, caption);
  Ui::Localized(_buyLimit, "UI_SHOP_TXT_0041", {ShopProducts::PurchasesLeft(product), product.MaxBuyCount});
}

int PopupShopMulty::MostThatCanBeBought() const {
  auto& product = Product();
  // With 1000 held and a price of 300 this gives 3; two purchases left would bring it down to 2. A
  // price of 0 gives 0 and avoids the division.
  int64_t most =
      product.PriceToPay() > 0 ? _user->GetCurrencyAmount(product.PaymentType) / product.PriceToPay() : 0;
  // A missing setting counts as 0, which ShowPicker then raises to 1. The cap also brings the
  // number into the range of int before the cast.
  most = std::min<int64_t>(most, GlobalConfigMaster::GetInt("ShopLimitedBuyCount", 0));
  if (product.MaxBuyCount != 0) most = std::min<int64_t>(most, ShopProducts::PurchasesLeft(product));
  return static_cast<int>(most);
}

// Who can't pay for one is offered one all the same: the purchase then leads him to more of what it costs.
void PopupShopMulty::ShowPicker() {
  bool hasPicker = Product().BannerType == "Small";
  Ui::Look(_multipleBuy, hasPicker ? 0 : 1);
  // Without a picker _count keeps the value it has.
  if (!hasPicker) return;
  _multipleBuyView->Initialize(std::max(1, MostThatCanBeBought()), Localize::Get("UI_COMMON_TXT_USE_COUNT"),
                               false, _count);
  auto choose = [this](int count) {
    _count = count;
    ShowPrice();
  };
  // Tied to this popup, because the handler uses its members.
  _multipleBuyView->OnChange().Subscribe(choose).AddTo(*this);
}

void PopupShopMulty::ShowPrice() {
  auto& product = Product();
  // A count of 3 at 200 each asks for 600.
  int price = _count * product.PriceToPay();
  // Money isn't a balance of the user, so there is no lack to check; the sign comes from the
  // setting for the product's currency.
  if (product.PaymentType == GoodsType::IAP) {
    _button->ShowCurrencyIcon(0, false);
    _button->SetNeed(price, GlobalConfigMaster::GetString("ProductPrice" + product.Currency, ""));
  } else {
    _button->Initialize(product.PaymentType, price);
    _button->SetLack(!_user->HasPriceAmount(product.PaymentType, price));
  }
  // Has to follow the branches above, which write the price it replaces.
  if (_count == 0) _button->SetNeedText(0, "0");  // none isn't free
  _button->SetButtonType(_shopModel->IsBought(_user.get()) ? E_ButtonType::Disable : E_ButtonType::Enable);
}

void PopupShopMulty::Buy() {
  if (_shopModel->IsBought(_user.get())) return;
  // If the check on the product's steps fails, a toast appears and the popup stays open with its
  // count.
  if (IsStepBeforeBought(Product(), *_user))
    Close(Confirmed);
  else
    Ui::Toast("UI_SHOP_TXT_0072");
}

}  // namespace Korvane
