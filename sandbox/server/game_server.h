#pragma once

#include <condition_variable>
#include <deque>
#include <future>
#include <thread>

#include "answers.h"
#include "engine/core/subscription.h"

namespace Sandbox {

// What can go wrong with the server, as long as it is set. A test sets it on the server itself, anybody else
// by a command.
struct Trouble {
  FIELDS((int, ErrorCode),   // refuses the next call
         (int, HttpStatus),  // fails the next call or file
         (bool, BreakOff),   // ends the next reply in the middle of its body
         (int, Delay),       // before every reply, in milliseconds
         (float, Flaky),     // the share of calls and files that are lost, on their way there or back
         (bool, Silent),     // loses every call and file, as if the server were gone
         (bool, Late),       // knows that the game won't wait for its replies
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
    int port = 0;                // any free one
    std::string contentFolder;   // without one, there are no files
    std::string accountFile;     // without one, accounts end with the server
    std::string player = "new";  // who the first account is, see BecomeSamplePlayer
    // With a seed the same calls get the same replies, in whichever order those of one frame arrive.
    std::optional<int> seed;
    bool keepsClientTime = false;  // the clock is that of the calls' time stamps: it waits for the game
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
  DateTime Now() const {
    return _clientTime.value_or(_steadyZero + TimeSpan::FromSeconds(Time::Steady())) + _ahead;
  }

  // Carries out a command; anybody may post one to /command, as a JSON list of words. No trouble touches it.
  //   Maintenance true              or another field of Trouble; "well" ends all trouble
  //   fail World/ClearRoom          the next such call or file is lost, "before" or "after" the server acts
  //   fail World/ClearRoom garbled  the server acts, but its reply can't be read
  //   fail World/ClearRoom crashed  the server acts, but replies with HTTP 500
  //   refuse World/ClearRoom SYSTEM_ERROR
  //   flaky 0.05
  //   pass 3600                     seconds
  //   account                       gives it as JSON, and whether the client can't know all of it
  //   give Coin 500                 and all else that Shape does, also before the first sign-in
  // Throws for what it can't do.
  std::string Obey(const std::vector<std::string>& words);

 private:
  struct Reply {
    int status = 200;
    std::string body, type = "application/json";
    bool breakOff = false;
    int delay = 0;
  };
  struct Call {
    std::string method, path, body, session, version, timeStamp;
    std::promise<Reply> reply;
  };
  enum class Mishap { None, CallLost, ReplyLost, ReplyLate, ReplyGarbled, Crashed, Refused };
  struct Failure {
    std::string call;  // or the end of a file's path
    Mishap mishap = Mishap::None;
    ErrorCode code{};  // of a refusal
  };
  struct Listener;

  Reply Ask(Call call);
  Reply Answer(const Call& call);
  Reply AnswerCommand(const Call& call);
  // A call below "trial/" instead of "api/" is answered well, and leaves nothing behind.
  Reply AnswerTrial(const Call& call);
  Reply AnswerGame(const Call& call, const Failure& failure);
  Reply File(const std::string& path) const;
  std::string AnswerApi(const std::string& apiName, const Call& call, const Failure& failure);
  bool Knows(const std::string& apiName) const;
  void CheckVersion(const std::string& version) const;
  void FollowClientTime(const std::string& timeStamp);
  void SeedDice(const std::string& occasion);
  void PlanFailure(Failure failure);
  Failure FailureOf(const Call& call);

  std::string SignIn(std::string_view body);
  void OpenAccount();
  // Other players, for the rankings.
  void AddRivals(int count);
  int64_t NextAccountId() const;
  // The current one; where there is none, a new one that waits for the next member to sign in.
  Account& AccountAtHand();
  size_t AccountOf(const std::string& body, const std::string& session) const;
  // Of the current one. What throws leaves it as it is. False where nothing has changed.
  bool ChangeAccount(const std::function<void(Player&)>& change);
  void Save();

  Settings _settings;
  Answers _answers;
  std::vector<Account> _accounts;
  size_t _current = 0;
  std::map<int64_t, std::string> _sessions;  // by account
  TimeSpan _ahead;
  // What the computer's clock showed when the steady one began. The game's own goes on by that, too: both must
  // agree, whatever is done to the computer's meanwhile.
  DateTime _steadyZero = DateTime::LocalNow() - TimeSpan::FromSeconds(Time::Steady());
  std::optional<DateTime> _clientTime;
  std::map<std::string, int> _occasions;  // how often the dice were seeded for each

  std::vector<Failure> _failures;
  // Since the sign-in the account was changed by a command, or by a call whose reply was lost.
  bool _isClientBehind = false;
  bool _isUnsaved = false;

  std::mutex _mutex;
  std::condition_variable _arrival;
  std::deque<Call> _calls;
  bool _closed = false;

  int _port = 0;
  std::unique_ptr<Listener> _listener;
  ScopedSubscription _frames;
};

}  // namespace Sandbox
