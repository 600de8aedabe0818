#pragma once

#include "api/common/reward_intake.h"
#include "api/user/user_endpoints.h"

namespace Api::User {

namespace SetNickName {
struct UseCase {
  // The first name of a new account.
  static Task<> ConnectAsync(std::string nickName);
};
}  // namespace SetNickName

namespace ChangeNickName {
struct UserCase {
  static Task<> ConnectAsync(std::string nickName, AccountPtr account);
};
}  // namespace ChangeNickName

namespace EditProfile {
struct UseCase {
  static Task<> ConnectAsync(AccountPtr account, int imageId, int frameId);
};
}  // namespace EditProfile

namespace LobbyHero {
struct UseCase {
  static Task<> ConnectAsync(int heroGroupKey, AccountPtr account);
};
}  // namespace LobbyHero

namespace SeasonPass {
struct UseCase {
  // Reads the pass and how much of it was claimed.
  static Task<> ConnectAsync();
};
}  // namespace SeasonPass

}  // namespace Api::User
