#pragma once

#include "userdata/shop/shop_model.h"

namespace Korvane {

// Some products open only once another one was bought. True for all others.
bool IsStepBeforeBought(const ShopProductPacket& product, const UserDataModel& account);

}  // namespace Korvane
