#pragma once

#include "engine/core/task.h"
#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Korvane {

struct ConnectUrl {
  // The folder in which the list of server environments lies, with a closing slash.
  static std::string Url();
};

// Where the chosen server keeps its files.
struct UrlByServer {
  std::string AssetBundle;
  std::string Master;
};

}  // namespace Korvane

namespace Api::Env {

ENUM(E_StageType, Local, Dev, QA, Staging, Live, LiveDev, Dev2, China, LocalDev = 99);
// The stage that this client is built for.
inline constexpr E_StageType BuildStage = E_StageType::Dev2;

namespace Connect {

struct UseCase {
  // Reads the list of server environments and points all later calls of the game server at the one for this
  // build. Throws, and changes nothing, where the list can't be had or read.
  static Task<UrlByServer> ConnectAsync();
};

}  // namespace Connect
}  // namespace Api::Env
