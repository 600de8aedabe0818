/*
 * Lets the player pick pieces of equipment and sell them. Taps and the filter change
 * `_selectedItems`, and ShowSale then redraws price, count, button and marks from it. SellAsync
 * asks its questions first, takes worn pieces off next and sells last, so a refusal leaves
 * everything as it was.
 */
#include "api/equip/equip_use_cases.h"
#include "popups/inventory/popup_filter.h"
#include "popups/inventory/popup_inventory.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {
namespace {

// Selling such a piece takes a second thought.
bool IsRare(const HeldEquip& piece) { return piece->Grade() > 2 || piece->Rarity() >= Rarity::SR; }

// Local data changes after a response has come, so false means that neither the stored pieces nor
// the coins were touched. The coin figure comes from the response, not from the sum in ShowSale.
Task<bool> SellPiecesAsync(std::shared_ptr<UserDataModel> user, HeldEquips pieces) {
  Api::Equip::SellEquipment::Request request;
  for (auto& piece : pieces) request.TargetItemIdxes.push_back(piece->Uid);
  auto response = co_await request.ConnectAsync();
  if (!response) co_return false;
  for (auto& piece : pieces) UserEquipUseCase().Remove(piece->Uid);
  user->UpdateCoin(response->Coin);
  UserDataUseCase().Update(*user);
  co_return true;
}

}  // namespace

void PopupInventory::InitializeSale() {
  OnTap(_sellBtn, this, [this] { SetSellMode(true); });
  OnTap(_sellCloseBtn, this, [this] { SetSellMode(false); });
  OnTap(_selectAllBtn, this, &PopupInventory::SelectAllAsync);
  OnTap(_sellConfirmBtn, this, &PopupInventory::SellAsync);
}

void PopupInventory::SetSellMode(bool isSellMode) {
  _isSellMode = isSellMode;
  // Cleared on entering and on leaving, so no choice carries over into the next sale.
  _selectedItems.clear();
  Ui::Show(_sellBasicObj, _currentTab == Tab::Equipable && !isSellMode && _selectionCount == 0);
  Ui::Show(_sellResellObj, isSellMode);
  Sort();
}

void PopupInventory::ShowSale() {
  int64_t price = 0;
  for (auto& piece : _selectedItems) price += piece->DataEquip->Master->SellingPrice;
  Ui::Text(_sellPriceText, price);
  Ui::Text(_sellCountText, fmt::format("{}/{}", _selectedItems.size(), MostPiecesInSale));
  _sellConfirmBtn->SetButtonType(ButtonTypeOf(!_selectedItems.empty()));
  ListOf(Tab::Equipable).SelectItems(_selectedItems);
}

void PopupInventory::ToggleForSale(const HeldEquip& piece) {
  if (piece->IsLock) return Ui::Toast("TOASTMSG_LOCK_EQUIP");
  // A count above 0 means the tap took a chosen piece back. The limit is checked for additions
  // alone, so a full choice can still be reduced.
  if (std::erase_if(_selectedItems, [&](auto& chosen) { return chosen->Uid == piece->Uid; }) == 0) {
    if (_selectedItems.size() >= MostPiecesInSale) return Ui::Toast("TOASTMSG_CANNOT_SELCET_SELLING");
    _selectedItems.push_back(piece);
  }
  ShowSale();
}

Task<> PopupInventory::SelectAllAsync() {
  _selectedItems.clear();
  ShowSale();
  auto rarities = co_await OpenPopupAsync<PopupSelectFilter>(Tab::Select, FilterOf(Tab::Select));
  // The inventory may have gone while the filter was open, so this comes before its members are
  // touched again.
  if (!Alive()) co_return;
  FilterOf(Tab::Select) = rarities;
  SelectAllItem();
}

void PopupInventory::SelectAllItem() {
  auto& grid = ListOf(Tab::Equipable);
  _selectedItems = ListSaleCandidates(grid.SelectAllItems(), FilterOf(Tab::Select));
  if (_selectedItems.size() > MostPiecesInSale) _selectedItems.resize(MostPiecesInSale);
  ShowSale();
  // The maximum of an empty range is undefined, hence the branch. Of grades 1, 3 and 3 the first 3
  // is scrolled to.
  if (_selectedItems.empty())
    grid.ScrollTo(0);
  else
    grid.UpdateSelectItem(*std::ranges::max(_selectedItems, {}, &UserEquipModel::Grade));
}

Task<> PopupInventory::SellAsync() {
  // Copies, so that what is asked about, taken off and sold stays the same list across the waits.
  auto pieces = _selectedItems, worn = pieces;
  if (pieces.empty()) co_return Ui::Toast("TOASTMSG_SELCET_SELLING_EQUIP");
  std::erase_if(worn, [](auto& piece) { return piece->RevenantIdx <= 0; });
  if (!worn.empty()) {
    if (!co_await Ui::AskAsync("SYSTEM_POPUP_INCLUDED_EQUIPPED_EQUIPMENT")) co_return;
  }
  // One such piece is enough, and the question comes once. Grade 2 with a rarity below SR asks
  // nothing.
  if (std::ranges::any_of(pieces, IsRare)) {
    if (!co_await Ui::AskAsync("SYSTEM_POPUP_INCLUDED_RARE_EQUIPMENT")) co_return;
  }
  if (!co_await Api::Equip::Unequip::UseCase::ConnectAsync(worn)) co_return;
  if (!worn.empty() && Alive()) Sort();  // they stay taken off, should the sale fail
  // SellPiecesAsync has updated the stored data itself, so an inventory that has gone by now
  // misses just the redraw.
  if (!co_await SellPiecesAsync(_userModel, pieces) || !Alive()) co_return;
  Ui::Toast("TOASTMSG_SELLING_COMPLETE");
  _filters.erase(Tab::Select);
  _selectedItems.clear();
  Reload();
  Sort();
  ListOf(Tab::Equipable).KeepPiecesInSight();
}

}  // namespace Korvane
