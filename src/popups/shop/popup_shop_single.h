#pragma once

#include "popups/shop/shop_products.h"
#include "ui/kit/popup_kit.h"
#include "ui/utility/multiple_buy_view.h"

// They ask how many; who opens them buys.
namespace Korvane {

// Of a product that is paid in goods.
class PopupShopSingle final : public PopupBase {
  COMPONENT(PopupShopSingle, PopupBase)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Label>, _count),
           (Ptr<MultipleBuyView>, _multipleBuyView), (Ptr<Label>, _buyLimit), (Ptr<UIBuyButton>, _button),
           (Ptr<Label>, _timeLimit))
 public:
  // 0 for none.
  Task<int> ShowAsync(ShopModelPtr shopModel, std::shared_ptr<UserDataModel> userDataModel);

 private:
  void ShowPicker(const ShopProductPacket& product, int most);

  int _chosen = 1;
};

// Of an item that is paid in another.
class PopupShopMultyDetail final : public PopupBase {
  COMPONENT(PopupShopMultyDetail, PopupBase)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Label>, _desc),
           (Ptr<MultipleBuyView>, _multipleBuyView), (Ptr<Label>, _limit), (Ptr<UIBuyButton>, _buyButton))
 public:
  struct Order {
    int64_t TotalPrice = 0;
    int Count = 0;
  };

  // `needMoney` is the price of one, `currentBuyCount` how many of `limitBuyCount` are left. The order may
  // cost more than the player has.
  Task<Order> ShowAsync(DataItem dataItem, int64_t currentMoney, DataItem needMoneyItem, int needMoney,
                        int currentBuyCount, int limitBuyCount);

 private:
  Order _order;
};

}  // namespace Korvane
