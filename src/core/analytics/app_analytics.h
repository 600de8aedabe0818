#pragma once

#include <functional>

#include "core/analytics/game_event_logger.h"
#include "engine/core/stream.h"
#include "framework/framework.h"

namespace Korvane {

// The service for app analytics, sign-in and push messages.
class SDKFirebase {
 public:
  void Initialize();
  bool IsInitialized() const { return _isInitialized; }
  // Throws where the service can't start.
  Task<> WaitUntilInitialized();

  // Starts the platform's library; a shell sets it. An empty text means that it runs, any other what is
  // wrong.
  inline static std::function<Task<std::string>()> Start = [] { return Task<std::string>::FromResult(""); };

 private:
  Task<> InitializeAsync();
  bool _isInitialized = false;
  Task<> _starting;
};

// Tells that service what happens.
class SDKFirebaseEvent : public IGameEventLogger {
 public:
  void Login(const std::string& accoundIdx) override;
  void BattleResult(bool isClear) override;
  void ShopBuyIAP(const ShopProductPacket& product, const std::string& orderId) override;
  void LevelUp(int prevLevel, int level) override;
  void LogCustomEvent(const std::string& eventName, const std::string& key,
                      const std::string& value) override;
};

// Gets the device's token for push messages after the login and keeps it.
class PushNotificationManager {
 public:
  void Initialize();

  // Tokens as the messaging service hands them out. A shell publishes them, once it is told "get_push_token".
  inline static Subject<std::string> TokenReceived;

 private:
  ScopedSubscription _tokens;
};

}  // namespace Korvane
