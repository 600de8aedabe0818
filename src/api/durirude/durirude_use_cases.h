#pragma once

#include "api/durirude/durirude_endpoints.h"
#include "userdata/seasons/user_durirude_model.h"

namespace Api::Durirude {

namespace Info {
struct UseCase {
  // The tower in the current season; null where the request's ErrorHandler took the error.
  static Task<Shared<UserDurirudeModel>> ConnectAsync();
  // The player has seen last season's rewards: however often the server tells of them, they don't come again.
  static void NoteRewardsSeen();
};
}  // namespace Info

namespace RankUserInfo {
struct Result {
  std::shared_ptr<Model::Durirude::DurirudeHero> Main, Sub;
};
struct UseCase {
  // The heroes of a ranked player; both null where the request's ErrorHandler took the error.
  static Task<Result> ConnectAsync(int64_t targetPlayerId);
};
}  // namespace RankUserInfo

}  // namespace Api::Durirude
