#include "core/device/internet_watch.h"

#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "engine/io/http.h"
#include "framework/data/config/config.h"
#include "framework/data/network/lost_replies.h"

namespace Korvane {
namespace {

constexpr double restSeconds = 5, patienceSeconds = 5;
constexpr double trustSeconds = 25;  // in a line that has carried a reply

class Prober {
 public:
  void Start() {
    _watches.Clear();
    _trustedUntil = 0;
    Interval(restSeconds, Clock::Unscaled).Subscribe([this] { Probe(); }).AddTo(_watches);
    Device::Pauses()
        .Subscribe([this](bool isPaused) {
          _isAway = isPaused;
          ++_visit;
          _trustedUntil = 0;
        })
        .AddTo(_watches);
  }
  void Stop() { _watches.Clear(); }

 private:
  void Probe() {
    // The game's own calls tell as much as a probe.
    if (std::exchange(_answeredCalls, LostReplies::Answered()) != LostReplies::Answered()) Trust();
    auto config = Config::Instance();
    bool isAsking = _probe && !_probe.Done();
    if (_isAway || isAsking || IsTrusted() || !config || config->Network.BaseURL.empty()) return;
    _probe = ProbeAsync(config->Network.BaseURL, _visit);
  }
  Task<> ProbeAsync(std::string address, int visit) {
    auto reply = co_await SendHttp({.url = address, .timeout = patienceSeconds});
    // What was on its way while the application slept says nothing about the line.
    if (visit != _visit) co_return;
    if (reply.Answered()) {
      LostReplies::HoldLine();
      Trust();
    }
    Tell(reply.Answered());
  }

  void Trust() { _trustedUntil = Time::Now(Clock::Unscaled) + trustSeconds; }
  bool IsTrusted() const {
    return Device::Reachable().Value() == Reachability::Verified && LostReplies::HasLineHeldSince() &&
           Time::Now(Clock::Unscaled) < _trustedUntil;
  }

  // One that is lost may be chance. The player hears of the second.
  static void Tell(bool isAnswered) {
    auto& reachable = Device::Reachable();
    if (isAnswered)
      reachable.Set(Reachability::Verified);
    else
      reachable.Set(reachable.Value() == Reachability::Verified ? Reachability::Pending
                                                                : Reachability::Offline);
  }

  Subscriptions _watches;
  Task<> _probe;
  bool _isAway = false;
  int _visit = 0;  // of the player to the application
  int _answeredCalls = 0;
  double _trustedUntil = 0;
};

// Never destroyed: a probe may still end while the program's statics are going.
Prober& TheProber() {
  static auto* prober = new Prober();
  return *prober;
}

}  // namespace

void InternetWatch::Start() { TheProber().Start(); }
void InternetWatch::Stop() { TheProber().Stop(); }

}  // namespace Korvane
