#pragma once

#include "data/enums/server_enums.h"
#include "ui/buttons/ui_btn_utility.h"

namespace Korvane {

// A button's clicks, with a sound. Never says anything where there is no button.
Stream<Unit> ClicksOf(const Ptr<Button>& button);

// The button that screens hold. Some of its parts have a second name here.
class UIButton : public UIBtnUtility {
  COMPONENT(UIButton, UIBtnUtility)
 public:
  Stream<Unit> OnClickEvent() const { return ClicksOf(Button()); }

  // Of any thing: SetIcon(Icon::Of(item)), SetIcon(Icon::PieceOf(*hero.Master)).
  void SetIcon(Icon icon) { SetItemIcon(std::move(icon)); }
  void SetIcon(std::string atlas, std::string sprite) { SetItemIcon({std::move(atlas), std::move(sprite)}); }
  void SetIconPosition(glm::vec2 offset) { SetItemIconPosition(offset); }
  using UIBtnUtility::SetLimit;
  using UIBtnUtility::SetTimeLimit;
  void SetLimit(std::string limit) { SetLimit("", std::move(limit)); }
  void SetTimeLimit(std::string limit) { SetTimeLimit("", std::move(limit)); }
  void SetTimeLimit(DateTime limit) { SetTimeLimit("", limit); }
  void SetComplete(bool isComplete) { SetSoldOut(isComplete); }
  void SetComplete(int index) { SetSoldOut(index); }
};

// A button with prices.
class UIBuyButton : public UIButton {
  COMPONENT(UIBuyButton, UIButton)
 public:
  using ItemPtr = Shared<DataItem>;

  // The price of a product of the shop.
  void Initialize(bool isAvailable, E_ShopPayType payType, int price, const std::string& currencyCode,
                  int discountRate, int discountPrice);

  // What it costs, in items. The first price hides the others. Without an item it is free.
  void Initialize(const ItemPtr& itemData) { Initialize(0, itemData); }
  void Initialize(int index, const ItemPtr& itemData);
  // The same by what item it is, which they return; null where the tables lack it.
  ItemPtr Initialize(int index, const Row<ItemMaster>& itemMaster, int price);
  ItemPtr Initialize(const Row<ItemMaster>& itemMaster, int price) {
    return Initialize(0, itemMaster, price);
  }
  ItemPtr Initialize(int index, E_ItemType itemType, int price);
  ItemPtr Initialize(E_ItemType itemType, int price) { return Initialize(0, itemType, price); }
  ItemPtr Initialize(int index, GoodsType type, int price);
  ItemPtr Initialize(GoodsType type, int price) { return Initialize(0, type, price); }
  ItemPtr Initialize(int index, int itemId, int price);
  ItemPtr Initialize(int itemId, int price) { return Initialize(0, itemId, price); }

  // Only the number.
  void SetCurrency(const ItemPtr& itemData) { SetCurrency(0, itemData); }
  void SetCurrency(int index, const ItemPtr& itemData);

  using UIButton::SetCurrent;
  using UIButton::SetLack;
  using UIButton::SetNeed;
  using UIButton::SetSale;
  void SetNeed(int value, const std::string& currency) { SetNeed(0, value, currency); }
  void SetCurrent(int64_t value) { SetCurrent(0, value); }
  void SetLack(bool isLack) { SetLack(0, isLack); }

  // What is needed beside what is held.
  void SetMoney(int index, E_ItemType itemType, int needMoney, int64_t currentMoney);
  void SetMoney(E_ItemType itemType, int needMoney, int64_t currentMoney) {
    SetMoney(0, itemType, needMoney, currentMoney);
  }
  void SetMoney(int index, const DataItem& needItem, int64_t currentMoney);
  void SetMoney(const DataItem& needItem, int64_t currentMoney) { SetMoney(0, needItem, currentMoney); }

  // A lowered price with its badge.
  void SetSale(int index, E_ItemType itemType, int salePrice, int discountPer);
  void SetSale(int itemId, int salePrice, int discountPer);
};

// The button of a hero's product, which shows what its template holds.
class UICharacterBuyButton : public UIBuyButton {
  COMPONENT(UICharacterBuyButton, UIBuyButton)
};

}  // namespace Korvane
