/*
 * Takes the player from a tap to the game: anonymous sign-in, login to the game's server, a check
 * for newer files, then the download scene or FirstScene. _loginCommonResponse is set once the
 * login has succeeded, so a later tap skips straight to FileDownload. OnStarted resets what an
 * earlier session left behind, and FinishOpenAsync reads the list of servers again each time the
 * title has opened.
 */
#include "scenes/start/sc_title_presenter.h"

#include <sys/utsname.h>

#include "api/user/user_endpoints.h"
#include "common/navigation/scene_move.h"
#include "core/analytics/analytics.h"
#include "core/analytics/outside_services.h"
#include "core/app.h"
#include "core/session/session.h"
#include "data/enums/error_code.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/server_time.h"
#include "framework/data/network/lost_replies.h"
#include "master/master_updater.h"
#include "scenes/start/app_start.h"
#include "scenes/start/first_scene.h"
#include "userdata/account/user_data_model.h"
#include "userdata/device/user_account.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_SCENE(ScTitlePresenter);

namespace {

void ActivateFacebook() {
  OutsideServices::Track("social-network", "activate_app",
                         Value::Members{{"collect_advertiser_id", true}, {"log_app_events", true}});
  LogTrace("[SDK] Facebook App Activation 보냄");
}

std::string DeviceModel() {
  utsname system{};
  // uname returns 0 on success; the text is then system and machine, such as "Linux aarch64".
  return uname(&system) == 0 ? fmt::format("{} {}", system.sysname, system.machine) : "unknown";
}

// Nobody waits for the answer.
void AskForNotifications() {
  OutsideServices::Track("system", "request_permission",
                         Value::Members{{"permission", "android.permission.POST_NOTIFICATIONS"}});
}

}  // namespace

void ScTitlePresenter::OnStarted() {
  Analytics::Firebase.Initialize();
  Analytics::InitializeAdjust();
  Analytics::InitializeThinkingData();
  GameDataManager::Instance().Initialize();
  UserGameSaveData::Instance().ChangeData();
  LostReplies::Clear();
  ServerTime::EnterLobbyTime = DateTime();  // no change of the day before the lobby
  // Tied to the scene, so the two events are dropped if it goes within the half second.
  Timer(0.5)
      .Subscribe([] {
        ActivateFacebook();
        OutsideServices::Track("game-analytics", "start");
      })
      .AddTo(*this);
}

Task<> ScTitlePresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  _view->Initialize(App::Version());
  OnTap(_view->OnClickStart(), this, &ScTitlePresenter::StartGameAsync);
}

Task<> ScTitlePresenter::FinishOpenAsync() {
  co_await ScenePresenterBase::FinishOpenAsync();
  co_await ReadServerListAsync();
}

// Whatever ends it, the player can press the button again.
Task<> ScTitlePresenter::StartGameAsync() {
  // Both holds last as long as this coroutine, so a return or an exception lets go of them and the
  // button works again.
  auto block = HoldInput();
  auto sign = HoldLoadingSign();

  if (_loginCommonResponse) {
    auto user = UserDataUseCase().GetModel();
    co_return co_await FileDownload(user ? user->UserName() : "");
  }
  auto userInfo = co_await SignInAsync();
  if (!userInfo) {
    // Released by hand before the message is awaited, since the player must be able to close it.
    sign.Dispose();
    block.Release();
    co_return co_await Ui::TellAsync("SYSTEM_ERROR_SIGN_IN");
  }
  AskForNotifications();
  AppsFlyerEventLogger::EventOccured(GuestLoginAFEvt(userInfo->memberid));
  co_await LoginAsync(*userInfo);
}

Task<std::optional<NUserInfo>> ScTitlePresenter::SignInAsync() {
  try {
    co_await Analytics::Firebase.WaitUntilInitialized();
    co_return co_await SignInAnonymously();
  } catch (const std::exception& error) {
    // Any failure becomes an empty result, which StartGameAsync tells the player in one message.
    LogError("Firebase Login Error : {}", error.what());
  }
  co_return std::nullopt;
}

Task<> ScTitlePresenter::LoginAsync(NUserInfo userInfo) {
  Api::User::GetAuthInfo::Request request;
  request.DeviceModel = DeviceModel();
  request.Region = "DEV2";
  request.StoreType = StoreType::Google;
  request.VID = userInfo.memberid;
  request.VenderType = guestLogin;
  request.SessionKey = userInfo.token;
  // Claims the error only for a refused session key while a former token is left to try; other
  // errors aren't taken over. The reference to userInfo holds across the waits because the
  // coroutine owns that parameter.
  request.ErrorHandler = [&userInfo](uint32_t code) {
    auto error = static_cast<ErrorCode>(code);
    return error == ErrorCode::SYSTEM_INVALID_SESSION_KEY && !userInfo.formerToken.empty();
  };
  auto response = co_await request.ConnectAsync();
  if (!response) {
    // The exchange empties formerToken, so the handler claims nothing the second time and there is
    // one retry at most. The token that was accepted also stays in userInfo for the steps below.
    request.SessionKey = userInfo.token = std::exchange(userInfo.formerToken, "");
    response = co_await request.ConnectAsync();
  }

  auto& common = BaseRequest::GetCommonRequest();
  // Stores the new account and compares it with the former one in a single step. Only a different
  // account clears the session and the main menu.
  if (std::exchange(common.Uuid, response->AccountIdx) != response->AccountIdx) {
    Session::ForgetAccount();
    App::MainMenu = nullptr;  // its header shows whoever played before
  }
  common.SessionToken = userInfo.token;
  UserAccount account;
  account.Uuid = response->AccountIdx;
  account.GamePotMemberId = userInfo.memberid;
  account.Email = userInfo.email;
  account.Save();
  UserGameSaveData::Instance().BelongTo(response->AccountIdx);

  // Set after the replies have been read, so a login that throws leaves it empty and the next tap
  // signs in anew.
  _loginCommonResponse = {.ResourceVersion = common.ResourceVersion, .MasterVersion = common.MasterVersion};
  if (!response->Nickname.empty()) RepositoryMain::Instance().User.Set({.Nickname = response->Nickname});
  co_await FileDownload(response->Nickname);
}

Task<> ScTitlePresenter::FileDownload(std::string nickName) {
  // Needs _loginCommonResponse to be set, which both callers see to.
  auto [masterVersion, resourceVersion] =
      std::pair(_loginCommonResponse->MasterVersion, _loginCommonResponse->ResourceVersion);
  LogInfo("Server => MasterVersion : {}, ResourceVersion : {}", masterVersion, resourceVersion);
  // Both lists must be current before NeedUpdateFiles is asked below. When either can't be had,
  // the player stays on the title.
  if (!co_await AssetServices::Bundles->UpdateResourceListAsync(resourceVersion)) co_return;
  if (!co_await App::MasterUpdater->UpdateMasterListAsync()) co_return;
  // One outdated file of either kind is enough for the download scene, which goes on to FirstScene
  // by itself.
  if (!AssetServices::Bundles->NeedUpdateFiles().empty() || !App::MasterUpdater->NeedUpdateFiles().empty()) {
    SceneMove::ToDownload(masterVersion, resourceVersion);
    co_return;
  }
  co_await FirstScene::MoveAsync(std::move(nickName), _prologueFileName);
}

}  // namespace Korvane
