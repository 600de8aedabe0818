#pragma once

#include "engine/reflect/json.h"
#include "framework/data/config/config.h"
#include "framework/data/network/byte_compressor.h"
#include "support/http_server.h"

// A game server with the answers that a test gives it, in the real wire format. Every call goes to it while
// it exists.
//
//   server.Answer<Api::Equip::SellEquipment::Request>({.Coin = 500});
//   …
//   server.Last<Api::Equip::SellEquipment::Request>().TargetItemIdxes
class GameServerStub {
 public:
  GameServerStub() {
    _http.Post(".*", [this](const httplib::Request& request, httplib::Response& reply) {
      auto name = request.path.substr(5);  // after "/api/"
      _bodies[name] = Tarsel::ByteCompressor::Decompress(request.body);
      _calls.push_back(name);
      auto answer = _answers.find(name);
      reply.set_content(Tarsel::ByteCompressor::Compress(answer == _answers.end() ? R"({"ErrorCode":404})"
                                                                                  : answer->second),
                        "application/json");
    });
    _http.Start();
    auto config = std::make_shared<Tarsel::Config>();
    config->Network.BaseURL = _http.Address() + "api/";
    Tarsel::Config::SetInstance(config);
  }
  ~GameServerStub() { Tarsel::Config::SetInstance(nullptr); }

  template <class Request>
  void Answer(const typename Request::Response& response) {
    _answers[Request::ApiName] = engine::ToJson(response);
  }
  // The call's body as it was sent last.
  template <class Request>
  Request Last() const {
    return engine::FromJson<Request>(_bodies.at(Request::ApiName));
  }
  // The names of all calls so far.
  const std::vector<std::string>& Calls() const { return _calls; }

 private:
  std::map<std::string, std::string> _answers, _bodies;
  std::vector<std::string> _calls;
  engine::TestServer _http;
};
