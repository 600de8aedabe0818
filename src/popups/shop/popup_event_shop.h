#pragma once

#include "common/navigation/game_popups.h"
#include "popups/shop/shop_products.h"
#include "ui/figures/character_spine_view.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// The offers of one pop-up menu, a page for each.
class PopupEventShop final : public PopupBase, public IPopupEventShop {
  COMPONENT(PopupEventShop, PopupBase)
  SETTINGS((Ptr<UITypeSetting>, _multyProductSetting),  // several offers, and one
           (Ptr<Label>, _pageCount), (Ptr<UIButton>, _left), (Ptr<UIButton>, _right),
           (Ptr<UITypeSetting>, _productTypeSetting),  // a picture, a hero's figure, two pictures
           (Ptr<Image>, _itemImage), (Ptr<Image>, _itemSD), (Ptr<Object>, _portraitRoot), (Ptr<Label>, _name),
           (Ptr<Label>, _desc), (Ptr<Label>, _limit), (Ptr<Label>, _timeLimit),
           (Ptr<RewardIconView>, _rewardBase), (Ptr<UIBuyButton>, _buyButton),
           (Ptr<Object>, _objRule))  // the terms of a purchase for money
 public:
  Task<Result> ShowAsync(ShopMenuType menuType, std::shared_ptr<UserDataModel> userDataModel,
                         ShopModels shopModels, bool isNewGain) override;

 private:
  Task<> ShowOffersAsync(ShopModels offers);
  Task<> ShowPageAsync(int page);
  Task<> ShowPictureAsync(std::shared_ptr<ShopProductPacket> product);
  void ShowTerms(const ShopModel& offer);
  Task<> BuyAsync();

  ShopMenuType _menuType{};
  std::shared_ptr<UserDataModel> _user;
  bool _isNewGain = false;
  ShopModels _offers;
  int _page = 0;  // counted from 0
  Result _result = Result::CLOSE;
  std::map<int, Ptr<UICharacterSpineView>> _portraits;  // by product
};

}  // namespace Korvane
