/*
 * Sells bag slots for a currency and answers with how many were bought. The picker's number goes
 * to ChooseCount, which keeps it and redraws the price and the resulting size; BuyAsync sends it,
 * books the response on the account, stores that and closes. EquipmentBagConfig finds the settings
 * for the equipment bag and throws when there are none.
 */
#include "popups/inventory/popup_expand_bag.h"

#include "api/equip/equip_endpoints.h"
#include "popups/inventory/inventory_types.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupExpandBag);
REGISTER_COMPONENT(PopupCharacterExpandSlot);

InventoryConfig EquipmentBagConfig() {
  if (auto configs = GlobalConfigMaster::GetDataAtJson<std::vector<InventoryConfig>>()) {
    auto bag =
        std::ranges::find(*configs, EnumName(InventoryType::Equipment), &InventoryConfig::InventoryType);
    if (bag != configs->end()) return *bag;
  }
  throw MissingObject("The InventoryConfig of the equipment");
}

Task<int> PopupExpandSlotBase::ShowAsync(int curCount, InventoryConfig data,
                                         std::shared_ptr<UserDataModel> userModel) {
  // These three must be set before the picker starts, as the limits and ChooseCount read them.
  _currentCount = curCount;
  _config = std::move(data);
  _userModel = std::move(userModel);
  Ui::Localized(_maxCountText, "POPUP_INVENTORY_MAX_EXPANSION", {_config.MaxSlotCount});
  Ui::Text(_currentCountText, _currentCount);
  _multipleBuyView->OnChange().Subscribe([this](int count) { ChooseCount(count); }).AddTo(*this);
  // One slot is offered also to who can't pay it, so that he sees the price.
  _multipleBuyView->Initialize(std::min(std::max(MaxBuyCount(), 1), Room()),
                               Localize::Get("POPUP_TITLE_INVENTORY_EXPANSION"), false,
                               _config.IncreaseCount);
  OnTap(_confirmBtn, this, &PopupExpandSlotBase::BuyAsync);
  // The picked number outlives a dismissal, so it counts only when confirmed.
  co_return co_await ShowAndWaitAsync() == Confirmed ? _paidCount : 0;
}

int PopupExpandSlotBase::MaxBuyCount() const {
  // A cost of 0 or less makes nothing affordable and avoids a division by zero. Holding 250 at 100
  // each gives 2, or 1 if there is room for just one.
  int64_t affordable =
      _config.IncreaseCost > 0 ? _userModel->GetCurrencyAmount(Currency()) / _config.IncreaseCost : 0;
  return static_cast<int>(std::min<int64_t>(affordable, Room()));
}

void PopupExpandSlotBase::ChooseCount(int count) {
  _paidCount = count;
  Ui::Text(_paidCountText, count);
  Ui::Text(_gemCountText, Price());
  Ui::Text(_nextCountText, _currentCount + count);
  _confirmBtn->SetButtonType(ButtonTypeOf(IsEnableExpandSlot()));
  // Null when the button is of another type, hence the test below.
  Ptr button = dynamic_cast<UIBuyButton*>(_confirmBtn.Get());
  Ui::Price(button, Currency(), Price());
  if (button && count == 0) button->SetNeedText(0, "0");  // none isn't free
}

Task<> PopupExpandSlotBase::BuyAsync() {
  // Comes first because a full bag also leaves the count at 0, which would end without a message.
  if (Room() == 0) co_return Ui::Toast("TOASTMSG_INVENTORY_SLOT_MAX");
  if (_paidCount == 0) co_return;
  if (!IsEnableExpandSlot()) co_return Ui::Toast("TOASTMSG_COMMON_NOT_ENOUGH_CURRENCY");
  Api::Equip::IncEquipmentInventorySlot::Request request{.IncCount = static_cast<int16_t>(_paidCount)};
  auto response = co_await request.ConnectAsync();
  if (!response) co_return;
  // The response's slot count is taken over instead of adding the picked number here.
  TakeSlotCount(*_userModel, response->InventorySlotCount);
  // A response that names no goods is booked on the currency of the price.
  _userModel->UpdateCurrency(response->UseGoodsType == GoodsType::None ? Currency() : response->UseGoodsType,
                             response->UseGoodsValue);
  UserDataUseCase().Update(*_userModel);
  Close(Confirmed);
  Ui::Toast("TOASTMSG_INVENTORY_EXPANSION_COMPLETE");
}

}  // namespace Korvane
