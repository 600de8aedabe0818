/*
 * Reports battles, purchases, level-ups and one-time milestones to two attribution services.
 * SDKAdjustEvent picks a token for the kind of event and sends it through Attribute, which wraps
 * the parameters. The functions ending in AFEvt only build an InstallMilestone;
 * AppsFlyerEventLogger::EventOccured sends it and remembers its key in AppsFlyerLoggerData, so
 * that a milestone already recorded is skipped. AppsFlyerController starts that second service
 * when the first such component is created.
 */
#include "core/analytics/attribution.h"

#include "core/analytics/battle_summary.h"
#include "core/analytics/outside_services.h"
#include "core/analytics/service_settings.h"
#include "data/packets/shop_packets.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Korvane {
namespace {

using Values = Value::Members;

// The service hands the one set of parameters back to our server, and the other on to its partners.
void Attribute(const std::string& token, const Values& parameters, Values revenue = {}) {
  // Fields passed in revenue stay at the top level, beside "callback" and "partner", which hold
  // the same parameters.
  revenue.emplace_back("callback", parameters);
  revenue.emplace_back("partner", parameters);
  OutsideServices::Track("attribution", token, std::move(revenue));
}

// Of a floor whose victories have an event of their own; empty for any other.
std::string MilestoneToken(int world, int stage) {
  struct Milestone {
    int world, stage;  // 0: any other
    const char* token;
  };
  // The first match wins, so the row with stage 0 must stay behind the other rows of its world.
  // World 5, stage 2 finds its own row, stage 4 falls to the 0 row, and world 3, stage 5 finds
  // none.
  static constexpr Milestone milestones[] = {{3, 4, "t5xr2e"}, {4, 3, "w8nq4s"}, {5, 1, "e7vz1k"},
                                             {5, 2, "y2pw6m"}, {5, 3, "c9kx3v"}, {5, 0, "r4me8t"},
                                             {6, 1, "z6tq1w"}, {7, 1, "m2yx7c"}};
  for (auto& milestone : milestones)
    if (milestone.world == world && (milestone.stage == stage || milestone.stage == 0))
      return milestone.token;
  return "";
}

std::string StorehouseToken(int group) {
  switch (static_cast<E_StorehouseType>(group)) {
    case E_StorehouseType::Weapon:
      return "p8ws3n";
    case E_StorehouseType::LevelUp:
      return "x5ck9e";
    case E_StorehouseType::Gold:
      return "s7vm2z";
  }
  // A group outside the three types; BattleResult then sends nothing.
  return "";
}

}  // namespace

void SDKAdjustEvent::BattleResult(bool isClear) {
  auto battle = BattleInfo::Current();
  auto world = std::to_string(battle.WorldIndex);
  auto stage = std::to_string(battle.StageIndex);
  auto result = isClear ? "clear" : "fail";
  switch (battle.WorldType) {
    case E_WorldType::Gloomrift: {
      Values values{{"world", world}, {"stage", stage}, {"clear", result}};
      Attribute("k3m7pw", values);
      // Comes on top of the general event, and for victories only: winning world 5, stage 2 sends
      // two events, losing it one.
      auto milestone = isClear ? MilestoneToken(battle.WorldIndex, battle.StageIndex) : "";
      if (!milestone.empty()) Attribute(milestone, values);
      break;
    }
    case E_WorldType::Storehouse:
      if (auto token = StorehouseToken(battle.WorldIndex); !token.empty())
        Attribute(token, {{"level", stage}, {"clear", result}});
      break;
    case E_WorldType::Durirude:
      Attribute("d3rt8y", {{"floor", stage}, {"clear", result}});
      break;
    case E_WorldType::Zedizev:
      Attribute("u6ne2x", {{"level", stage}, {"clear", result}});
      break;
    default:
      break;
  }
}

