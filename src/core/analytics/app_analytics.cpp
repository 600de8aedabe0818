/*
 * Starts the app analytics service and reports logins, battles, purchases and level-ups to it.
 * SDKFirebase keeps the state of the start, and Send checks it before each event, so whatever
 * happens before the start has succeeded is dropped, not queued. Battle events get their names
 * from the mode and place of the current battle. PushNotificationManager asks for the device token
 * without that check and passes what arrives to the saved game data and the attribution service.
 */
#include "core/analytics/app_analytics.h"

#include "core/analytics/analytics.h"
#include "core/analytics/battle_summary.h"
#include "core/analytics/outside_services.h"
#include "data/enums/conversions.h"
#include "data/packets/shop_packets.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {
namespace {

constexpr const char* appAnalytics = "app-analytics";

void Send(const std::string& name, Value values = {}) {
  if (Analytics::Firebase.IsInitialized()) OutsideServices::Track(appAnalytics, name, std::move(values));
}

// "gloomrift_3_1_"; empty for a mode that isn't reported.
std::string BattleName(const BattleInfo& battle) {
  switch (battle.WorldType) {
    case E_WorldType::Gloomrift:
      return fmt::format("gloomrift_{}_{}_", battle.WorldIndex, battle.StageIndex);
    case E_WorldType::Storehouse: {
      // For this mode WorldIndex holds the storehouse type. Its description names the event, or
      // the enum name where that is empty: Gold without a description at stage 5 gives
      // "dungeon_gold_lv5_".
      auto type = static_cast<E_StorehouseType>(battle.WorldIndex);
      std::string name(DescriptionOf(type));
      return fmt::format("dungeon_{}_lv{}_", ToLower(name.empty() ? EnumName(type) : name),
                         battle.StageIndex);
    }
    case E_WorldType::Durirude:
      return fmt::format("panthon_{}f_", battle.StageIndex);
    default:
      return "";
  }
}

}  // namespace

void SDKFirebase::Initialize() {
  // A start under way is not doubled, but one that has ended in failure can be tried again.
  if (!_isInitialized && (!_starting || _starting.Done())) _starting = InitializeAsync();
}

Task<> SDKFirebase::InitializeAsync() {
  auto problem = co_await Start();
  if (!problem.empty()) {
    LogError("Could not resolve all Firebase dependencies: {}", problem);
    throw std::runtime_error(problem);
  }
  LogTrace("Firebase Initialized.");
  // Must come before the two sends below, which Send would otherwise drop.
  _isInitialized = true;
  Send("settings", Value::Members{{"collect", true}, {"session_minutes", 30}, {"log_level", "debug"}});
  Send("set_user", Value::Members{{"sign_up_method", "Google"}});
}

Task<> SDKFirebase::WaitUntilInitialized() {
  Initialize();
  // The copy keeps hold of this attempt even if a later Initialize puts another into _starting.
  auto starting = _starting;
  co_await starting;
}

void SDKFirebaseEvent::Login(const std::string& accoundIdx) {
  Send("set_user_id", Value::Members{{"id", accoundIdx}});
  Send("login");
}

void SDKFirebaseEvent::BattleResult(bool isClear) {
  auto battle = BattleInfo::Current();
  auto name = BattleName(battle);
  auto result = isClear ? "clear" : "fail";
  if (name.empty()) return;
  LogTrace("firebase log. {}{}", name, result);
  Send(name + result,
       Value::Members{{"world", battle.WorldIndex}, {"stage", battle.StageIndex}, {"clear", result}});
}

void SDKFirebaseEvent::ShopBuyIAP(const ShopProductPacket& product, const std::string& orderId) {
  Send("in_app_purchase", Value::Members{{"product_id", product.ProductId},
                                         {"currency", product.Currency},
                                         {"price", product.Price},
                                         {"discount_price", product.DiscountPrice}});
}

void SDKFirebaseEvent::LevelUp(int prevLevel, int level) {
  Send(fmt::format("rank{}", level), Value::Members{{"level", level}});
}

void SDKFirebaseEvent::LogCustomEvent(const std::string& eventName, const std::string& key,
                                      const std::string& value) {
  Send(eventName, Value::Members{{key, value}});
}

void PushNotificationManager::Initialize() {
  // Repeated calls keep the one subscription. It has to exist before the token is asked for below,
  // or a token published at once would be missed.
  if (_tokens.Active()) return;
  _tokens = TokenReceived.Subscribe([](const std::string& token) {
    auto& saved = UserGameSaveData::Instance();
    saved.DeviceToken = token;
    saved.Save();
    OutsideServices::Track("attribution", "set_push_token", Value::Members{{"token", token}});
  });
  OutsideServices::Track(appAnalytics, "get_push_token");
}

}  // namespace Korvane
