#pragma once

#include "framework/data/network/base_request.h"

// The envelope of the older interface, whose player is named by a text. Today's calls have none.
namespace Api::Common {

struct CommonRequest {
  FIELDS((std::string, Uuid), (std::string, SessionToken), (std::string, ApplicationVersion),
         (uint32_t, ResourceVersion), (uint32_t, MasterVersion), (int64_t, UnixTime), (E_OsType, OS))
};

// These two have the framework's form.
using CommonResponse = Tarsel::CommonResponse;
using Error = Tarsel::Error;

struct BaseRequest {
  FIELDS((std::shared_ptr<CommonRequest>, Common))
};

struct BaseResponse {
  FIELDS((std::shared_ptr<CommonResponse>, Common, std::make_shared<CommonResponse>()))
};

}  // namespace Api::Common
