#pragma once

#include "framework/framework.h"
#include "framework/hook.h"

namespace Korvane {

// What goes on from one login to the next.
struct Session {
  // From now on the server hears that the player is still there, and a new day leads to the lobby from every
  // screen but a battle or a story. So does more than an hour in the background, out of these too.
  static void CheckAliveApp();
  // Where a new day waits to begin, leads to the lobby from the same screens and throws Cancelled: whatever one
  // still offers is yesterday's, and must cost the player nothing.
  static void EndWithTheDay();
  // Forgets what the game holds of the account in memory. Before another player goes on.
  static void ForgetAccount();
  // Forgets everything that this device knows of the account, and returns to the title.
  static void Delete();

  // Gives up the running battle and clears it away. The battle sets this.
  inline static Hook<void()> AbandonBattle{"AbandonBattle", [] {}};
  // Loads the title scene. The scenes set this.
  inline static Hook<void()> MoveToTitle{"MoveToTitle", [] {}};
};

}  // namespace Korvane
