#pragma once

#include <concepts>
#include <memory>
#include <string>

#include "engine/core/stream.h"
#include "engine/io/http.h"
#include "framework/data/config/config.h"
#include "framework/data/network/error.h"
#include "framework/data/serializer/serializer.h"

namespace Tarsel {

ENUM(E_OsType, None, IOS, Android, Editor = 99);

// What all requests of a login share.
struct CommonRequest {
  FIELDS((int64_t, Uuid),  // the account
         (std::string, SessionToken), (std::string, ApplicationVersion, "1.7.0"), (uint32_t, ResourceVersion),
         (uint32_t, MasterVersion), (int64_t, UnixTime), (E_OsType, OS, E_OsType::Android))
};

struct HeaderData {
  int64_t PlayerID = 0;
  E_OsType OS = E_OsType::Android;
  std::string ApplicationVersion = "1.7.0";
};

struct BaseResponse {
  FIELDS((std::string, Version), (uint32_t, ErrorCode), (std::string, ErrorMessage))
};

// One call of the game server. Its fields are the body:
//
//   struct Request : BaseRequest {
//     FIELDS_AFTER(BaseRequest, (int, WorldId))
//     Task<std::shared_ptr<Response>> ConnectAsync() { return Connect<Response>(*this, "World/Enter"); }
//   };
struct BaseRequest {
  FIELDS((std::string, Version), (int64_t, AccountIdx))

  // Hears an error reply's code before anybody else; true ends the call without a response.
  std::function<bool(uint32_t code)> ErrorHandler;
  // The player doesn't notice it: no input is blocked, and no sign shows that it takes long.
  bool IsInBackground = false;
  // The player may go on meanwhile, but he sees if it takes long.
  bool LeavesInputFree = false;
  // Sent although the day has changed since the lobby: the player has watched an advert for it.
  bool IsAcrossDays = false;
  static constexpr IfLost WhenLost = IfLost::Tell;

  // The reply; null only where the request's own handler took the error. Throws CompletedException when the
  // player has been told of the failure, a LostReply when there is no reply or none that can be read, and
  // Cancelled where the client moves elsewhere instead: to the lobby as the day has changed, or to the title as the
  // player doesn't send a lost setting again.
  template <std::derived_from<BaseResponse> Response, std::derived_from<BaseRequest> Request>
  static Task<std::shared_ptr<Response>> Connect(Request request, std::string apiName,
                                                 bool useDebugUrl = false, bool isCheckChangeDay = false) {
    auto sent = std::make_shared<Request>(std::move(request));
    auto ifLost = sent->IsInBackground ? IfLost::Nothing : Request::WhenLost;
    bool checksDay = isCheckChangeDay && !sent->IsAcrossDays;
    Call call{std::move(apiName), useDebugUrl, checksDay, ifLost, sent, &TypeOf<Request>(), sent.get()};
    call.read = [](std::string_view bytes) -> std::shared_ptr<BaseResponse> {
      auto response = std::make_shared<Response>();
      Serializer().Read(bytes, TypeOf<Response>(), response.get());
      return response;
    };
    co_return std::static_pointer_cast<Response>(co_await Send(std::move(call)));
  }

  // Reactions to the server's error codes; a later one replaces the earlier. Where a code has both kinds, the
  // plain one counts. All calls share a retry's budget; a negative one has no end.
  static void AddErrorHandler(uint32_t code, Tarsel::ErrorHandler handler);
  static void AddErrorHandler(uint32_t code, RetryConfirmErrorHandler handler, int retryCount);
  static bool CheckForErrorHandler(uint32_t code);

  static void SetSerializer(std::shared_ptr<ISerializer> serializer);
  static CommonRequest& GetCommonRequest();
  static HeaderData& GetHeaderData();

  // Whether a call has been taking long: the current value, then one for each change of their number.
  static Stream<bool> Connecting();
  static bool IsConnecting();
  // A call is under way that the player has asked for; its reply may change what the account holds.
  static bool IsAwaitingReply();

 private:
  struct Call {
    std::string apiName;
    bool useDebugUrl, isCheckChangeDay;
    IfLost ifLost;
    std::shared_ptr<BaseRequest> request;
    const Type* type;
    const void* body;
    std::function<std::shared_ptr<BaseResponse>(std::string_view)> read;
  };

  static const ISerializer& Serializer();
  static Task<std::shared_ptr<BaseResponse>> Send(Call call);
  static Task<std::shared_ptr<BaseResponse>> SendOnce(Call call);
  static std::shared_ptr<BaseResponse> Read(const Call& call, const std::string& identity, std::string body);
  static HttpRequest Build(const Call& call);
};

}  // namespace Tarsel
