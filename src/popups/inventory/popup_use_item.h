#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "popups/inventory/inventory_types.h"
#include "ui/kit/rewards.h"
#include "ui/utility/multiple_buy_view.h"

namespace Korvane {

// How many times the item can be used at once. Memory pieces count in full sets.
int MostUsesOf(const UserItemModel& item);

// Asks how many of an item to use. It sends nothing.
class PopupUseItem final : public PopupBase {
  COMPONENT(PopupUseItem, PopupBase)
  SETTINGS((Ptr<ItemIconView>, _itemIconView), (Ptr<ItemIconView>, _pieceIconView),
           (Ptr<Label>, _itemNameText), (Ptr<Label>, _itemDescText), (Ptr<Label>, _countText),
           (Ptr<MultipleBuyView>, _multipleBuyView), (Ptr<UIButton>, _confirmBtn),
           (Ptr<Button>, _rateInfoBtn))
 public:
  // 0 for none.
  Task<int> ShowAsync(HeldItem model, ConsumeItemApplyType itemType);

 private:
  void ShowItem(const HeldItem& item, ConsumeItemApplyType applyType);
  int _useCount = 0;
};

// One thing that a package can give.
class PopupPackageUseListViewItem final : public Component {
  COMPONENT(PopupPackageUseListViewItem, Component)
  SETTINGS((Ptr<RewardIconView>, _icon), (Ptr<Label>, _name), (Ptr<Object>, _select))
 public:
  Reward Data;

  void UpdateData(Reward data);
  // Of the hero, piece or item in its table. 0 for other rewards, which can't be chosen.
  int MasterId() const;
  IconViewBase* Icon() const { return _icon->Shown(); }
  void SetSelect(bool isSelect) { _select->SetActive(isSelect); }
};

class PopupPackageUseListView final : public Component {
  COMPONENT(PopupPackageUseListView, Component)
  SETTINGS((Ptr<PopupPackageUseListViewItem>, _itemPackagePanelTemplate))
 public:
  using Entry = Ptr<PopupPackageUseListViewItem>;

  // Throws for an item that is no package.
  void Initialize(const UserItemModel& itemModel);
  void SetList(const std::vector<Reward>& rateDatas);
  Stream<Entry> OnClickItem() const { return _subectClickItem; }

 private:
  Subject<Entry> _subectClickItem;
};

// Asks which of a package's contents to take, and how many times. It sends nothing.
class PopupUsePackage final : public PopupBase {
  COMPONENT(PopupUsePackage, PopupBase)
  SETTINGS((Ptr<ItemIconView>, _itemIconView), (Ptr<Label>, _countText), (Ptr<Label>, _itemNameText),
           (Ptr<UIButton>, _confirmBtn), (Ptr<MultipleBuyView>, _multipleBuyView),
           (Ptr<PopupPackageUseListView>, _view))
 public:
  struct Answer {
    int MasterId = 0;  // 0 for no choice
    RewardType Type{};
    int Count = 0;
  };
  Task<Answer> ShowAsync(HeldItem model);

 private:
  void Select(const PopupPackageUseListView::Entry& entry);

  PopupPackageUseListView::Entry _selected;
  Answer _answer;
};

}  // namespace Korvane
