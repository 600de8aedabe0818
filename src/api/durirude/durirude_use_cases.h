#pragma once

#include "api/durirude/durirude_endpoints.h"
#include "userdata/seasons/user_durirude_model.h"

namespace Api::Durirude {

namespace Info {
struct UseCase {
  // The tower in the current season; null where the call ended without a reply.
  static Task<std::shared_ptr<UserDurirudeModel>> ConnectAsync();
};
}  // namespace Info

namespace RankUserInfo {
struct Result {
  std::shared_ptr<Model::Durirude::DurirudeHero> Main, Sub;
};
struct UseCase {
  // The heroes of a ranked player; both null where the call ended without a reply.
  static Task<Result> ConnectAsync(int64_t targetPlayerId);
};
}  // namespace RankUserInfo

}  // namespace Api::Durirude
