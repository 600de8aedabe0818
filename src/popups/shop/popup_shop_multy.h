#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "ui/buttons/ui_button.h"
#include "ui/utility/multiple_buy_view.h"
#include "userdata/shop/shop_model.h"

namespace Korvane {

class RewardIconView;

// Asks before a product of the shop is bought; for small ones also how many.
class PopupShopMulty final : public PopupBase {
  COMPONENT(PopupShopMulty, PopupBase)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name),
           // The parents of these three are hidden where they have nothing to say.
           (Ptr<Label>, _sale), (Ptr<Label>, _buyLimit), (Ptr<Label>, _timeLimit), (Ptr<Label>, _buyLimitDay),
           (Ptr<RewardIconView>, _rewardBase),  // copied for each of the contents
           (Ptr<UIBuyButton>, _button), (Ptr<Object>, _membershipNoti),
           (Ptr<Object>, _objRule),             // the terms of a purchase for money
           (Ptr<UITypeSetting>, _multipleBuy),  // with the picker, and without
           (Ptr<MultipleBuyView>, _multipleBuyView))
 public:
  // How many the player wants; 0 for none.
  Task<int> ShowAsync(Shared<ShopModel> shopModel, std::shared_ptr<UserDataModel> userDataModel);

 private:
  const ShopProductPacket& Product() const { return *_shopModel->Product; }
  int MostThatCanBeBought() const;

  void ShowProduct();
  void ShowContents();
  void AddContents(int rewardGroup, int marking);
  void ShowLimit();
  void ShowPicker();
  void ShowPrice();
  void Buy();

  Shared<ShopModel> _shopModel;
  std::shared_ptr<UserDataModel> _user;
  int _count = 1;
};

}  // namespace Korvane
