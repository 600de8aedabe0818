/*
 * Fills the product sheets and waits for the player's decision. Most sheets add their own contents
 * and then hand over to OfferAsync, which shows the product and its price and wires the buy
 * button. The membership sheet uses only ShowProduct or fixed texts, and the equipment sheet takes
 * ready-made terms in place of a shop product. None of them buys: a true result is all the caller
 * gets.
 */
#include "popups/shop/popup_shop_details.h"

#include "data/equipment/data_equip.h"
#include "master/reward_masters.h"
#include "popups/inventory/equip_detail_info_view.h"
#include "userdata/equipment/user_equip_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupShopChargeDetail);
REGISTER_COMPONENT(ShopPackageDetailPopupListView);
REGISTER_COMPONENT(PopupShopPackageDetail);
REGISTER_COMPONENT(PopupShopMembershipDetail);
REGISTER_COMPONENT(PopupShopCharacterRevenant);
REGISTER_COMPONENT(PopupShopCharacterGrowthPackageItem);
REGISTER_COMPONENT(PopupShopCharacterGrowthPackage);
REGISTER_COMPONENT(PopupShopEquipDetail);

namespace {

// The items and the equipment in a product.
std::vector<RewardModel> ContentLinesOf(const ShopProductPacket& product) {
  std::vector<RewardModel> lines;
  for (auto& row : RewardMaster::Where<&RewardMaster::GroupKey>(product.RewardGroupId)) {
    // For equipment, Count carries the level, which the list later passes to DataEquip::Create.
    // Heroes get no line at all.
    if (row->RewardType == EnumName(RewardType::Equipment))
      lines.push_back({.Type = E_ItemType::Equip, .Id = row->AssetId, .Count = row->Level()});
    else if (row->RewardType != EnumName(RewardType::Revenant))
      lines.push_back({.Id = row->AssetId, .Count = row->Count()});
  }
  return lines;
}

}  // namespace

// Leaves the buy button alone, so that a sheet which only informs can use it too.
void PopupShopProductDetail::ShowProduct(const ShopProductPacket& product) {
  Ui::Picture(_icon, ShopProducts::PictureAt(product.ProductImage));
  Ui::Localized(_name, product.NameKey);
  Ui::Localized(_desc, product.DescKey);
  Ui::Text(_limit, ShopProducts::LimitText(product));
  ShopProducts::ShowDeadline(_period, product);
}

