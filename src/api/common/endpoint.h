#pragma once

#include "framework/data/network/base_request.h"

// One call of the game server, declared once for the client and the server:
//
//   namespace Api::Team {
//   ENDPOINT(Edit, "Revenant/ModifyTeam",
//            REQUEST((int64_t, TeamIdx), (std::vector<int64_t>, Members)),
//            RESPONSE());
//   }
//
//   // Shared, and null only where the request's ErrorHandler took the error. Without a reply it throws.
//   auto response = co_await Team::Edit::Request{.TeamIdx = 3, .Members = {7, 8}}.ConnectAsync();
//
// BaseRequest::Connect tells what it throws. `Request::Response` and `Request::ApiName` lead from the request
// to the rest. A record that may be missing is a shared_ptr; a missing list is an empty one.
#define ENDPOINT(name, apiName, request, response) \
  ENDPOINT_WITH(ConnectAsync, true, name, apiName, request, response)

// An endpoint that is still sent after the daily reset. With every other call the client goes to the lobby
// instead, which would end a battle.
#define ENDPOINT_ACROSS_DAYS(name, apiName, request, response) \
  ENDPOINT_WITH(ConnectAsync, false, name, apiName, request, response)

#define REQUEST(...) __VA_OPT__(FIELDS_AFTER(::Tarsel::BaseRequest, __VA_ARGS__))
// A request that costs the player something, hands something out, or turns a lock. Where its reply is lost he has
// to log in anew before he goes on: he would pay twice, undo what he has done, or not see what he has got. A battle's
// calls are none of these, since the run stands still until the server has answered.
#define PAYING_REQUEST(...)                                                 \
  static constexpr ::Tarsel::IfLost WhenLost = ::Tarsel::IfLost::LogInAnew; \
  REQUEST(__VA_ARGS__)
// A request that sets something to what it names, however often it comes. Where its reply is lost the player can send
// it again, or log in anew: the client would go on showing what was set before.
#define SETTING_REQUEST(...)                                                  \
  static constexpr ::Tarsel::IfLost WhenLost = ::Tarsel::IfLost::AskToRepeat; \
  REQUEST(__VA_ARGS__)
#define RESPONSE(...) __VA_OPT__(FIELDS_AFTER(::Tarsel::BaseResponse, __VA_ARGS__))

#define ENDPOINT_WITH(operation, checksDay, name, apiName, request, response) \
  namespace name {                                                            \
  struct Response : ::Tarsel::BaseResponse {                                  \
    response                                                                  \
  };                                                                          \
  struct Request : ::Tarsel::BaseRequest {                                    \
    using Response = name::Response;                                          \
    static constexpr const char* ApiName = apiName;                           \
    template <class Reply = Response> /* compiled only where it is called */  \
    ::engine::Task<std::shared_ptr<Reply>> operation() const {                \
      return Connect<Reply>(*this, ApiName, false, checksDay);                \
    }                                                                         \
    request                                                                   \
  };                                                                          \
  }                                                                           \
  static_assert(true)
