/*
 * Returns the chosen measure through the popup's integer result, casting the enum on closing and
 * back again after the wait.
 */
#include "popups/heroes/popup_equip_mount_align.h"

namespace Korvane {

REGISTER_COMPONENT(PopupEquipMountAlign);

Task<PopupEquipMountAlign::Choice> PopupEquipMountAlign::ShowAsync(bool isBattlePower, bool isRarity) {
  _battlePowerToggle->Set(true);
  Ui::Show(_battlePowerRedDot, isBattlePower);
  Ui::Show(_rarityRedDot, isRarity);
  // The toggle is read at the tap, so the last setting counts.
  OnTap(_apply, this,
        [this] { Close(static_cast<int>(_battlePowerToggle->isOn ? Choice::BattlePower : Choice::Rarity)); });
  co_return static_cast<Choice>(co_await ShowAndWaitAsync());
}

}  // namespace Korvane
