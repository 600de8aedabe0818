#include <csignal>

#include "engine/io/files.h"
#include "framework/data/assets/master_loader.h"
#include "game_server.h"

// The game server by itself, until it is told to end:
//
//   server --port 8080 --content build/content --account account.json
//
// The content is what the packer makes.

using namespace Korvane;

namespace {

volatile std::sig_atomic_t isEnding = 0;

// The tables that the game downloads are the server's too.
void UseContent(const std::string& folder) {
  Files::SetFolders(folder, folder + "/shipped");
  MasterLoader::SetSource([folder](std::string_view table) {
    auto file = fmt::format("{}/web/master/dev/{}.msgpack", folder, table);
    auto bytes = Files::Read(file);
    if (!bytes) throw FileError(file + " is missing");
    return MasterLoader::Unwrap(*bytes);
  });
}

}  // namespace

int main(int count, char** words) {
  Sandbox::GameServer::Settings settings{.port = 8080, .accountFile = "account.json"};
  for (int i = 1; i < count; i += 2) {
    std::string name = words[i], value = i + 1 < count ? words[i + 1] : "";
    if (name == "--port" && !value.empty()) {
      settings.port = std::atoi(value.c_str());
    } else if (name == "--content" && !value.empty()) {
      settings.contentFolder = value + "/web";
      UseContent(value);
    } else if (name == "--account" && !value.empty()) {
      settings.accountFile = value;
    } else if (name == "--player" && (value == "new" || value == "starter" || value == "veteran")) {
      settings.player = value;
    } else if (name == "--seed" && !value.empty()) {
      settings.seed = std::atoi(value.c_str());
    } else if (name == "--clock" && (value == "own" || value == "client")) {
      settings.keepsClientTime = value == "client";
    } else {
      fmt::print(stderr,
                 "usage: {} [--port NUMBER] [--content FOLDER] [--account FILE]\n"
                 "  [--player new|starter|veteran] [--seed NUMBER] [--clock own|client]\n",
                 words[0]);
      return 2;
    }
  }
  auto end = [](int) { isEnding = 1; };
  for (int signal : {SIGTERM, SIGHUP}) std::signal(signal, end);
  // `play` has it ignore Ctrl+C, which only halts a game in a debugger.
  if (std::signal(SIGINT, end) == SIG_IGN) std::signal(SIGINT, SIG_IGN);
  try {
    Sandbox::GameServer server(settings);
    fmt::print("listening at {}\n", server.Address());
    std::fflush(stdout);
    while (!isEnding) server.AnswerCalls(0.2);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
