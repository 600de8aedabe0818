#pragma once

#include <deque>

#include "engine/core/stream.h"
#include "engine/reflect/value.h"
#include "framework/framework.h"

namespace Korvane {

// What a service outside the game was told.
struct TrackedEvent {
  std::string service;
  std::string name;  // of the event, or what the service should do, such as "start" or "set_user"
  Value values;
};

// Analytics, attribution and the like. Their libraries belong to a phone's shell, which listens here; without
// one, the events are only kept for a look.
struct OutsideServices {
  static void Track(std::string service, std::string name, Value values = {});
  // The last thousand.
  static const std::deque<TrackedEvent>& Sent() { return _sent; }
  static Stream<TrackedEvent> OnTrack() { return _onTrack; }
  static void Forget() { _sent.clear(); }

 private:
  inline static std::deque<TrackedEvent> _sent;
  inline static Subject<TrackedEvent> _onTrack;
};

}  // namespace Korvane
