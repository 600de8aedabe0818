/*
 * Fills the entries of the shop's lists, whatever their layout. Initialize stores the package and
 * the user and then calls the virtual Fill, where a layout picks the product to show and adds what
 * is its own. ShowProduct makes that product the current one, which Product, the price button and
 * a later purchase all refer to. A layout must therefore call it before it reads Product.
 */
#include "scenes/shop/sc_shop_list_view_sub_item.h"

#include "data/enums/conversions.h"
#include "data/equipment/data_membership.h"
#include "master/reward_masters.h"
#include "userdata/shop/product_steps.h"

namespace Korvane {

REGISTER_COMPONENT(ScShopListViewItemSmallItem);
REGISTER_COMPONENT(ScShopListViewItemMediumItem);
REGISTER_COMPONENT(ScShopListViewItemLargeItem);
REGISTER_COMPONENT(ScShopListViewItemGoodsItem);
REGISTER_COMPONENT(ScShopListViewItemMembershipItem);
REGISTER_COMPONENT(ScShopListViewItemStepItem);

void ScShopListViewSubItem::Initialize(ShopModels package, std::shared_ptr<UserDataModel> userDataModel) {
  _package = std::move(package);
  _user = std::move(userDataModel);
  Fill();
}

void ScShopListViewSubItem::ShowProduct(ShopModelPtr shopModel) {
  // First of all, since Product reads it.
  _shopModel = std::move(shopModel);
  auto& product = Product();
  Ui::Picture(_icon, ShopProducts::PictureAt(product.ProductImage));
  Ui::Localized(_name, product.NameKey);
  if (_desc) Ui::Localized(_desc, product.DescKey);
  auto limit = ShopProducts::LimitText(product);
  Ui::ShowBlockOf(_limit, !limit.empty());
  Ui::Text(_limit, limit);
  ShopProducts::ShowDeadline(_timeLimit, product);
  // Count and bonus come from the first reward of the group; a product without rewards shows a
  // count of 0.
  auto first = RewardMaster::First<&RewardMaster::GroupKey>(product.RewardGroupId);
  Ui::Text(_count, "×" + ToKMB(first ? first->Count() : 0, true, E_NUMBER_SUFFIX_TYPE::None));
  ShopProducts::ShowBonus(*_button, product, first ? first->Bonus() : 0);
  Ui::Rewards(_rewards, RewardMasterExtension::ToRewardBases(product.RewardGroupId));
  SetButton();
}

void ScShopListViewSubItem::SetButton() {
  auto& product = Product();
  Ui::Price(_button, product);
  _button->SetSale(product.DiscountDesc);
  _button->SetSoldOut(_shopModel->IsBought(_user.get()));
  // A free gift in a chain gets its dot once the step before it is bought. The user is
  // dereferenced here, so it must not be null.
  _button->SetRedDot(product.IsFreeGift() && IsStepBeforeBought(product, *_user));
}

void ScShopListViewItemGoodsItem::Fill() {
  ShowProduct(_package.front());
  auto rows = RewardMaster::Where<&RewardMaster::GroupKey>(Product().RewardGroupId);
  // Replaces the bonus that ShowProduct has set. Rewards of 1000 and 50 show a count of 1000 and a
  // bonus of 50; with a single reward the first one's own bonus stays.
  if (rows.size() > 1) ShopProducts::ShowBonus(*_button, Product(), rows.back()->Count());
}

// ── Memberships ──

void ScShopListViewItemMembershipItem::Fill() {
  // The entry sells the product that costs something; the others of the package just add their
  // rewards. If none has a price, the first is shown.
  auto paid =
      std::ranges::find_if(_package, [](auto& one) { return one->Product->PaymentType != GoodsType::None; });
  ShowProduct(paid == _package.end() ? _package.front() : *paid);
  Ui::Look(_bgType, Product().BannerBgType);
  ShowState();
  ShowContents();
}

void ScShopListViewItemMembershipItem::ShowState() {
  auto& memberships = _user->Memberships;
  // A membership is held if the user has one with the shown product's id.
  auto held = std::ranges::find(memberships, Product().ProductId, [](auto& one) { return one->ProductId; });
  bool isHeld = held != memberships.end();
  Ui::Text(_remainTime, isHeld ? Localize::Get("UI_SHOP_TXT_0046", {(*held)->RemainStep})
                               : Localize::Get("UI_SHOP_TXT_0047"));
  Ui::Localized(_rewarded, isHeld ? "UI_SHOP_TXT_0049" : "UI_SHOP_TXT_0047");
}

void ScShopListViewItemMembershipItem::ShowContents() {
  constexpr int unmarked = 0, atOnce = 1, daily = 2;
  // The shown product's rewards go first, so an index tells where a reward is from. With 2 of its
  // own and 1 from another product, 0 and 1 are marked as at once and 2 as daily.
  auto rewards = RewardMasterExtension::ToRewardBases(Product().RewardGroupId);
  int ownCount = static_cast<int>(rewards.size());
  for (auto& other : _package)
    if (other != Shown())
      std::ranges::copy(RewardMasterExtension::ToRewardBases(other->Product->RewardGroupId),
                        std::back_inserter(rewards));
  // Fills the same icons again that ShowProduct filled with the product's own rewards alone.
  Ui::FillSlots(_rewards, rewards, [&](RewardIconView& icon, const Reward& reward, int index) {
    icon.Initialize(reward);
    int marking = index < ownCount ? atOnce : daily;
    Ui::Look(icon.Get<UITypeSetting>(), reward->Type == RewardType::Revenant ? unmarked : marking);
  });
}

// ── Steps ──

void ScShopListViewItemStepItem::Fill() {
  // The order of the ids is taken as the order of the steps.
  std::ranges::sort(_package, {}, [](auto& step) { return step->Product->ProductId; });
  auto open = std::ranges::find_if(_package, [](auto& step) { return !step->IsBought(nullptr); });
  // Opens at the first step not yet bought: with two of four bought, at index 2. When all are
  // bought the search ends past the last step, and the minimum brings it back to index 3.
  SetInfo(static_cast<int>(std::min(open, _package.end() - 1) - _package.begin()));
  OnTap(_left, this, [this] { SetInfo(_index - 1); });
  OnTap(_right, this, [this] { SetInfo(_index + 1); });
}

void ScShopListViewItemStepItem::SetInfo(int index) {
  int count = static_cast<int>(_package.size());
  // With 3 steps, -1 becomes 2 and 3 becomes 0. Adding the count first matters, as the remainder
  // of a negative number is not positive in C++.
  _index = (index + count) % count;
  ShowProduct(_package[static_cast<size_t>(_index)]);
  Ui::Look(_bg, Product().BannerBgType);
  Ui::Localized(_step, "UI_SHOP_TXT_0037", {Product().Sequence});
  Ui::FillSlots(_dots, _package, [this](UITypeSetting& dot, auto&, int step) { dot.Active(step == _index); });
}

}  // namespace Korvane
