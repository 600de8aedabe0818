#pragma once

#include "userdata/account/user_data_model.h"

namespace Korvane {

// The whole bag, until it is closed.
Task<> ShowInventoryAsync(std::shared_ptr<UserDataModel> user);
// Whether the player had left it for another screen and has come back. Says so once.
bool IsBackToInventory();

}  // namespace Korvane
