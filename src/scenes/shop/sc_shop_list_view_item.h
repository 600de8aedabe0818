#pragma once

#include "engine/ui/scroll_view.h"
#include "scenes/shop/sc_shop_list_view_sub_item.h"

namespace Korvane {

// The products of one sub-tab below its banner. There is one for each layout, with that layout's entry; its
// object's name holds the BannerType that it is for.
class ScShopListViewItem final : public Component {
  COMPONENT(ScShopListViewItem, Component)
  SETTINGS((Ptr<Image>, _bg), (Ptr<Label>, _title), (Ptr<Label>, _desc), (Ptr<Object>, _periodRoot),
           (Ptr<Label>, _period), (Ptr<Label>, _periodTime), (Ptr<UIButton>, _info),
           (Ptr<ScrollView>, _scroll), (Ptr<ScShopListViewSubItem>, _item),
           (bool, _isByPackage))  // an entry stands for a package, not for a product
 public:
  // The product whose price was tapped.
  Subject<ShopModelPtr> OnClick;

  // From the top of the list.
  void Initialize(const ShopModels& shopModels, std::shared_ptr<UserDataModel> userDataModel);
  // The same tab after a change; the list stays scrolled as it is.
  void UpdateData(const ShopModels& shopModels, std::shared_ptr<UserDataModel> userDataModel);
  // Scrolls to the product that ShopSceneClickProductId names, if any.
  void UpdateView();

 private:
  void InitializeHeaderInfo(const ShopModel& shopModel);
  std::vector<ShopModels> ProductsByEntry(const ShopModels& shopModels) const;

  std::vector<Ptr<ScShopListViewSubItem>> _items;
};

}  // namespace Korvane
