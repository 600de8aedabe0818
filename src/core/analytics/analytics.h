#pragma once

#include "core/analytics/app_analytics.h"
#include "core/analytics/attribution.h"
#include "core/analytics/event_analytics.h"

namespace Korvane {

// The outside services that hear of the game, each with the logger that feeds it.
struct Analytics {
  inline static SDKFirebase Firebase;
  inline static SDKFirebaseEvent FirebaseEventLogger;
  inline static SDKAdjustEvent AdjustEventLogger;
  inline static SDKThinkingDataEvent ThinkingDataEventLogger;
  inline static PushNotificationManager PushNotification;

  // At the title.
  static void InitializeAdjust();
  static void InitializeThinkingData();
  // The attribution service tells by which link the player came to install the game; empty for none.
  static void DeferredDeeplinkCallback(const std::string& deeplinkURL);
  // After each login: who plays, and how far he is.
  static void SetRegistrationEventTD(int totalLoginDay);
  static void SetRegistrationEventAdjust();
};

}  // namespace Korvane
