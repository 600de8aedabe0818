/*
 * Runs the bag: ShowAsync reads the account, wires lists and buttons, opens the first tab and
 * waits for the close. Changes of order, filter or slot count end in Sort, which refreshes the
 * slot count and buttons and rebuilds the present tab's list. Sort works on the model that Reload
 * fetched last, so Reload has to come first wherever the account has changed.
 */
#include "popups/inventory/popup_inventory.h"

#include "core/badges/game_red_dot_manager.h"
#include "popups/inventory/popup_expand_bag.h"
#include "popups/inventory/popup_filter.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupInventory);

Task<HeldEquips> PopupInventory::ShowAsync(std::shared_ptr<UserDataModel> user, int selectionCount) {
  _userModel = std::move(user);
  // A negative count becomes 0, which means browsing without picks; cast directly it would turn
  // into a huge number.
  _selectionCount = static_cast<size_t>(std::max(0, selectionCount));
  Reload();
  FollowOrder(*_filterEquipment, *this, _order, [this] { SortAnew(); });
  InitializeList();
  InitializeSale();
  Ui::Tabs(_toggleController, 0, [this](int tab) { ShowTab(static_cast<Tab>(tab)); });
  // Unlike the back key, these two keep it open while a pick is incomplete.
  OnTap(std::exchange(_closeButton, nullptr), this, &PopupInventory::TryToClose);
  OnTap(std::exchange(_outsideButton, nullptr), this, &PopupInventory::TryToClose);
  bool isConfirmed = co_await ShowAndWaitAsync() == Confirmed;
  // Closing in another way than Confirmed gives an empty list, even where pieces were picked.
  co_return isConfirmed ? _selectedEquipModels : HeldEquips();
}

void PopupInventory::TryToClose() {
  // With a count of 3, one or two picks bring the message, while none or three close it. With a
  // count of 0 nothing is picked, so it closes at once.
  if (!_selectedEquipModels.empty() && _selectedEquipModels.size() < _selectionCount)
    Ui::TellAsync("SYSTEM_ERROR_EQUIP_CHANGE_CASE_2").Forget();
  else
    Close(Confirmed);
}

void PopupInventory::InitializeList() {
  OnTap(_filterBtn, this, &PopupInventory::EditFilterAsync);
  OnTap(_expandBtn, this, &PopupInventory::ExpandBagAsync);
  OnTap(ListOf(Tab::Equipable).OnClickExpandSlot(), this, &PopupInventory::ExpandBagAsync);
  OnTap(ListOf(Tab::Equipable).OnClickEquip(), this, &PopupInventory::TapEquipAsync);
  for (auto tab : {Tab::Consumable, Tab::Piece, Tab::Etc})
    OnTap(ListOf(tab).OnClickItem(), this, &PopupInventory::TapItemAsync);
}

void PopupInventory::ShowTab(Tab tab) {
  _currentTab = tab;
  Ui::ShowOnly(_pages, static_cast<int>(tab));
  SetSellMode(false);
}

void PopupInventory::Reload() {
  _inventoryModel = ScInventoryUseCase().GetModel();
  auto& badges = GameRedDotManager::Instance();
  badges.UpdateInventory();
  Ui::Show(_pieceRedDot, badges.Has({E_AlertType::Inventory}));
}

void PopupInventory::Sort() {
  Ui::Text(_expandCountText,
           fmt::format("{}/{}", _inventoryModel->Equips().size(), _userModel->EquipInventorySlotCount));
  _expandBtn->SetButtonType(ButtonTypeOf(!IsBagAtItsLargest()));
  // Two tabs share one filter, so what the next one lacks may only be filtered out.
  if (auto* filter = _filterBtn->Get<UIButton>())
    filter->SetSelect(FilterOf(_currentTab) != OpenFilterOf(_currentTab));
  if (_currentTab == Tab::Equipable)
    SortEquipItem();
  else
    SortItems();
}

void PopupInventory::SortEquipItem() {
  auto pieces = ListEquipment(_inventoryModel->Equips(), _order, FilterOf(Tab::Equipable));
  // The grid is filled up to the slots, counted from the pieces that passed the filter: 30 slots
  // and 5 pieces shown make 25 free places. More pieces than slots give a negative number, which
  // the list view treats as 0.
  int slots = std::max<int>(_userModel->EquipInventorySlotCount, EquipmentBagConfig().DefaultSlotCount);
  ListOf(Tab::Equipable)
      .Initialize(pieces, {.SellMode = _isSellMode,
                           .EmptySlotCount = slots - static_cast<int>(pieces.size()),
                           .HasExpandRow = !IsBagAtItsLargest()});
  // What the player can't see any more must not be sold.
  std::erase_if(_selectedItems, [&](auto& chosen) { return !HasPiece(pieces, *chosen); });
  if (_isSellMode) ShowSale();
  // Initialize builds unmarked rows, so the picks have to be marked again.
  if (!_selectedEquipModels.empty()) ListOf(Tab::Equipable).SelectItems(_selectedEquipModels);
}

// Levels and dates mean nothing to items: under those orders they stay as they were.
void PopupInventory::SortItems() {
  // Consumables and pieces take a new direction only from the rarity order; under another they
  // pass on the one kept here. The last tab follows the direction of whichever order is set.
  auto& direction = _itemDirections.at(static_cast<size_t>(_currentTab));
  if (_order.Sort == E_InventorySort::Rarity || _currentTab == Tab::Etc) direction = _order.IsDescending;
  ListOf(_currentTab)
      .Initialize(ListItems(_inventoryModel->Items(), _currentTab, direction, FilterOf(_currentTab)));
}

InventoryFilter& PopupInventory::FilterOf(Tab tab) {
  if (tab == Tab::Consumable) tab = Tab::Etc;  // the two share one
  // The first request for a tab stores its open filter. The reference stays valid when other tabs
  // are added, since a map doesn't move its entries.
  return _filters.try_emplace(tab, OpenFilterOf(tab)).first->second;
}

Task<> PopupInventory::EditFilterAsync() {
  auto filter = co_await OpenPopupAsync<PopupSelectFilter>(_currentTab, FilterOf(_currentTab));
  // The bag may have gone while the other popup was open, so no member may be touched before this
  // check.
  if (!Alive()) co_return;
  FilterOf(_currentTab) = filter;
  // A new filter starts the choice for the sale afresh, even for pieces that stay visible.
  _selectedItems.clear();
  SortAnew();
}

// From the top: what the player has asked for may all be there.
void PopupInventory::SortAnew() {
  Sort();
  ListOf(_currentTab).ScrollTo(0);
}

bool PopupInventory::IsBagAtItsLargest() const {
  return _userModel->EquipInventorySlotCount >= EquipmentBagConfig().MaxSlotCount;
}

Task<> PopupInventory::ExpandBagAsync() {
  if (IsBagAtItsLargest()) co_return Ui::Toast("TOASTMSG_INVENTORY_SLOT_MAX");
  int bought = co_await OpenPopupAsync<PopupExpandBag>(_userModel->EquipInventorySlotCount,
                                                       EquipmentBagConfig(), _userModel);
  // No Reload is needed: the slot count is read from `_userModel`, which the purchase was given,
  // and the pieces are the same.
  if (bought > 0 && Alive()) Sort();
}

}  // namespace Korvane
