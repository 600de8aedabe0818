#include "api/env/connect.h"

#include "engine/reflect/json.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/config/config.h"

namespace Api::Env::Connect {

Task<UrlByServer> UseCase::ConnectAsync() {
  auto config = Config::Instance();
  if (!config) throw std::logic_error("no configuration");
  auto bytes = co_await FileDownloader::DownloadBytesAsync(config->ConnectionInfoUrl, nullptr, true);
  if (!bytes) throw std::runtime_error("the list of server environments can't be downloaded");
  auto list = FromJson<std::vector<ConnectionInfo>>(*bytes);

  auto found = std::ranges::find(list, EnumName(BuildStage), &ConnectionInfo::Target);
  auto& chosen = found != list.end() ? *found : config->DefaultConnection;
  config->Network.BaseURL = chosen.ApiUrl;
  config->Network.DebugURL = chosen.DebugUrl;
  co_return UrlByServer{.AssetBundle = chosen.ResourceAndroidUrl, .Master = chosen.MasterUrl};
}

}  // namespace Api::Env::Connect
