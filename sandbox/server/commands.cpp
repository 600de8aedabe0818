/*
 * Carries out one command given as a list of words: it plans failures of calls, sets troubles,
 * passes time, adds rivals, and reports or reshapes the account. The branches are tried in order,
 * and words that fit none of them go to Shape. Only the account report returns text.
 */
#include "game_server.h"
#include "shaping.h"

namespace Sandbox {
namespace {

struct AccountReport {
  FIELDS((Sandbox::Account, Account), (bool, IsClientBehind))
};

bool IsTrouble(std::string_view name) {
  return std::ranges::any_of(engine::TypeOf<Trouble>().fields(),
                             [&](auto& field) { return field.name == name; });
}

}  // namespace

std::string GameServer::Obey(const std::vector<std::string>& words) {
  auto is = [&](std::string_view verb, size_t count) { return words.size() == count && words[0] == verb; };
  if (is("well", 1)) {
    trouble = {};
    _failures.clear();
  } else if (is("fail", 2) || (is("fail", 3) && words[2] == "before")) {
    PlanFailure({words[1], Mishap::CallLost});
  } else if (is("fail", 3) && words[2] == "after") {
    PlanFailure({words[1], Mishap::ReplyLost});
  } else if (is("fail", 3) && words[2] == "garbled") {
    PlanFailure({words[1], Mishap::ReplyGarbled});
  } else if (is("fail", 3) && words[2] == "crashed") {
    PlanFailure({words[1], Mishap::Crashed});
  } else if (is("refuse", 3)) {
    // The code is parsed before anything is planned, so an unknown one leaves _failures as it was.
    auto code = TryParseEnum<ErrorCode>(words[2]);
    if (!code) throw std::invalid_argument(words[2] + " is no ErrorCode");
    PlanFailure({words[1], Mishap::Refused, *code});
  } else if (is("flaky", 2)) {
    trouble.Flaky = std::stof(words[1]);
  } else if (is("pass", 2)) {
    PassTime(TimeSpan::FromSeconds(std::stod(words[1])));
  } else if (is("rivals", 2)) {
    AddRivals(std::stoi(words[1]));
  } else if (is("account", 1)) {
    // The report has its own Account, so PassTime works on that copy.
    AccountReport report{AccountAtHand(), _isClientBehind};
    Player(report.Account, Now(), _accounts).PassTime();
    return ToJson(report);
  } else if (words.size() == 2 && IsTrouble(words[0])) {
    // Fields are found by reflection, so a new field of Trouble becomes a command without a change
    // here.
    ReadValue(Value::Members{{words[0], Value(words[1])}}, engine::TypeOf<Trouble>(), &trouble);
  } else if (words.size() > 1 && words[0] == "quietly") {
    // The inner command may set the flag, so its old value is put back. The inner command's text
    // is dropped.
    bool wasBehind = _isClientBehind;
    Obey({words.begin() + 1, words.end()});
    _isClientBehind = wasBehind;
  } else {
    AccountAtHand();
    ChangeAccount([&](Player& player) { Shape(player, words); });
    _isClientBehind = true;
  }
  return "";
}

void GameServer::PlanFailure(Failure failure) {
  // Only a name with a slash and no dot must be a known call: "a/b" is checked, "a.b" and "ab" are
  // not.
  bool isFile = failure.call.find('.') != failure.call.npos || failure.call.find('/') == failure.call.npos;
  if (!isFile && !Knows(failure.call)) throw std::invalid_argument("there is no call " + failure.call);
  _failures.push_back(std::move(failure));
}

}  // namespace Sandbox
