/*
 * Carries out the player's changes to name, profile and lobby hero, and reads the season pass.
 * Each change goes to the server first; only with a response is the account model altered and then
 * saved through UserDataUseCase, so a refused change leaves the local account as it was.
 */
#include "api/user/user_use_cases.h"

#include "api/common/reply_steps.h"
#include "api/upward.h"
#include "framework/data/config/server_time.h"
#include "userdata/state/game_data_manager.h"

namespace Api::User {
namespace {

// Saves the whole account, so changes made to the model before this call are stored along with the
// name.
void Rename(UserDataModel& account, std::string name, int64_t nicknameChangeRemainTime) {
  account.SetUserName(std::move(name));
  account.UpdateNickNameRemainTimeStamp(ServerTime::RemainTimeToNow(nicknameChangeRemainTime));
  UserDataUseCase().Update(account);
}

}  // namespace

Task<> SetNickName::UseCase::ConnectAsync(std::string nickName) {
  auto response = co_await Request{.Nickname = nickName}.ConnectAsync();
  if (!response) co_return;
  // Without a header there is no model to rename, but the account still counts as registered.
  if (auto account = GetHeaderUserModel()) Rename(*account, nickName, response->NicknameChangeRemainTime);
  GameDataManager::Instance().IsRegister = true;
}

Task<> ChangeNickName::UserCase::ConnectAsync(std::string nickName, AccountPtr account) {
  auto response = co_await Request{.Nickname = nickName}.ConnectAsync();
  if (!response) co_return;
  // Comes before Rename, whose single save then covers the balance too.
  account->UpdateFreeGem(response->MoonStone);
  Rename(*account, nickName, response->NicknameChangeRemainTime);
  SetUserProperty("nick_name", nickName);
}

Task<> EditProfile::UseCase::ConnectAsync(AccountPtr account, int imageId, int frameId) {
  if (!co_await Request{.ImageId = imageId, .FrameId = frameId}.ConnectAsync()) co_return;
  account->UpdateProfileImage(imageId);
  account->UpdateProfileFrame(frameId);
  UserDataUseCase().Update(*account);
}

Task<> LobbyHero::UseCase::ConnectAsync(int heroGroupKey, AccountPtr account) {
  if (!co_await Request{.TargetIdx = heroGroupKey}.ConnectAsync()) co_return;
  account->UpdateShowWindowHero(heroGroupKey);
  UserDataUseCase().Update(*account);
}

Task<> SeasonPass::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response || response->Data.empty()) co_return;
  // With remaining times of 0, 50 and 90 the second pass is taken. If none is running the first
  // one is stored, which exists because an empty list has already returned.
  auto running = std::ranges::find_if(response->Data, [](auto& pass) { return pass.RamainTime > 0; });
  StoreSeasonPass(running == response->Data.end() ? response->Data.front() : *running);
  UpdateSeasonPassBadge();
}

}  // namespace Api::User
