/*
 * Provides the default guest sign-in: device id "a1" gives member id "a1" and former token
 * "device-a1".
 */
#include "core/account/sign_in.h"

#include "engine/io/device.h"

namespace Korvane {

std::function<Task<NUserInfo>()> SignInAnonymously = []() -> Task<NUserInfo> {
  auto id = Device::Id();
  co_return NUserInfo{.memberid = id, .token = Device::Secret(), .formerToken = "device-" + id};
};

}  // namespace Korvane
