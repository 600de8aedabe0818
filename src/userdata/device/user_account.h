#pragma once

#include "framework/data/save/save_data.h"

namespace Korvane {

ENUM(LoginType, NONE, GOOGLE, GOOGLEPLAY, FACEBOOK, NAVER, GAMECENTER, TWITTER, LINE, APPLE, GUEST, EMAIL,
     OAUTH, THIRDPARTYSDK, STANDALONE);

// Who signed in on this device. Loaded afresh by whoever needs it.
struct UserAccount : SaveData<UserAccount> {
  static constexpr std::string_view SaveName = "Korvane.Core.UserAccount";

  FIELDS((uint64_t, UserId), (int64_t, Uuid),  // the server's index of the account, sent with every request
         (std::string, GamePotMemberId),       // the id at the sign-in service
         (std::string, Email), (std::string, VendorId), (LoginType, VendorType))
};

}  // namespace Korvane
