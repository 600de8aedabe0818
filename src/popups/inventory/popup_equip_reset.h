#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "popups/inventory/inventory_types.h"
#include "ui/icons/equip_icon_view.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// Takes a piece back to its first level, for a price, and returns what its levels have cost.
class PopupEquipReset final : public PopupBase {
  COMPONENT(PopupEquipReset, PopupBase)
  SETTINGS((Ptr<EquipIconView>, _currentEquip), (Ptr<EquipIconView>, _resetEquip),
           (Ptr<ItemIconView>, _itemBase), (Ptr<UIBuyButton>, _buyButton))
 public:
  // True when it was done.
  Task<bool> ShowAsync(std::shared_ptr<UserDataModel> userDataModel, HeldEquip equipModel);

 private:
  Task<> ResetAsync(std::shared_ptr<UserDataModel> user, HeldEquip piece);
};

}  // namespace Korvane
