/*
 * Watches over a login and ends it. A timer sends keep-alive requests and looks for a new day, and
 * a watch on pauses leads back to the lobby after a long absence. Both subscriptions live in one
 * list, which a new login and ForgetAccount clear.
 */
#include "core/session/session.h"

#include "api/user/user_endpoints.h"
#include "core/analytics/outside_services.h"
#include "core/badges/game_red_dot_manager.h"
#include "core/util/project_util.h"
#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "framework/data/config/day_change.h"
#include "framework/data/save/save_data.h"
#include "framework/upward.h"
#include "userdata/repositories/repository_main.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

constexpr double keepAliveSeconds = 300;
constexpr double longPauseSeconds = 3600;

Subscriptions& Watches() {
  static Subscriptions watches;
  return watches;
}

Task<> KeepAliveAsync() {
  // Throws where a new day leads to the lobby, so the request below isn't sent then.
  Session::EndWithTheDay();
  Api::Front::KeepAlive::Request request;
  request.IsInBackground = true;
  co_await request.ConnectAsync();
}

void ReturnToLobby() {
  auto scene = ProjectUtil::CurrentSceneName();
  if (scene.empty() || scene == "ScEntry" || scene == "ScTitle" || scene == "ScDownload") return;
  // The first battle teaches the controls, and the lobby doesn't lead back to it.
  if (GameDataManager::Instance().TutorialIds.empty()) return;
  if (scene == "ScBattle") Session::AbandonBattle();
  MoveToLobby();
}

}  // namespace

void Session::CheckAliveApp() {
  Watches().Clear();
  Interval(keepAliveSeconds, Clock::Unscaled).Subscribe([] { KeepAliveAsync().Forget(); }).AddTo(Watches());
  // The time starts at the login, so a resume without a pause before it has a start to count from.
  // After exactly 3600 seconds the player stays, after 3601 the lobby follows.
  Device::Pauses()
      .Subscribe([leftAt = Time::Steady()](bool isPaused) mutable {
        if (isPaused)
          leftAt = Time::Steady();
        else if (Time::Steady() - leftAt > longPauseSeconds)
          ReturnToLobby();
      })
      .AddTo(Watches());
}

void Session::EndWithTheDay() {
  if (!HasDayChangedSinceLobby()) return;
  // A battle goes on over the change of the day, and so does a story, which would have to be read again.
  auto scene = ProjectUtil::CurrentSceneName();
  if (scene == "ScBattle" || scene == "ScDialogue") return;
  MoveToLobby();
  throw Cancelled();
}

void Session::ForgetAccount() {
  Watches().Clear();
  // The old data is replaced by an empty object before Initialize sets up the new one.
  GameDataManager::Instance() = {};
  GameDataManager::Instance().Initialize();
  GameRedDotManager::Instance().Initialize();
  RepositoryMain::Reset();
}

void Session::Delete() {
  // The title comes last, when neither the saves nor the memory hold the account.
  SaveDataManager::DeleteAll();
  ForgetAccount();
  OutsideServices::Track("attribution", "forget_device");
  MoveToTitle();
}

}  // namespace Korvane
