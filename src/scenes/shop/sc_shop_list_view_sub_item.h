#pragma once

#include "popups/shop/shop_products.h"
#include "ui/kit/popup_kit.h"

// The entries of the shop's lists, a class for each layout.
namespace Korvane {

// One product, or one of the products of a package.
class ScShopListViewSubItem : public Component {
  COMPONENT_BASE(ScShopListViewSubItem, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<UIBuyButton>, _button), (Ptr<Label>, _name), (Ptr<Label>, _desc),
           (Ptr<Label>, _limit), (Ptr<Label>, _timeLimit),  // hidden with their parents where there is none
           (Ptr<Label>, _count), (std::vector<Ptr<RewardIconView>>, _rewards))  // as many as it shows at most
 public:
  // `package` holds at least one product.
  void Initialize(ShopModels package, std::shared_ptr<UserDataModel> userDataModel);
  // The one that its button buys.
  const ShopModelPtr& Shown() const { return _shopModel; }
  bool HasShopModel(int productId) const { return _shopModel && _shopModel->Product->ProductId == productId; }

 protected:
  virtual void Fill() { ShowProduct(_package.front()); }
  void ShowProduct(ShopModelPtr shopModel);
  const ShopProductPacket& Product() const { return *_shopModel->Product; }

  ShopModels _package;
  std::shared_ptr<UserDataModel> _user;

 private:
  void SetButton();

  ShopModelPtr _shopModel;
};

// An amount of one thing.
class ScShopListViewItemSmallItem final : public ScShopListViewSubItem {
  COMPONENT(ScShopListViewItemSmallItem, ScShopListViewSubItem)
};

// A few rewards.
class ScShopListViewItemMediumItem final : public ScShopListViewSubItem {
  COMPONENT(ScShopListViewItemMediumItem, ScShopListViewSubItem)
};

// A few rewards, with a description and a deadline.
class ScShopListViewItemLargeItem final : public ScShopListViewSubItem {
  COMPONENT(ScShopListViewItemLargeItem, ScShopListViewSubItem)
};

// An amount of a currency, whose last reward is its bonus.
class ScShopListViewItemGoodsItem final : public ScShopListViewSubItem {
  COMPONENT(ScShopListViewItemGoodsItem, ScShopListViewSubItem)
 protected:
  void Fill() override;
};

// The paid product of a membership, with what comes at once and what comes daily.
class ScShopListViewItemMembershipItem final : public ScShopListViewSubItem {
  COMPONENT(ScShopListViewItemMembershipItem, ScShopListViewSubItem)
  SETTINGS((Ptr<UITypeSetting>, _bgType), (Ptr<Label>, _remainTime), (Ptr<Label>, _rewarded))
 protected:
  void Fill() override;

 private:
  void ShowState();
  void ShowContents();
};

// A chain of products that are sold one after the other, shown a step at a time.
class ScShopListViewItemStepItem final : public ScShopListViewSubItem {
  COMPONENT(ScShopListViewItemStepItem, ScShopListViewSubItem)
  SETTINGS((Ptr<UITypeSetting>, _bg), (Ptr<Label>, _step), (Ptr<UIButton>, _left), (Ptr<UIButton>, _right),
           (std::vector<Ptr<UITypeSetting>>, _dots))  // of each: the shown step, and another
 protected:
  void Fill() override;

 private:
  // Beyond either end it goes on at the other.
  void SetInfo(int index);

  int _index = 0;
};

}  // namespace Korvane
