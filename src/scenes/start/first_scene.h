#pragma once

#include <string>

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// Where the player begins once everything is downloaded: the prologue for a new account, the tutorial battle
// for one that has not fought it, else the lobby.
struct FirstScene {
  // Signs in to the game if the account has a name.
  static Task<> MoveAsync(std::string nickName, std::string prologueFileName);

  // After the login.
  static Task<> EnterGameAsync();
  // To the lobby, behind the loading screen.
  static Task<> MoveToLobbyAsync();

  // Copies the bundles' tables to the other ones, where they are missing or damaged. False when the player
  // has given up, as on a full disk, and is led to the title.
  static Task<bool> UpdateAssetbundleMaster();
  // As newer bundles are fetched, so that the tables are copied anew whatever cuts that off.
  static void ForgetAssetbundleMaster();
};

}  // namespace Korvane
