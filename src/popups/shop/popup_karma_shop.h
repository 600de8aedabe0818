#pragma once

#include "ui/kit/popup_kit.h"
#include "userdata/shop/shop_model.h"

namespace Korvane {

struct KarmaShopConfig;

class PopupKarmaShopItem final : public Component {
  COMPONENT(PopupKarmaShopItem, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Label>, _limit), (Ptr<UIBuyButton>, _button))
 public:
  void Initialize(const KarmaModel& karmaModel, int64_t currentKarma);
};

// Goods for karma. They change by themselves after a time, and a few times more for moonstones.
class PopupKarmaShop final : public PopupBase {
  COMPONENT(PopupKarmaShop, PopupBase)
  SETTINGS((Ptr<Label>, _remainTime), (Ptr<Label>, _reset), (Ptr<Label>, _currentKarma),
           (Ptr<UIBuyButton>, _resetButton), (Ptr<PopupKarmaShopItem>, _itemBase))
 public:
  using Goods = std::vector<Shared<KarmaModel>>;

  // Gives how many paid changes are left.
  Task<int> ShowAsync(Goods karmaModels, int remainRefreshCount, DateTime nextChange,
                      std::shared_ptr<UserDataModel> userDataModel);
  // In moonstones, of the next paid change.
  static int RefreshPrice(const KarmaShopConfig& config, int remainRefreshCount);

 private:
  void ShowGoods();
  void ShowRefresh(int remainRefreshCount, DateTime nextChange);
  Task<> RefreshAsync();
  Task<> BuyAsync(Shared<KarmaModel> product);

  Goods _goods;
  std::shared_ptr<UserDataModel> _user;
  int _refreshesLeft = 0;
  int _refreshPrice = 0;
};

}  // namespace Korvane
