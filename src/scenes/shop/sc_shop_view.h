#pragma once

#include "scenes/shop/sc_shop_list_view_item.h"

namespace Korvane {

// The menus of the shop, the sub-tabs of the chosen menu, and the products of the chosen sub-tab.
class ScShopView final : public Component {
  COMPONENT(ScShopView, Component)
  SETTINGS((std::vector<ShopMenuType>, _menuTypes),  // in the order of their tabs
           (Ptr<ToggleController>, _toggleController), (Ptr<ToggleController>, _subToggleController),
           (std::vector<Ptr<ScShopListViewItem>>, _listViews))
 public:
  Subject<ShopModelPtr> OnClickShop;
  // The menu that is shown now.
  Subject<int> OnClickTab;

  void Initialize(ShopModels shopModels, std::shared_ptr<UserDataModel> userDataModel);
  // After a purchase; the player stays where he is.
  void UpdateData(ShopModels shopModels);
  void UpdateView();
  // Opens the menu and sub-tab that the game's state asks for, and forgets the wish.
  void Shortcut();

 private:
  void SetMenu(int menu, int subTab);
  void MakeSubTabs();
  void ShowSubTab(int subTab);
  void ShowRedDots();

  ShopModels _shopModels;
  std::shared_ptr<UserDataModel> _user;
  int _currentMenuIndex = 0;
  std::vector<ShopModels> _subTabs;  // of that menu, each with its products in order
  Ptr<ScShopListViewItem> _currentListView;
};

}  // namespace Korvane
