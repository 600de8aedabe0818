#pragma once

#include <condition_variable>
#include <deque>
#include <future>
#include <thread>

#include "answers.h"
#include "engine/core/subscription.h"

namespace Sandbox {

// What can go wrong with the server, as long as it is set. A test sets it on the server itself, anybody else
// sends it as JSON to /trouble.
struct Trouble {
  FIELDS((int, ErrorCode),   // refuses the next call
         (int, HttpStatus),  // fails the next call or file
         (bool, BreakOff),   // ends the next reply in the middle of its body
         (int, Delay),       // before every reply, in milliseconds
         (bool, Maintenance), (std::string, RequiredVersion))  // of the application
};

// The game server to play and test against. It answers every call in the real format from accounts that it
// keeps in one readable file, and serves the list of environments and the files of a content folder.
//
//   Sandbox::GameServer server;                     // on a free port
//   config->Network.BaseURL = server.Address() + "api/";
//   server.trouble.ErrorCode = 1001;
//
// It listens in threads of its own, but answers in the frame loop: so it shares the master tables with a game
// in the same program.
class GameServer {
 public:
  struct Settings {
    int port = 0;               // any free one
    std::string contentFolder;  // without one, there are no files
    std::string accountFile;    // without one, accounts end with the server
    std::string nickname;       // of new players; without one, the game asks them
  };
  GameServer() : GameServer(Settings()) {}
  explicit GameServer(Settings settings);
  ~GameServer();
  GameServer(const GameServer&) = delete;

  std::string Address() const { return "http://127.0.0.1:" + std::to_string(_port) + "/"; }
  // Answers what has come in, after waiting so many seconds for something. The frame loop does it by itself.
  void AnswerCalls(double patience = 0);

  Trouble trouble;
  // The one that called last.
  Account& CurrentAccount() { return _accounts.at(_current); }
  // Moves the server's clock on.
  void PassTime(TimeSpan time) { _ahead = _ahead + time; }
  DateTime Now() const { return DateTime::LocalNow() + _ahead; }

 private:
  struct Reply {
    int status = 200;
    std::string body, type = "application/json";
    bool breakOff = false;
    int delay = 0;
  };
  struct Call {
    std::string method, path, body, session, version;
    std::promise<Reply> reply;
  };
  struct Listener;

  Reply Ask(Call call);
  Reply Answer(const Call& call);
  Reply File(const std::string& path) const;
  std::string AnswerApi(const std::string& apiName, const Call& call);
  void CheckVersion(const std::string& version) const;
  std::string SignIn(std::string_view body);
  size_t AccountOf(const std::string& body, const std::string& session) const;
  void Save() const;

  Settings _settings;
  Answers _answers;
  std::vector<Account> _accounts;
  size_t _current = 0;
  std::map<int64_t, std::string> _sessions;  // by account
  TimeSpan _ahead;

  std::mutex _mutex;
  std::condition_variable _arrival;
  std::deque<Call> _calls;
  bool _closed = false;

  int _port = 0;
  std::unique_ptr<Listener> _listener;
  ScopedSubscription _frames;
};

}  // namespace Sandbox
