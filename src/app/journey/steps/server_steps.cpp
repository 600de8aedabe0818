/*
 * Lets a journey command the sandbox's server: make trouble, change the account or move the clock.
 * TellServer passes a line on as it stands, while the steps for delay and time also act on the
 * client. Everything goes through TryCommandAsync, which sends one request and tells a server that
 * takes no commands from one that refuses. CommandServerAsync makes the former a failure too, and
 * HealServerAsync lets it pass.
 */
#include "app/journey/journey.h"
#include "app/journey/laws/purse_law.h"
#include "app/journey/steps/sandbox_commands.h"
#include "engine/io/http.h"
#include "engine/io/http_lockstep.h"
#include "engine/reflect/json.h"
#include "framework/data/config/config.h"
#include "framework/data/config/server_time.h"

namespace Korvane {
namespace {

Task<> TellServer(Step step) {
  // The account is about to change without the client's doing. "server quietly set" has "quietly"
  // as this word and so skips the call.
  if (step.Word(1) == "give" || step.Word(1) == "set") DistrustBalances();
  // All but the first word is sent: "server give hero 3 1" becomes give, hero, 3, 1.
  co_await CommandServerAsync(step, {step.words.begin() + 1, step.words.end()});
}

// The server itself would sleep on the wall's time.
void DelayReplies(const Step& step) { SetHttpDelay(step.Number(2) / 1000); }

// "90s", "5m", "24h" or "7d".
double SecondsIn(const Step& step, const std::string& span) {
  static const std::map<char, double> units = {{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
  auto count = span.empty() ? std::nullopt : NumberIn(span.substr(0, span.size() - 1));
  // An empty span has no count, and that is asked first, because back() must not be called on an
  // empty string. "5m" gives 5 * 60 = 300.
  if (!count || !units.contains(span.back())) step.Fail("a time is written like 90s, 5m, 24h or 7d");
  return *count * units.at(span.back());
}

// The client's copy of the server's clock moves too, as when the device has slept for so long.
Task<> PassServerTime(Step step) {
  double seconds = SecondsIn(step, step.Word(2));
  co_await CommandServerAsync(step, {"pass", std::to_string(seconds)});
  // Comes after the command, which fails the step if refused, so the client's clock doesn't run
  // ahead alone.
  ServerTime::SetNow(ServerTime::Now() + TimeSpan::FromSeconds(seconds).Ticks);
}

[[maybe_unused]] const bool serverSteps = AddSteps({
    {"server well", &HealServerAsync},
    {"server Delay NUMBER", AtOnce(&DelayReplies)},
    {"server Maintenance|BreakOff|Silent true|false", &TellServer},
    {"server ErrorCode|HttpStatus|flaky NUMBER", &TellServer},
    {"server RequiredVersion VERSION", &TellServer},
    {"server fail CALL", &TellServer},
    {"server fail CALL before|after|garbled|crashed", &TellServer},
    {"server refuse CALL CODE", &TellServer},
    {"server pass TIME", &PassServerTime},
    {"server give|note WHAT NUMBER", &TellServer},
    {"server give hero|equipment|rewards NUMBER NUMBER", &TellServer},
    {"server set WHAT VALUE", &TellServer},
    {"server quietly set WHAT VALUE", &TellServer},
    {"server fill heroes|equipment", &TellServer},
    {"server team NUMBER NUMBER", &TellServer},
    {"server team NUMBER", &TellServer},
    {"server clear WORLD", &TellServer},
    {"server mail|rivals NUMBER", &TellServer},
    {"server mail others", &TellServer},
    {"server use up", &TellServer},
});

}  // namespace

Task<std::optional<std::string>> TryCommandAsync(Step step, std::vector<std::string> words) {
  co_await step.WaitFor([] { return Config::Instance() != nullptr; });
  auto address = Config::Instance()->ConnectionInfoUrl;
  // Cuts off what follows the last slash, so that "command" takes its place.
  address.resize(address.rfind('/') + 1);
  HttpAtOnce atOnce;  // no trouble of the line touches a command
  // There must be no co_await from here on: atOnce is in force until the return, and a pause would
  // let other code run under it.
  auto reply = SendHttp({.url = address + "command",
                         .headers = {{"TimeStamp", std::to_string(DateTime::LocalNow().Ticks)}},
                         .post = ToJson(words)})
                   .Get();
  constexpr int notFound = 404;
  if (reply.status == notFound) co_return std::nullopt;
  // A server that answered gives its own reason in the body. Without an answer there is only the
  // error of the connection.
  if (!reply.Good()) step.Fail(reply.Answered() ? reply.body : reply.error);
  co_return std::move(reply.body);
}

Task<std::string> CommandServerAsync(Step step, std::vector<std::string> words) {
  auto reply = co_await TryCommandAsync(step, std::move(words));
  if (!reply) step.Fail("this server takes no commands");
  co_return *std::move(reply);
}

Task<> HealServerAsync(Step step) {
  // The delay is kept on the client, so no command to the server could end it.
  SetHttpDelay(0);
  co_await TryCommandAsync(step, {"well"});
}

}  // namespace Korvane
