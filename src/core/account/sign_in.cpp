#include "core/account/sign_in.h"

#include "engine/io/device.h"

namespace Korvane {

std::function<Task<NUserInfo>()> SignInAnonymously = []() -> Task<NUserInfo> {
  co_return NUserInfo{.memberid = Device::Id(), .token = Device::Secret()};
};

}  // namespace Korvane
