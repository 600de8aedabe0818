/*
 * Queues each event, drops the oldest past a thousand, then publishes it to listeners.
 */
#include "core/analytics/outside_services.h"

namespace Korvane {

void OutsideServices::Track(std::string service, std::string name, Value values) {
  constexpr size_t kept = 1000;
  _sent.push_back({std::move(service), std::move(name), std::move(values)});
  if (_sent.size() > kept) _sent.pop_front();
  // A copy, as a listener that calls Track or Forget could remove the queued one.
  _onTrack.Publish(TrackedEvent(_sent.back()));
}

}  // namespace Korvane
