#pragma once

#include "api/user/user_endpoints.h"

namespace Korvane {

struct LoginUseCase {
  // Signs in and reads the whole account from the server, whatever was there before. A call that fails ends
  // it: then what was read so far stays. Null where the first request's ErrorHandler took the error.
  static Task<std::shared_ptr<Api::User::Login::Response>> LoginAsync();
  // The part of it that replaces the items.
  static Task<> ReadItemsAsync();
};

}  // namespace Korvane
