#include "scenes/inventory/inventory_use_case.h"

#include "common/navigation/game_popups.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

Task<> ShowInventoryAsync(std::shared_ptr<UserDataModel> user) {
  co_await OpenPopupAsync<IPopupInventory>(user, std::make_shared<ScInventoryUseCase>(),
                                           UserCharacterUseCase().GetEquippedList(), 0);
}

void ReopenInventory(const std::shared_ptr<UserDataModel>& user) {
  if (std::exchange(GameDataManager::Instance().IsReturnInventoryScene, false))
    ShowInventoryAsync(user).Forget();
}

}  // namespace Korvane
