#include "core/analytics/analytics.h"

#include "core/analytics/outside_services.h"
#include "engine/io/device.h"
#include "framework/data/config/server_time.h"
#include "userdata/account/user_data_model.h"
#include "userdata/device/user_account.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

using Values = Value::Members;
constexpr const char* firstOpenToken = "b7wq2n";
constexpr const char* registrationToken = "n5ke8r";

struct FirstOpen : SaveData<FirstOpen> {
  static constexpr std::string_view SaveName = "Korvane.Core.FirstOpen";
  FIELDS((bool, IsSent))
};

void Set(Values& values, std::string name, Value value) {
  values.emplace_back(std::move(name), std::move(value));
}

}  // namespace

void Analytics::InitializeAdjust() {
  OutsideServices::Track("attribution", "start");
  if (FirstOpen::IsExist()) return;
  AdjustEventLogger.LogCustomEvent(firstOpenToken, "first_open", "ok");
  FirstOpen sent;
  sent.IsSent = true;
  sent.Save();
}

void Analytics::InitializeThinkingData() { OutsideServices::Track("event-analytics", "start"); }

void Analytics::SetRegistrationEventTD(int totalLoginDay) {
  auto account = UserAccount::Load();
  ThinkingDataEventLogger.Login(account.GamePotMemberId);
  auto user = UserDataUseCase().GetModel();
  auto team = UserTeamUseCase().GetModel(WorldType::Gloomrift);
  auto world = UserWorldInfoUseCase().LatestOpenWorld();
  auto now = ServerTime::NowDateTime().Format("yyyy-MM-dd HH:mm:ss");
  bool isNew = GameDataManager::Instance().IsRegister;

  Values ofUser, ofEvents;  // the latter go with every later event
  if (isNew) {
    for (auto* values : {&ofUser, &ofEvents}) {
      Set(*values, "channel", "computer");
      Set(*values, "account", account.Uuid);
      Set(*values, "nick_name", user ? user->UserName() : "");
    }
    Set(ofUser, "device_id", Device::Id());
    Set(ofUser, "register_time", now);
  }
  auto worldId = world ? std::to_string(world->WorldId) : "";
  Set(ofUser, "first_login_time", now);
  Set(ofUser, "total_login_day", totalLoginDay);
  if (team) Set(ofEvents, "current_power", team->GetTotalBattlePower());
  for (auto* values : {&ofUser, &ofEvents}) {
    Set(*values, "current_rank", user ? user->Level : 0);
    Set(*values, "current_main_id", worldId);
    Set(*values, "current_gold", user ? user->Gold : 0);
    Set(*values, "current_moonstone", user ? user->FreeGem : 0);
    Set(*values, "current_onyx", user ? user->PayGem : 0);
  }
  OutsideServices::Track("event-analytics", "set_user", std::move(ofUser));
  OutsideServices::Track("event-analytics", "set_super_properties", std::move(ofEvents));
  if (isNew) OutsideServices::Track("event-analytics", "ta_register");
}

void Analytics::SetRegistrationEventAdjust() {
  if (GameDataManager::Instance().IsRegister)
    AdjustEventLogger.LogCustomEvent(registrationToken, "registration", "ok");
}

}  // namespace Korvane
