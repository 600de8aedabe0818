#include "api/env/connect.h"

#include <gmock/gmock.h>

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
    _config->DefaultConnection.ApiUrl = "default/";
    _config->DefaultConnection.MasterUrl = "default master/";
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
  _list = R"([{"Target":"dev2","ApiUrl":"no"},
              {"Target":"Dev2","ApiUrl":"a/","DebugUrl":"d/","MasterUrl":"m/","ResourceAndroidUrl":"r/"},
              {"Target":"Dev2","ApiUrl":"late"}])";
  auto urls = Await(Connect::UseCase().ConnectAsync());
  EXPECT_EQ(_config->Network.BaseURL, "a/");
  EXPECT_EQ(_config->Network.DebugURL, "d/");
  EXPECT_EQ(urls.Master, "m/");
  EXPECT_EQ(urls.AssetBundle, "r/");
}

TEST_F(ConnectTest, WithoutAnEntryTheDefaultsApply) {
  _list = R"([{"Target":"dev2","ApiUrl":"no"}])";
  EXPECT_EQ(Await(Connect::UseCase().ConnectAsync()).Master, "default master/");
  EXPECT_EQ(_config->Network.BaseURL, "default/");
}

TEST_F(ConnectTest, AFailureChangesNothing) {
  _list = "<html>";
  EXPECT_ANY_THROW(Await(Connect::UseCase().ConnectAsync()));
  _status = 500;
  EXPECT_ANY_THROW(Await(Connect::UseCase().ConnectAsync()));
  EXPECT_EQ(_config->Network.BaseURL, "before/");
}

}  // namespace
}  // namespace Api::Env