void SDKAdjustEvent::ShopBuyIAP(const ShopProductPacket& product, const std::string& orderId) {
  // The product id is itself the name of the parameter, with Price as its value, while the revenue
  // is what PriceToPay gives.
  Attribute("g9py4w", {{std::to_string(product.ProductId), std::to_string(product.Price)}},
            {{"revenue", product.PriceToPay()}, {"currency", ToUpper(product.Currency)}});
}

void SDKAdjustEvent::LevelUp(int prevLevel, int level) {
  Attribute("v1zk5m", {{"level", std::to_string(level)}});
}

void SDKAdjustEvent::LogCustomEvent(const std::string& eventName, const std::string& key,
                                    const std::string& value) {
  // eventName goes out unchanged as the event's token, so callers pass the service's token here
  // and not a readable name.
  Attribute(eventName, {{key, value}});
}

InstallMilestone DLBCompletedAFEvt() { return {"dlb_completed", "bundle_updated", {}}; }
InstallMilestone GuestLoginAFEvt(std::string id) {
  return {"guest_login", "login", {{"guest", std::move(id)}}};
}
InstallMilestone NickCreatedAFEvt(std::string nick) {
  return {"nick_created", "register_nick", {{"nick", std::move(nick)}}};
}
InstallMilestone BattleTutorialEndAFEvt() { return {"battle_tuto_end", "c_tu", {{"id", "battle"}}}; }
InstallMilestone TutorialEndAFEvt(int id) {
  // The number is part of the save key because "c_tu" is shared with the battle tutorial: 1 and 2
  // give "tutorialend_1" and "tutorialend_2", which are remembered separately.
  return {fmt::format("tutorialend_{}", id), "c_tu", {{"id", std::to_string(id)}}};
}
InstallMilestone FeatureOpenedAFEvt(int id) {
  return {fmt::format("feature_{}", id), "cts_opn", {{"id", std::to_string(id)}}};
}
InstallMilestone StageClearAFEvt(int world) {
  return {fmt::format("stageclear_{}", world), "c_world", {{"id", std::to_string(world)}}};
}
InstallMilestone MenuClickedAFEvt(std::string name) { return {"btn_" + name, "btn_click", {{"name", name}}}; }
InstallMilestone MenuClickedAFEvt(E_Scene scene) {
  // The reported names differ from those of the scenes: ScCharacter gives "revenant", and so
  // "btn_revenant".
  static const std::map<E_Scene, std::string> names = {{E_Scene::ScGloomriftMain, "world"},
                                                       {E_Scene::ScCharacter, "revenant"},
                                                       {E_Scene::ScInventory, "workroom"},
                                                       {E_Scene::ScBattleContents, "expedition"},
                                                       {E_Scene::ScGacha, "gacha"}};
  auto name = names.find(scene);
  return MenuClickedAFEvt(name == names.end() ? "" : name->second);
}

void AppsFlyerEventLogger::EventOccured(const InstallMilestone& evt) {
  auto& sent = AppsFlyerLoggerData::Instance();
  // Only the key's presence counts, not the value stored with it.
  if (sent.SavedEvents.contains(evt.SaveKey)) {
    LogTrace("AppsFlyer : Skip Saved Event Log {}", evt.SaveKey);
    return;
  }
  Values values;
  for (auto& [key, value] : evt.Values) values.emplace_back(key, value);
  OutsideServices::Track("install-attribution", evt.EventName, std::move(values));
  LogTrace("AppsFlyer : Send Event Log. EventName : {}", evt.EventName);
  // Recorded after the event is handed over, so a run that ends in between sends the milestone
  // again later instead of losing it.
  sent.SavedEvents[evt.SaveKey] = true;
  sent.Save();
}

REGISTER_COMPONENT(AppsFlyerController);

void AppsFlyerController::OnCreated() {
  static bool isStarted = false;
  // exchange returns the old value: false for the first component in the process, which goes on to
  // start the service, and true for every later one.
  if (std::exchange(isStarted, true)) return;
  OutsideServices::Track("install-attribution", "start",
                         Values{{"key", ServiceSettings::Instance().InstallAttributionKey}});
}

}  // namespace Korvane
