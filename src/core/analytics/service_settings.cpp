/*
 * Reads the settings from their text asset on first use and keeps them; without the asset, the
 * field defaults apply.
 */
#include "core/analytics/service_settings.h"

#include "engine/assets/asset.h"
#include "engine/reflect/json.h"

namespace Korvane {

const ServiceSettings& ServiceSettings::Instance() {
  static const ServiceSettings settings = [] {
    auto text = LoadAsset<TextAsset>("OutsideServices");
    return text ? RecordIn<ServiceSettings>(*text) : ServiceSettings();
  }();
  return settings;
}

}  // namespace Korvane
