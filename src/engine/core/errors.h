#pragma once

#include <stdexcept>

namespace engine {

// Ends a wait that can no longer be fulfilled: its object, stream, tween or animator is gone. It unwinds
// the waiting coroutine, passes on to whoever awaits that one, and is never logged.
struct Cancelled : std::exception {
  const char* what() const noexcept override { return "cancelled"; }
};

// A destroyed or missing object was used.
struct MissingObject : std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace engine
