/*
 * Decides what a tap in the bag does. A piece is marked for sale, picked or opened according to
 * the mode; an item is described or used according to the tab. What changes the account is
 * followed by Reload and then Sort, so that the grid is built from the new state. Moves to another
 * scene close all popups first and run once the bag is gone.
 */
#include "api/item/item_use_cases.h"
#include "popups/inventory/popup_equip_detail.h"
#include "popups/inventory/popup_inventory.h"
#include "popups/inventory/popup_use_item.h"
#include "ui/kit/popup_kit.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

// Others may open meanwhile, such as the next of the lobby's notices.
Task<> MoveOnceGone(Ptr<PopupInventory> bag, std::function<void()> move) {
  while (bag) co_await NextFrame();
  // The bag no longer exists here, so `move` must carry what it needs by value; it may not capture
  // the bag.
  move();
}

}  // namespace

// ── Equipment ──

Task<> PopupInventory::TapEquipAsync(HeldEquip piece) {
  // The sale is asked about first, so it takes the tap even where a selection count is set.
  if (_isSellMode)
    ToggleForSale(piece);
  else if (_selectionCount > 0)
    TogglePick(piece);
  else
    co_await ShowDetailAsync(piece);
}

void PopupInventory::TogglePick(const HeldEquip& piece) {
  auto& picks = _selectedEquipModels;
  // A second tap on a picked piece takes it out. With a count of 2 and both picked, a third piece
  // is ignored until one is taken out; with a count of 1 the new piece replaces the old. Uids are
  // compared because Reload may bring other model objects for the same pieces.
  if (std::erase_if(picks, [&](auto& picked) { return picked->Uid == piece->Uid; }) == 0) {
    if (_selectionCount == 1) picks.clear();
    if (picks.size() < _selectionCount) picks.push_back(piece);
  }
  ListOf(Tab::Equipable).SelectItems(picks);
}

Task<> PopupInventory::ShowDetailAsync(HeldEquip piece) {
  using Input = PopupEquipDetail::ResultInput;
  auto answer = co_await OpenPopupAsync<PopupEquipDetail>(_userModel, piece, nullptr, false, Input::Close);
  // The moves below go by the model that the popup hands back, not by the one it was given.
  piece = answer.Equip;
  switch (answer.Input) {
    case Input::ChangeCharacter:
      co_return LeaveFor([] {});
    case Input::MoveSceneConversion:
      co_return LeaveFor([piece] { SceneMove::ToConversion(piece); });
    case Input::MoveSceneFusion:
      co_return LeaveFor([piece] { SceneMove::ToFusion(piece); });
    case Input::ShowEquipCharacter:
      co_return LeaveFor([piece] { SceneMove::ToCharacter(piece->RevenantIdx, false); });
    default:
      if (!answer.IsDirty || !Alive()) co_return;
      Reload();
      Sort();
  }
}

// The waiting runs detached in a free function, because it has to outlast the bag that starts it.
void PopupInventory::LeaveFor(std::function<void()> move) {
  GameDataManager::Instance().IsReturnInventoryScene = true;
  App::Popup->CloseAllPopup();
  MoveOnceGone(this, std::move(move)).Forget();
}

// ── Items ──

Task<> PopupInventory::TapItemAsync(HeldItem item) {
  if (_selectionCount > 0) co_return;
  if (_currentTab == Tab::Etc)
    co_await Ui::ShowDetailAsync(item->Data);
  else
    co_await UseItemAsync(item);
}

Task<> PopupInventory::UseItemAsync(HeldItem item) {
  auto use = ConsumableApplyMaster::GetOrDefault(item->ItemId);
  auto applyType = use ? TryParseEnum<ConsumeItemApplyType>(use->ApplyType) : std::nullopt;
  bool isPackage = applyType == ConsumeItemApplyType::SelectReward;
  // Without a table row, or with an apply type that doesn't parse, `applyType` is empty and the
  // tap does nothing. Packages must also be marked as usable.
  if (!applyType || (isPackage && !item->Data.Master->Usable)) co_return;

  PopupUsePackage::Answer choice;
  if (isPackage)
    choice = co_await OpenPopupAsync<PopupUsePackage>(item);
  else
    choice.Count = co_await OpenPopupAsync<PopupUseItem>(item, *applyType);
  if (choice.Count < 1 || !Alive()) co_return;
  // For a package the chosen reward decides which inventory has to have room; for other items
  // their table row does.
  std::string inventory = isPackage ? EnumName(choice.Type) : std::string(use->CheckInventoryType);
  if (!co_await EnsureRoomAsync(inventory, choice.Count)) co_return;

  std::optional<std::vector<Reward>> rewards;
  if (isPackage)
    rewards = co_await Api::Item::UseSelectConsumeItem::UseCase::ConnectAsync(item->ItemId, choice.MasterId,
                                                                              choice.Count);
  else
    rewards = co_await Api::Item::UseConsumeItem::UseCase::ConnectAsync(item->ItemId, choice.Count);
  // Without rewards it stops here, so the bag is neither read again nor rebuilt.
  if (!rewards || !Alive()) co_return;
  Reload();
  Sort();
  co_await Ui::ShowRewardsAsync(*rewards);
}

// False where what the item gives would not fit. Who buys slots then has to use it again.
Task<bool> PopupInventory::EnsureRoomAsync(std::string inventoryType, int count) {
  // A name that doesn't parse matches neither check and passes as having room. Filling up exactly
  // is allowed: with 100 slots, 95 held and 5 more fit, 96 and 5 don't. Equipment is checked only
  // for items used from the consumables tab.
  auto kind = TryParseEnum<InventoryType>(inventoryType);
  if (kind == InventoryType::Revenant &&
      std::ssize(UserCharacterUseCase().GetAll()) + count > _userModel->RevenantInventorySlotCount) {
    co_await Ui::TellAsync("SYSTEM_ERROR_NETWORK_CODE_3013 ");
    co_return false;
  }
  if (kind == InventoryType::Equipment && _currentTab == Tab::Consumable &&
      std::ssize(_inventoryModel->Equips()) + count > _userModel->EquipInventorySlotCount) {
    if (co_await Ui::AskAsync("SYSTEM_POPUP_NOT_ENOUGH_INVENTORY")) co_await ExpandBagAsync();
    co_return false;
  }
  co_return true;
}

}  // namespace Korvane
