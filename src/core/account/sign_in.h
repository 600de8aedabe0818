#pragma once

#include <functional>
#include <string>

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// Who the sign-in service says the player is.
struct NUserInfo {
  std::string memberid;
  std::string name;
  std::string email;
  std::string token;        // proves it to the game server
  std::string formerToken;  // for a server that still knows him by this one
};

// As a guest, without asking for anything. A phone's shell sets this; without one the device's own id is the
// member's, so that the same device always gets the same account, and its secret the token. Players show their id
// to others, and must be able to. Throws where it fails.
extern std::function<Task<NUserInfo>()> SignInAnonymously;

}  // namespace Korvane
