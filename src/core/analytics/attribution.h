#pragma once

#include <map>

#include "core/analytics/game_event_logger.h"
#include "data/enums/common_enums.h"
#include "engine/object/object.h"
#include "userdata/device/held_save_data.h"

namespace Korvane {

// Tells the attribution service which milestones players reach. Its events are named by tokens, and what they
// tell goes to the service's partners too. "revenue" and "currency" are what was paid.
class SDKAdjustEvent : public IGameEventLogger {
 public:
  void BattleResult(bool isClear) override;
  void ShopBuyIAP(const ShopProductPacket& product, const std::string& orderId) override;
  void LevelUp(int prevLevel, int level) override;
  void LogCustomEvent(const std::string& eventName, const std::string& key,
                      const std::string& value) override;
};

// A milestone that the install attribution hears of once for each installation.
struct InstallMilestone {
  std::string SaveKey;
  std::string EventName;
  std::map<std::string, std::string> Values;
};

InstallMilestone DLBCompletedAFEvt();
InstallMilestone GuestLoginAFEvt(std::string id);
InstallMilestone NickCreatedAFEvt(std::string nick);
InstallMilestone BattleTutorialEndAFEvt();
InstallMilestone TutorialEndAFEvt(int id);
InstallMilestone FeatureOpenedAFEvt(int id);
InstallMilestone StageClearAFEvt(int world);
InstallMilestone MenuClickedAFEvt(std::string name);
InstallMilestone MenuClickedAFEvt(E_Scene scene);

struct AppsFlyerLoggerData : HeldSaveData<AppsFlyerLoggerData> {
  static constexpr std::string_view SaveName = "Common.Analytics.AppsFlyer.AppsFlyerLoggerData";
  using Events = std::map<std::string, bool>;
  FIELDS((Events, SavedEvents))
};

struct AppsFlyerEventLogger {
  static void EventOccured(const InstallMilestone& evt);
};

// Starts the install attribution, once; it stands in the first scene.
class AppsFlyerController : public Component {
  COMPONENT(AppsFlyerController, Component)
 protected:
  void OnCreated() override;
};

}  // namespace Korvane
