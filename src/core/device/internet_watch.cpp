#include "core/device/internet_watch.h"

#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "engine/io/http.h"
#include "framework/data/config/config.h"

namespace Korvane {
namespace {

constexpr double restSeconds = 5, patienceSeconds = 5;

class Prober {
 public:
  void Start() {
    _watches.Clear();
    Interval(restSeconds, Clock::Unscaled).Subscribe([this] { Probe(); }).AddTo(_watches);
    Device::Pauses()
        .Subscribe([this](bool isPaused) {
          _isAway = isPaused;
          ++_visit;
        })
        .AddTo(_watches);
  }
  void Stop() { _watches.Clear(); }

 private:
  void Probe() {
    auto config = Config::Instance();
    bool isAsking = _probe && !_probe.Done();
    if (_isAway || isAsking || !config || config->Network.BaseURL.empty()) return;
    _probe = ProbeAsync(config->Network.BaseURL, _visit);
  }
  Task<> ProbeAsync(std::string address, int visit) {
    auto reply = co_await SendHttp({.url = address, .timeout = patienceSeconds});
    // What was on its way while the application slept says nothing about the line.
    if (visit == _visit) Tell(reply.Answered());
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
