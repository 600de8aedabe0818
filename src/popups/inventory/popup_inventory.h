#pragma once

#include <array>

#include "framework/presentation/popup/popup_base.h"
#include "framework/presentation/widgets/toggle_controller.h"
#include "popups/inventory/inventory_listing.h"
#include "popups/inventory/popup_inventory_list_view.h"
#include "popups/inventory/sc_inventory_model.h"
#include "ui/lists/sort_and_filter.h"

namespace Korvane {

// The bag: equipment to look at and to sell, items to use in two tabs, and others in the last.
class PopupInventory final : public PopupBase {
  COMPONENT(PopupInventory, PopupBase)
  SETTINGS((Ptr<ToggleController>, _toggleController), (std::vector<Ptr<Object>>, _pages),
           (std::vector<Ptr<PopupInventoryListView>>, _listViews),  // by tab
           (Ptr<Button>, _filterBtn), (Ptr<ObjFilterEquipment>, _filterEquipment),
           (Ptr<UIButton>, _expandBtn), (Ptr<Label>, _expandCountText), (Ptr<Object>, _pieceRedDot),
           (Ptr<Object>, _sellBasicObj), (Ptr<Object>, _sellResellObj),  // before and during a sale
           (Ptr<UIButton>, _sellBtn), (Ptr<UIButton>, _sellConfirmBtn), (Ptr<Button>, _sellCloseBtn),
           (Ptr<Label>, _sellPriceText), (Ptr<Label>, _sellCountText), (Ptr<Button>, _selectAllBtn))
 public:
  // With a `selectionCount` the player picks so many pieces, which it gives, or none.
  Task<HeldEquips> ShowAsync(std::shared_ptr<UserDataModel> user, int selectionCount);

 private:
  using Tab = E_InventoryTabType;
  static constexpr size_t MostPiecesInSale = 50;

  // ── The lists: popup_inventory.cpp ──
  void InitializeList();
  void ShowTab(Tab tab);
  // Reads the account again.
  void Reload();
  // Builds the present tab's list.
  void Sort();
  void SortEquipItem();
  void SortItems();
  PopupInventoryListView& ListOf(Tab tab) const { return *_listViews.at(static_cast<size_t>(tab)); }
  InventoryFilter& FilterOf(Tab tab);
  Task<> EditFilterAsync();
  void SortAnew();
  bool IsBagAtItsLargest() const;
  Task<> ExpandBagAsync();
  void TryToClose();

  // ── Selling: popup_inventory_sale.cpp ──
  void InitializeSale();
  void SetSellMode(bool isSellMode);
  void ToggleForSale(const HeldEquip& piece);
  Task<> SelectAllAsync();
  void SelectAllItem();
  void ShowSale();
  Task<> SellAsync();

  // ── Taps on what is held: popup_inventory_actions.cpp ──
  Task<> TapEquipAsync(HeldEquip piece);
  void TogglePick(const HeldEquip& piece);
  Task<> ShowDetailAsync(HeldEquip piece);
  void LeaveFor(std::function<void()> move);
  Task<> TapItemAsync(HeldItem item);
  Task<> UseItemAsync(HeldItem item);
  Task<bool> EnsureRoomAsync(std::string inventoryType, int count);

  std::shared_ptr<UserDataModel> _userModel;
  std::shared_ptr<ScInventoryModel> _inventoryModel;
  Tab _currentTab = Tab::Equipable;
  InventoryOrder _order;
  // For each tab of items, whether it was last sorted downwards; none before its first sorting.
  std::array<std::optional<bool>, 4> _itemDirections;
  std::map<Tab, InventoryFilter> _filters;
  bool _isSellMode = false;
  HeldEquips _selectedItems;  // for the sale; always those that the grid shows as marked
  size_t _selectionCount = 0;
  HeldEquips _selectedEquipModels;  // picked
};

}  // namespace Korvane
