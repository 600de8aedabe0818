/*
 * Opens the bag as a popup, and reads the return flag while clearing it, so that a second call
 * gives false.
 */
#include "scenes/inventory/inventory_use_case.h"

#include "common/navigation/open_popup.h"
#include "popups/inventory/popup_inventory.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

Task<> ShowInventoryAsync(std::shared_ptr<UserDataModel> user) {
  co_await OpenPopupAsync<PopupInventory>(user, 0);
}

bool IsBackToInventory() { return std::exchange(GameDataManager::Instance().IsReturnInventoryScene, false); }

}  // namespace Korvane
