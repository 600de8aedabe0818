#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "ui/icons/equip_icon_view.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// One of the things that an item can give.
struct ItemRateData {
  Shared<DataEquip> Equip;  // or else
  std::optional<DataItem> Item;
  int Count = 0;
  int Rate = 0;  // per mille

  // In the order of the table, without those that the tables lack.
  static std::vector<ItemRateData> Of(int itemId);
};

// Shows the button for an item with random contents whose chances can be told, and lets it lead to them: to
// the publisher's page where there is one, otherwise to PopupItemRate.
void OfferChances(const Ptr<Button>& button, int itemId);

class PopupItemRateListViewItem final : public Component {
  COMPONENT(PopupItemRateListViewItem, Component)
  SETTINGS((Ptr<ItemIconView>, _itemIconView), (Ptr<EquipIconView>, _equipIconView),
           (Ptr<Label>, _itemNameText), (Ptr<Label>, _itemRateText))
 public:
  void UpdateData(const ItemRateData& data);
};

class PopupItemRateListView final : public Component {
  COMPONENT(PopupItemRateListView, Component)
  SETTINGS((Ptr<PopupItemRateListViewItem>, _itemRatePanelTemplate))
 public:
  void SetList(const std::vector<ItemRateData>& rateDatas);
};

// What an item with random contents can give, and with which chances.
class PopupItemRate final : public PopupBase {
  COMPONENT(PopupItemRate, PopupBase)
  SETTINGS((Ptr<PopupItemRateListView>, _view), (Ptr<Button>, _confirmBtn))
 public:
  Task<> ShowAsync(int itemId);
};

}  // namespace Korvane
