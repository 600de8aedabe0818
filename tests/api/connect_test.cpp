/*
 * Checks how Connect reads a list of connections from a local HTTP server and applies the entry
 * for its stage to the config. A test sets the reply before it connects, as the handler reads
 * _list and _status when the request arrives. The fixture's config is the global one for as long
 * as the test runs.
 */
#include "api/env/connect.h"

#include <gmock/gmock.h>

#include "engine/io/http.h"
#include "framework/data/config/config.h"
#include "support/http_server.h"

namespace Api::Env {
namespace {

class ConnectTest : public testing::Test {
 protected:
  ConnectTest() {
    _server.Get("/list", [this](const httplib::Request&, httplib::Response& reply) {
      reply.status = _status;
      reply.set_content(_list, "application/json");
    });
    _server.Start();
    _config->ConnectionInfoUrl = _server.Address() + "list";
    _config->DefaultConnection.ApiUrl = "http://default/";
    _config->DefaultConnection.MasterUrl = "http://default/master/";
    _config->DefaultConnection.ResourceAndroidUrl = "http://default/bundles/";
    // A value that no list or default contains, so a test can tell whether connecting has replaced
    // it.
    _config->Network.BaseURL = "before/";
    Config::SetInstance(_config);
  }
  ~ConnectTest() override { Config::SetInstance(nullptr); }

  TestServer _server;
  std::string _list;
  int _status = 200;
  std::shared_ptr<Config> _config = std::make_shared<Config>();
};

TEST_F(ConnectTest, TheFirstEntryOfTheBuildsStageCounts) {
  // The first entry differs only in case and the last comes after a match, so "no" or "late" as
  // the address would show a wrong choice.
  _list = R"([{"Target":"dev2","ApiUrl":"no"},
              {"Target":"Dev2","ApiUrl":"http://a/","DebugUrl":"http://d/","MasterUrl":"http://m/","ResourceAndroidUrl":"http://r/"},
              {"Target":"Dev2","ApiUrl":"late"}])";
  auto urls = Await(Connect::UseCase().ConnectAsync());
  EXPECT_EQ(_config->Network.BaseURL, "http://a/");
  EXPECT_EQ(_config->Network.DebugURL, "http://d/");
  EXPECT_EQ(ConnectUrl::Url(), _server.Address());
  EXPECT_EQ(urls.Master, "http://m/");
  EXPECT_EQ(urls.AssetBundle, "http://r/");
}

TEST_F(ConnectTest, WithoutAnEntryTheDefaultsApply) {
  _list = R"([{"Target":"dev2","ApiUrl":"no"}])";
  EXPECT_EQ(Await(Connect::UseCase().ConnectAsync()).Master, "http://default/master/");
  EXPECT_EQ(_config->Network.BaseURL, "http://default/");
}

TEST_F(ConnectTest, AFailureChangesNothing) {
  _list = "<html>";
  EXPECT_ANY_THROW(Await(Connect::UseCase().ConnectAsync()));
  // The other addresses are good, so it is the master address that must be refused: without a
  // scheme, empty, or of a file.
  for (auto* master : {"x", "", "file:///etc/"}) {
    _list = fmt::format(
        R"([{{"Target":"Dev2","ApiUrl":"http://a/","ResourceAndroidUrl":"http://r/","MasterUrl":"{}"}}])",
        master);
    EXPECT_THROW(Await(Connect::UseCase().ConnectAsync()), BadAddress) << master;
  }
  _status = 500;
  EXPECT_ANY_THROW(Await(Connect::UseCase().ConnectAsync()));
  // The lists in the loop offered a usable ApiUrl, yet it must not be applied when another part of
  // the entry is refused.
  EXPECT_EQ(_config->Network.BaseURL, "before/");
}

}  // namespace
}  // namespace Api::Env
