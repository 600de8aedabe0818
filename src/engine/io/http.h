#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/task.h"

namespace engine {

// A POST goes to the address given, and once unless it may repeat. A GET follows redirects, but none from
// https to http.
struct HttpRequest {
  static constexpr int64_t usualMaxSize = 16 << 20;

  std::string url;
  std::vector<std::pair<std::string, std::string>> headers;
  std::optional<std::string> post;  // sent as it is; without it this is a GET
  double timeout = 0;               // seconds for the whole exchange; 0: no limit
  std::string file;                 // a good reply's body replaces this file instead of being kept in memory
  std::function<void(float)> onProgress;  // the part of the body that has arrived, once a frame
  int64_t maxSize = usualMaxSize;         // in bytes; a longer body is broken off
  int stallSeconds = 20;                  // for which next to nothing may arrive of a GET
  bool mayRepeat = false;  // a POST that does no harm if it comes twice: it can take a kept connection
};

struct HttpReply {
  int status = 0;       // 0: no reply, or one that broke off
  std::string body;     // as it arrived
  std::string error;    // says what went wrong; empty for a good reply
  bool hasLeft = true;  // something of the request was sent, so that the server may have acted on it

  bool Answered() const { return status != 0; }
  bool Good() const { return error.empty(); }
};

// An address that is none.
struct BadAddress : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
};

bool IsWebAddress(const std::string& address);

// Sends it, driven by the frame loop. Only a bad address, or a header with a line break, throws.
Task<HttpReply> SendHttp(HttpRequest request);

// Ends every exchange with Cancelled, as when the program quits.
void CancelHttp();

// For runs that don't keep to the real time: returns at once where nothing is under way, else when something
// has arrived or the seconds are over.
void WaitForHttp(double seconds);

// What may take long is on its way: an exchange without a time limit.
bool IsDownloading();

}  // namespace engine
