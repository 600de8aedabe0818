#pragma once

#include "data/enums/server_enums.h"
#include "engine/reflect/type.h"

namespace Korvane {

// One held hero. `RevenantIdx` is its own id, 0 for a hero not held yet.
struct RevenantPacket {
  FIELDS((int64_t, RevenantIdx), (int, RevenantId), (int16_t, Level), (int, SkinId), (bool, IsLock),
         (int64_t, SweepReturnRemainTime), (int64_t, RegTime))
};

// How far the story of one hero's group has been read.
struct RevenantStoryPacket {
  FIELDS((int, RevenantGroupId), (int, StoryId))
};

struct RevenantEvolutionPacket {
  FIELDS((uint64_t, BaseRevenantIdx), (std::vector<uint64_t>, MaterialIdxes))
};

// One option line of a piece; a locked one is kept when the others are rolled anew.
struct EquipmentOption {
  FIELDS((bool, IsLock), (int, OptionID))
};

struct EquipmentPacket {
  FIELDS((int64_t, EquipmentIdx), (int, EquipmentId), (int16_t, Level), (EquipSlotType, EquipSlot),
         (int64_t, RevenantIdx),       // of the hero who wears it, 0 for none
         (std::string, OptionString),  // a JSON array of EquipmentOption
         (bool, IsLock), (int64_t, RegTime))

  // None, with an error, for a text that can't be read.
  std::vector<EquipmentOption> ToEquipOptions() const;
};

struct EquipToEquipmentPacket {
  FIELDS((int64_t, TargetItemIdx), (EquipSlotType, EquipSlot))
};

struct EquipmentEvolutionPacket {
  FIELDS((uint64_t, BaseEquipmentIdx), (std::vector<uint64_t>, MaterialIdxes))
};

}  // namespace Korvane
