#include "data/packets/hero_packets.h"

#include "engine/reflect/json.h"

namespace Korvane {

std::vector<EquipmentOption> EquipmentPacket::ToEquipOptions() const {
  if (OptionString.empty()) return {};
  return FromJson<std::vector<EquipmentOption>>(OptionString);
}

}  // namespace Korvane
