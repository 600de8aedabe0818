/*
 * Picks the server environment for this build from a downloaded list and points the shared Config
 * at it. The addresses are checked before the first write, so a failure at an earlier step leaves
 * the configuration as it was. The addresses of the files go back to the caller instead.
 */
#include "api/env/connect.h"

#include "engine/io/http.h"
#include "engine/reflect/json.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/config/config.h"

std::string Korvane::ConnectUrl::Url() {
  auto list = Config::Instance()->ConnectionInfoUrl;
  // Cuts after the last slash: "a/b/list.json" gives "a/b/". Without a slash, npos plus one wraps
  // to 0 and the result is empty.
  return list.substr(0, list.rfind('/') + 1);
}

namespace Api::Env::Connect {
namespace {

void CheckAddresses(const ConnectionInfo& server, const Config& config) {
  std::vector needed{server.ApiUrl, server.MasterUrl};
  if (config.AssetBundlesPathType != AssetBundlePath::StreamingAsset)
    needed.push_back(server.ResourceAndroidUrl);
  if (!server.DebugUrl.empty()) needed.push_back(server.DebugUrl);
  for (auto& address : needed)
    if (!IsWebAddress(address)) throw BadAddress(fmt::format("\"{}\" is not a server's address", address));
}

}  // namespace

Task<UrlByServer> UseCase::ConnectAsync() {
  auto config = Config::Instance();
  if (!config) throw std::logic_error("no configuration");
  auto bytes = co_await FileDownloader::DownloadBytesAsync(config->ConnectionInfoUrl, nullptr, true);
  if (!bytes) throw CompletedException({0, "the list of server environments can't be downloaded"});
  auto list = FromJson<std::vector<ConnectionInfo>>(*bytes);

  // The first entry whose Target equals the stage's name wins; with none, the default connection
  // goes through the same check.
  auto found = std::ranges::find(list, EnumName(BuildStage), &ConnectionInfo::Target);
  auto& chosen = found != list.end() ? *found : config->DefaultConnection;
  CheckAddresses(chosen, *config);
  config->Network.BaseURL = chosen.ApiUrl;
  config->Network.DebugURL = chosen.DebugUrl;
  co_return UrlByServer{.AssetBundle = chosen.ResourceAndroidUrl, .Master = chosen.MasterUrl};
}

}  // namespace Api::Env::Connect
