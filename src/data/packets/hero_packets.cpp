/*
 * Turns the option text of a piece into option lines, parsing it anew on each call.
 */
#include "data/packets/hero_packets.h"

#include "engine/core/log.h"
#include "engine/reflect/json.h"

namespace Korvane {

std::vector<EquipmentOption> EquipmentPacket::ToEquipOptions() const {
  // Empty text isn't valid JSON, so it returns before the parser and logs nothing.
  if (OptionString.empty()) return {};
  try {
    return FromJson<std::vector<EquipmentOption>>(OptionString);
  } catch (const FormatError& error) {
    LogError("options of equipment {}: {}", EquipmentIdx, error.what());
    return {};
  }
}

}  // namespace Korvane
