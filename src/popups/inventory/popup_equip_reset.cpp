/*
 * Shows a piece beside itself at level 1, with the refund and the price, and resets it when the
 * player pays. ShowAsync works all of this out once at opening and picks the button's action by
 * whether the price can be paid; ResetAsync sends the request, shows the refund and closes with
 * Confirmed.
 */
#include "popups/inventory/popup_equip_reset.h"

#include "api/equip/equip_use_cases.h"
#include "common/navigation/game_popups.h"
#include "popups/inventory/popup_equip_levelup.h"
#include "popups/items/popup_item_get.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupEquipReset);

Task<bool> PopupEquipReset::ShowAsync(std::shared_ptr<UserDataModel> userDataModel, HeldEquip equipModel) {
  auto& piece = *equipModel;
  _currentEquip->Initialize(piece.DataEquip);
  // Fresh data for display, so the held piece stays as it is until the reset.
  _resetEquip->Initialize(DataEquip::Create(piece.EquipId, 1, piece.Options));
  // Adds up the rows below the present level: for level 5, rows 0 to 4 as far as they exist.
  auto refund = EquipLevelCost(*piece.DataEquip, 0, piece.Level);
  Ui::FillCopies(_itemBase, refund.NeedItems,
                 [](ItemIconView& icon, const DataItem& item) { icon.Initialize(item, item.Count); });

  auto price = EquipLevelResetCostMaster::First<&EquipLevelResetCostMaster::Level>(piece.Level);
  if (!price) throw MissingObject(fmt::format("The price of a reset from level {}", piece.Level));
  auto goods = ParseEnum<E_ItemType>(price->GoodsType);
  bool canPay = userDataModel->GetCurrencyAmount(goods) >= price->Cost;
  _buyButton->Initialize(goods, price->Cost);
  _buyButton->SetLack(!canPay);
  _buyButton->SetButtonType(ButtonTypeOf(canPay));
  if (canPay)
    OnTap(_buyButton, this,
          [this, userDataModel, equipModel] { return ResetAsync(userDataModel, equipModel); });
  else
    OnTap(_buyButton, this, [] { Ui::Toast("TOASTMSG_COMMON_NOT_ENOUGH_CURRENCY"); });
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<> PopupEquipReset::ResetAsync(std::shared_ptr<UserDataModel> user, HeldEquip piece) {
  auto refund = co_await Api::Equip::Reset::UseCase::ConnectAsync(user, piece);
  // Without a refund the popup stays open and isn't confirmed.
  if (!refund) co_return;
  HeldEquips pieces = {piece};
  co_await OpenPopupAsync<PopupItemGet>(*refund, pieces, false, std::string());
  Close(Confirmed);
}

}  // namespace Korvane
