#pragma once

#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Korvane {

// Who the game is to the outside services, from the built-in text "OutsideServices".
struct ServiceSettings {
  FIELDS((std::string, EventAnalyticsAppId), (std::string, EventAnalyticsReceiver),
         (std::string, AttributionAppToken),
         // Attribution's names of its events.
         (std::string, FirstOpenToken, "b7wq2n"), (std::string, RegistrationToken, "n5ke8r"),
         (std::string, TutorialClearToken, "h4ct9d"), (std::string, InstallAttributionKey),
         (std::string, AdUnitId, "3019572684150396/2047318569"),
         (std::string, StorePage))  // the address of the game's page in the device's store

  static const ServiceSettings& Instance();
};

}  // namespace Korvane
