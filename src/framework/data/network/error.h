#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "engine/reflect/json.h"
#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Tarsel {

struct CommonResponse {
  using AlertInfo = std::map<int, std::vector<int>>;  // by E_AlertType
  FIELDS((int64_t, UnixTime), (uint32_t, ResourceVersion), (uint32_t, MasterVersion),
         (AlertInfo, AlertInfoDic))
};

// What a failed request or download tells the reaction to it.
struct Error {
  FIELDS((uint32_t, Code), (std::string, Message), (std::shared_ptr<CommonResponse>, Common),
         (std::string, ToUrl), (std::string, DisplayMessage))
};

using ErrorHandler = std::function<void(const Error&)>;
// Whether to try again.
using RetryConfirmErrorHandler = std::function<Task<bool>(Error)>;

// The server answered with an error.
class RequestException : public std::runtime_error {
 public:
  RequestException(uint32_t code, const std::string& message) : std::runtime_error(message), _code(code) {}
  uint32_t Code() const { return _code; }

 private:
  uint32_t _code;
};

// A call failed, and the player has been told or asked already: the caller needs no reaction of its own.
class CompletedException : public std::runtime_error {
 public:
  explicit CompletedException(RequestException inner)
      : std::runtime_error(inner.what()), _inner(std::move(inner)) {}
  const RequestException& Inner() const { return _inner; }

 private:
  RequestException _inner;
};

// What follows where nobody knows whether a call has arrived.
enum class IfLost {
  Nothing,      // the player hasn't noticed it
  Tell,         // he hears that there is no reply
  AskToRepeat,  // it may have set something, and does no harm if it is sent again
  LogInAnew,    // it may have cost him something, or given it
};

// A call without a usable reply. Where nobody catches it, that follows.
struct LostReply {
  IfLost Next = IfLost::Tell;
};

// The server couldn't be reached, or the reply broke off.
struct NoReplyException : std::runtime_error, LostReply {
  explicit NoReplyException(const std::string& message, IfLost next = IfLost::Tell)
      : std::runtime_error(message), LostReply{next} {}
};

struct UnreadableReplyException : FormatError, LostReply {
  UnreadableReplyException(const FormatError& cause, IfLost next) : FormatError(cause), LostReply{next} {}
};

}  // namespace Tarsel
