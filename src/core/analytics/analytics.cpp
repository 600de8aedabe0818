/*
 * Starts the attribution and event services and tells them who plays. Everything goes out through
 * OutsideServices::Track, directly or by way of the static loggers, with the fields gathered in
 * lists of names and values. The registration methods rely on GameDataManager's IsRegister to tell
 * a new account from a returning one, and report what the user, team and world models hold at the
 * moment of the call. The first-open event depends on a saved record instead.
 */
#include "core/analytics/analytics.h"

#include <ctime>

#include "core/analytics/outside_services.h"
#include "core/analytics/service_settings.h"
#include "engine/io/device.h"
#include "framework/data/config/server_time.h"
#include "framework/data/network/base_request.h"
#include "userdata/account/user_data_model.h"
#include "userdata/device/user_account.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

using Values = Value::Members;

struct FirstOpen : SaveData<FirstOpen> {
  static constexpr std::string_view SaveName = "Korvane.Core.FirstOpen";
  FIELDS((bool, IsSent))
};

// Hours from UTC, without summer time.
int ZoneOffset() {
  // tm_gmtoff includes summer time, so an hour is taken off while that is in force: 7200 seconds
  // with tm_isdst 1 gives 2 - 1 = 1. A negative tm_isdst, which means unknown, counts as no summer
  // time.
  auto now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return static_cast<int>(local.tm_gmtoff / 3600) - (local.tm_isdst > 0 ? 1 : 0);
}

// Appends without looking for names already present, so the lists joined here need distinct names.
Values Joined(Values values, const Values& others) {
  std::ranges::copy(others, std::back_inserter(values));
  return values;
}

}  // namespace

void Analytics::InitializeAdjust() {
  auto& settings = ServiceSettings::Instance();
  OutsideServices::Track("attribution", "start",
                         Values{{"app_token", settings.AttributionAppToken},
                                {"environment", "production"},
                                {"log_level", "info"},
                                {"open_deferred_links", true}});
  // The record's existence alone stops a second event; IsSent is not looked at here. It is saved
  // after the event has been handed over.
  if (FirstOpen::IsExist()) return;
  AdjustEventLogger.LogCustomEvent(settings.FirstOpenToken, "first_open", "ok");
  FirstOpen sent;
  sent.IsSent = true;
  sent.Save();
}

void Analytics::DeferredDeeplinkCallback(const std::string& deeplinkURL) {
  LogInfo("Deferred deeplink reported!");
  if (deeplinkURL.empty())
    LogInfo("Deeplink URL is null!");
  else
    LogInfo("Deeplink URL: {}", deeplinkURL);
}

void Analytics::InitializeThinkingData() {
  auto& settings = ServiceSettings::Instance();
  OutsideServices::Track(
      "event-analytics", "start",
      Values{{"app_id", settings.EventAnalyticsAppId},
             {"receiver", settings.EventAnalyticsReceiver},
             {"automatic_events", Value::List{"app_start", "app_end", "app_crash", "app_install"}}});
}

void Analytics::SetRegistrationEventTD(int totalLoginDay) {
  auto account = UserAccount::Load();
  ThinkingDataEventLogger.Login(account.GamePotMemberId);
  auto user = UserDataUseCase().GetModel();
  auto team = UserTeamUseCase().GetModel(WorldType::Gloomrift);
  auto world = UserWorldInfoUseCase().LatestOpenWorld();
  auto now = ServerTime::NowDateTime().Format("yyyy-MM-dd HH:mm:ss");
  bool isNew = GameDataManager::Instance().IsRegister;

  Values ofUser, ofEvents;  // the latter go with every later event
  // For a returning player both lists are still empty after this block, so the registration values
  // are not sent again on later logins.
  if (isNew) {
    ofEvents = {{"channel", EnumName(BaseRequest::GetHeaderData().OS)},
                {"account", account.Uuid},
                {"nick_name", user ? user->UserName() : ""}};
    ofUser =
        Joined(ofEvents,
               {{"device_id", Device::Id()}, {"register_time", now}, {"register_zone_offset", ZoneOffset()}});
  }
  // A missing user or world turns into 0 or an empty text, while a missing team leaves
  // current_power out altogether.
  Values current{{"current_rank", user ? user->Level : 0},
                 {"current_main_id", world ? std::to_string(world->WorldId) : ""},
                 {"current_gold", user ? user->Gold : 0},
                 {"current_moonstone", user ? user->FreeGem : 0},
                 {"current_onyx", user ? user->PayGem : 0}};
  ofUser = Joined(Joined(ofUser, current), {{"first_login_time", now}, {"total_login_day", totalLoginDay}});
  ofEvents = Joined(ofEvents, current);
  if (team) ofEvents.emplace_back("current_power", team->GetTotalBattlePower());
  OutsideServices::Track("event-analytics", "set_user", std::move(ofUser));
  // Set before ta_register, so that this event already carries them.
  OutsideServices::Track("event-analytics", "set_super_properties", std::move(ofEvents));
  if (isNew) OutsideServices::Track("event-analytics", "ta_register");
}

void Analytics::SetRegistrationEventAdjust() {
  if (GameDataManager::Instance().IsRegister)
    AdjustEventLogger.LogCustomEvent(ServiceSettings::Instance().RegistrationToken, "registration", "ok");
}

}  // namespace Korvane
