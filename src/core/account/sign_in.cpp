#include "core/account/sign_in.h"

#include "engine/io/device.h"

namespace Korvane {

Task<NUserInfo> SignIn::OnThisDevice() {
  auto id = Device::Id();
  return Task<NUserInfo>::FromResult({.memberid = id, .token = "device-" + id});
}

}  // namespace Korvane