Task<bool> PopupShopProductDetail::OfferAsync(ShopModelPtr shopModel, std::shared_ptr<UserDataModel> user) {
  ShowProduct(*shopModel->Product);
  bool isSoldOut = shopModel->IsBought(user.get());
  Ui::Price(_buyButton, *shopModel->Product);
  _buyButton->SetSale(shopModel->Product->DiscountDesc);
  _buyButton->SetSoldOut(isSoldOut);
  // Without this wiring a sold out product can't give Confirmed, so the result is false however
  // the sheet closes.
  if (!isSoldOut) CloseOn(_buyButton, Confirmed);
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<bool> PopupShopChargeDetail::ShowAsync(ShopModelPtr shopBuyData) {
  return OfferAsync(std::move(shopBuyData), GetHeaderUserModel());
}

// ── Packages ──

void ShopPackageDetailPopupListView::Initialize(const std::vector<RewardModel>& rewardModels,
                                                bool allowClick) {
  Ui::FillCopies(_itemTextView, rewardModels, [&](ItemTextView& line, const RewardModel& reward, int index) {
    // The lines at index 1, 3 and so on are shaded.
    bool isShaded = index % 2 == 1;
    if (reward.Type != E_ItemType::Equip) {
      DataItem item(reward.Id, 1);
      line.Initialize(item.Name(), reward.Count, isShaded);
      // The item is copied into the handler, since the local is gone by the time of a tap.
      if (allowClick) OnTap(line._button, this, [item] { return Ui::ShowDetailAsync(item); });
    } else if (auto equip = DataEquip::Create(reward.Id, reward.Count)) {
      // The number shown here is the level, not an amount.
      line.Initialize(equip->Name(), reward.Count, isShaded);
      if (allowClick) OnTap(line._button, this, [equip] { return OpenPopupAsync<IPopupEquipDetail>(equip); });
    } else {
      // Equipment that can't be created hides its line. The line keeps its index, so the shading
      // of the others doesn't shift.
      Ui::Hide(line);
    }
  });
}

Task<bool> PopupShopPackageDetail::ShowAsync(ShopModelPtr shopBuyData) {
  // Reads the product before the model is moved away in the next line.
  items->Initialize(ContentLinesOf(*shopBuyData->Product), true);
  return OfferAsync(std::move(shopBuyData), GetHeaderUserModel());
}

// ── Memberships ──

Task<bool> PopupShopMembershipDetail::ShowAsync(Api::Model::Shop::ShopInfo shopinfo) {
  Ui::Picture(_icon, {"Atlas_Shop_Membership", "Icon_Shop_Packages_001"});
  Ui::Localized(_name, "SHOP_PACKAGES_NAME_2");
  Ui::ShowBlockOf(_period, false);
  auto left = TimeSpan::FromSeconds(shopinfo.RemainTime);
  bool isRunning = left > TimeSpan();
  Ui::Look(_typeSetting, isRunning ? E_ButtonType::Disable : E_ButtonType::Enable);
  // The cast drops the part of a day and one is added: 129600 seconds are 1.5 days and show as 2,
  // but exactly 86400 seconds show as 2 as well.
  if (isRunning)
    Ui::Localized(_subcribeDay, "UI_SHOP_TXT_SUBSCRIBE_BUY_D_DAY", {static_cast<int>(left.TotalDays()) + 1});
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<bool> PopupShopMembershipDetail::ShowAsync(ShopModelPtr shopBuyData) {
  ShowProduct(*shopBuyData->Product);
  // Nothing here is wired to Confirmed, so the comparison fails however the sheet closes.
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

// ── Heroes ──

Task<bool> PopupShopCharacterRevenant::ShowAsync(ShopModelPtr shopModel,
                                                 std::shared_ptr<UserDataModel> userDataModel) {
  Ui::Rewards(_item, RewardMasterExtension::ToRewardBases(shopModel->Product->RewardGroupId));
  return OfferAsync(std::move(shopModel), std::move(userDataModel));
}

void PopupShopCharacterGrowthPackageItem::Initialize(const RewardModel& reward) {
  // The 1 is only there to build the item; the amount on the row comes from the reward.
  DataItem item(reward.Id, 1);
  Ui::Picture(_icon, Icon::Of(item));
  Ui::Text(_name, item.Name());
  Ui::Text(_count, reward.Count);
  OnTap(_button, this, [item] { return Ui::ShowDetailAsync(item); });
}

Task<bool> PopupShopCharacterGrowthPackage::ShowAsync(ShopModelPtr shopModel,
                                                      std::shared_ptr<UserDataModel> userDataModel) {
  auto lines = ContentLinesOf(*shopModel->Product);
  // The rows build a DataItem from the id, which wouldn't fit the id of equipment.
  std::erase_if(lines, [](auto& line) { return line.Type == E_ItemType::Equip; });
  Ui::FillCopies(
      _packageItemBase, lines,
      [](PopupShopCharacterGrowthPackageItem& row, const RewardModel& line) { row.Initialize(line); });
  return OfferAsync(std::move(shopModel), std::move(userDataModel));
}

// ── Equipment ──

Task<bool> PopupShopEquipDetail::ShowAsync(Shared<UserEquipModel> equipModel, Terms terms) {
  // Both views are awaited before the popup is shown, so it opens complete.
  co_await _iconView->InitializeAsync(equipModel->DataEquip, true);
  ShowEquip(*equipModel);
  ShowTerms(terms);
  co_await _mainAbilityView->InitializeAsync(equipModel->DataEquip);
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

void PopupShopEquipDetail::ShowEquip(const UserEquipModel& equipModel) {
  auto& equip = *equipModel.DataEquip;
  Ui::Text(_name, equip.Name());
  Ui::Text(_desc, equip.Desc());
  Ui::Text(_subDesc, EquipGradeLine(equip));
  // Level 12 of 40 gives "12/40"; at the highest level a word stands in place of the first number.
  auto level =
      equipModel.IsMaxLevel() ? Localize::Get("UI_SHOP_POPUP_BUY_MAX") : std::to_string(equipModel.Level);
  Ui::Text(_level, fmt::format("{}/{}", level, equipModel.MaxLevel()));
  _statusView->Initialize(equip, false);
}

void PopupShopEquipDetail::ShowTerms(const Terms& terms) {
  bool isFree = terms.PayType == E_ShopPayType::Free;
  // Free equipment needs only to be available. Otherwise a price of -1 blocks the purchase, while
  // 0 allows it.
  bool canBuy = terms.IsAvailable && (isFree || terms.Price >= 0);
  _buyButton->Initialize(terms.IsAvailable, terms.PayType, terms.Price, terms.CurrencyType,
                         terms.DiscountRate, terms.DiscountPrice);
  _buyButton->SetButtonType(canBuy ? E_ButtonType::Enable : E_ButtonType::Disable);
  Ui::Show(_limitLevel, !terms.LimitLevel.empty());
  Ui::Text(_limitLevel, terms.LimitLevel);
  // Stricter than canBuy: at a price of 0 the button works but the limit stays hidden.
  Ui::Show(_limit, canBuy && !isFree && terms.Price > 0);
  Ui::Text(_limit, terms.LimitCount);
  Ui::Look(_typeSetting, canBuy);
  // Wired only where it can be bought, so the result is false in all other cases.
  if (canBuy) CloseOn(_buyButton, Confirmed);
}

}  // namespace Korvane
