/*
 * Turns a price, given as a pay type, an item, a row or an id, into the icon and number of a buy
 * button. The overloads of Initialize look up the item's row, wrap it with the price and end in
 * the one that takes an item, which sets the icon and then the need. Those that look up a row
 * return the item, or null if there was none.
 */
#include "ui/buttons/ui_button.h"

#include "common/sound/sound_extension.h"
#include "engine/core/text.h"
#include "master/config_masters.h"

namespace Korvane {

REGISTER_COMPONENT(UIButton);
REGISTER_COMPONENT(UIBuyButton);
REGISTER_COMPONENT(UICharacterBuyButton);

Stream<Unit> ClicksOf(const Ptr<Button>& button) {
  // Without a button this is a default stream, so callers need not test for one.
  return button ? ButtonClickEventHelper::OnClickEvent(*button, E_Se::Touch) : Stream<Unit>();
}

void UIBuyButton::Initialize(bool isAvailable, E_ShopPayType payType, int price,
                             const std::string& currencyCode, int discountRate, int discountPrice) {
  if (discountPrice > 0 || discountRate > 0) SetSale(std::to_string(discountRate));
  // A price of 0 and the free pay type are treated alike. A negative price of another type fits
  // neither branch, so only the button type and a sale are set.
  bool isFree = price == 0 || payType == E_ShopPayType::Free;
  if (isFree) {
    ShowCurrencyIcon(0, false);
    SetNeed(0, 0, "");
  } else if (price > 0) {
    // A pay type that names an item gets that item's icon and detail tap. Otherwise the code
    // builds a config key: "usd" gives "MonetaryUSD".
    if (auto currency = ItemMaster::OfType(EnumName(payType)))
      SetCurrencyIcon(0, DataItem(currency, 1));
    else
      SetCurrencyIcon(0, Icon::Item(GlobalConfigMaster::GetString("Monetary" + ToUpper(currencyCode), "")));
    SetNeed(0, price, "");
  }
  SetButtonType(isAvailable);
}

void UIBuyButton::Initialize(int index, const ItemPtr& itemData) {
  if (itemData) {
    // Index 0 hides all prices first, so several of them must be set from 0 upward.
    if (index == 0) InitializeCurrency();
    SetCurrencyIcon(index, *itemData);
  }
  SetCurrency(index, itemData);
}

void UIBuyButton::SetCurrency(int index, const ItemPtr& itemData) {
  // A missing item counts as 0, which shows as free. The lower bound keeps a count of -1 from
  // choosing the look for no price.
  SetNeed(index, itemData ? std::max(0, itemData->Count) : 0, "");
}

UIBuyButton::ItemPtr UIBuyButton::Initialize(int index, const Row<ItemMaster>& itemMaster, int price) {
  auto item = itemMaster ? std::make_shared<DataItem>(itemMaster, price) : nullptr;
  Initialize(index, item);
  // The call above has already shown a need of 0 for the missing item; this puts the real price in
  // its place.
  if (!item && price > 0) {  // in a currency of a later version
    ShowCurrencyIcon(index, false);
    SetNeed(index, price, "");
  }
  return item;
}

UIBuyButton::ItemPtr UIBuyButton::Initialize(int index, E_ItemType itemType, int price) {
  return Initialize(index, ItemMaster::OfType(EnumName(itemType)), price);
}

UIBuyButton::ItemPtr UIBuyButton::Initialize(int index, GoodsType type, int price) {
  return Initialize(index, ItemMaster::OfType(EnumName(type)), price);
}

UIBuyButton::ItemPtr UIBuyButton::Initialize(int index, int itemId, int price) {
  return Initialize(index, ItemMaster::Get(itemId), price);
}

void UIBuyButton::SetMoney(int index, E_ItemType itemType, int needMoney, int64_t currentMoney) {
  // A type without a row leaves the price untouched.
  if (auto row = ItemMaster::OfType(EnumName(itemType)))
    SetMoney(index, DataItem(row, needMoney), currentMoney);
}

void UIBuyButton::SetMoney(int index, const DataItem& needItem, int64_t currentMoney) {
  SetCurrencyIcon(index, needItem);
  SetNeed(index, needItem.Count, "");
  SetCurrent(index, currentMoney);
}

void UIBuyButton::SetSale(int index, E_ItemType itemType, int salePrice, int discountPer) {
  // With index 0 this also hides the other prices, so they have to be set afterwards.
  Initialize(index, itemType, salePrice);
  SetSale(std::to_string(discountPer));
}

void UIBuyButton::SetSale(int itemId, int salePrice, int discountPer) {
  Initialize(0, itemId, salePrice);
  SetSale(std::to_string(discountPer));
}

}  // namespace Korvane
